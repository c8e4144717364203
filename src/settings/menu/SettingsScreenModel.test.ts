/*
 * Checks that two status toggles in quick succession are both sent, and that the later one decides
 * the final status.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { getChatClient } from '../../app/session/coreClient';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { signIn, startApp } from '../../testing/app';
import { SettingsScreenModel } from './SettingsScreenModel';

test('race: of two quick choices the last status wins', async () => {
  const { navigationStore, userStore } = await startApp();
  await signIn('agent@example.com');
  const settings = new SettingsScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  // A toggle does nothing before the status is loaded, and the expected order below depends on
  // starting out available.
  await when(() => settings.isStatusLoaded && ConnectionStore.connectedOverXMPP && userStore.isAvailable);

  const { CSG } = await getChatClient();
  const send = jest.spyOn(CSG, 'setGlobalPresence');
  settings.onOptionStatusToggle();
  // Has to start from what the first toggle set, not from what the service has confirmed:
  // available, away, available.
  settings.onOptionStatusToggle();
  await waitFor(() => expect(send).toHaveBeenCalledTimes(2));
  expect(send.mock.lastCall).toMatchObject([{ presence: 'available' }]);
  expect(userStore.isAvailable).toBe(true);
});
