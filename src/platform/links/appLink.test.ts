/*
 * Runs the real `appLink` and `appRestart` together, as they share the restart mark.
 */
import { Linking } from 'react-native';

jest.mock('expo', () => ({
  ...jest.requireActual('expo'),
  // The reload does nothing here, so that the test goes on after `restart` has left its mark.
  reloadAppAsync: async () => {},
}));

const { appLink } = jest.requireActual<typeof import('./appLink')>('./appLink');
const { appRestart } =
  jest.requireActual<typeof import('../lifecycle/appRestart')>('../lifecycle/appRestart');

test('duplicate: the link that has started the app is not opened again after a restart of the JavaScript', async () => {
  const link = 'kalvora://sso/t0k3n';
  jest.spyOn(Linking, 'getInitialURL').mockResolvedValue(link);
  expect(await appLink.getInitial()).toBe(link);
  await appRestart.restart();
  // This call finds the mark and removes it, so the next one gets the link again.
  expect(await appLink.getInitial()).toBeUndefined();
  // The user has closed the app, and opens the same link again.
  expect(await appLink.getInitial()).toBe(link);
});
