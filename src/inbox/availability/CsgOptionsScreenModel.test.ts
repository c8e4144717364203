import { when } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { signIn, startApp } from '../../testing/app';
import { CsgOptionsScreenModel } from './CsgOptionsScreenModel';

test('optimistic update: a switch goes back when the service can’t be reached', async () => {
  const { csgStore, userStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => csgStore.isInitiallyLoaded && ConnectionStore.connectedOverXMPP);
  const params = { csg: csgStore.myCsgs[0] };
  const options = new CsgOptionsScreenModel({ params } as unknown as ScreenNavigation<'csg'>);
  const { chat } = options.myCsgOptions;
  await options.setCsgChat();
  expect(options.myCsgOptions.chat).toBe(!chat);

  jest.spyOn(userStore.person, 'updateGlobalPresence').mockRejectedValueOnce(new Error('No'));
  const turning = options.setCsgChat();
  expect(options.myCsgOptions.chat).toBe(chat);
  await turning;
  expect(options.myCsgOptions.chat).toBe(!chat);
});
