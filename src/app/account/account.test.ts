/*
 * Starts the whole app with mocked storage and app state, and checks what the account stores load,
 * save and recover. Stopping and starting the app again shows which values come from storage.
 */
import { when } from 'mobx';
import { setAppState } from '../../platform/lifecycle/__mocks__/appState';
import { storedTexts } from '../../platform/storage/__mocks__/storage';
import { restartApp, signIn, startApp, stopApp } from '../../testing/app';
import { LOAD_STATES } from '../appConstants';
import { getCoreClient } from '../session/coreClient';

test('an administrator sees the company, after a start in the middle of loading it too', async () => {
  const { accountStore } = await startApp();
  await signIn('admin@example.com');
  await when(() => accountStore.isAccountDataLoaded);
  const { companyName, teamJid } = accountStore;
  expect(companyName).toBeTruthy();
  expect(teamJid).toBeTruthy();

  await stopApp();
  const saved = JSON.parse(storedTexts.get('account')!);
  // Makes the storage look as if the app had ended during a load. `getAccountData` does nothing in
  // that state, so the wait below ends only if the start recovers from it.
  storedTexts.set('account', JSON.stringify({ ...saved, accountDataLoadState: LOAD_STATES.LOADING }));
  const restarted = await startApp();
  expect(restarted.accountStore.companyName).toBe(companyName);
  await when(() => restarted.accountStore.isAccountDataLoaded);
});

test('a fetched list of hidden features takes the place of the former one, and outlives a start', async () => {
  const { appViewSettingsStore } = await startApp();
  const { Account } = await getCoreClient();
  // Missing from the list below, so it has to become false: the list replaces the flags and isn't
  // merged into them.
  appViewSettingsStore.callsCsgHidden = true;
  // Case doesn't matter: `Calls-Record-In-Call` becomes `callsRecordInCallHidden`. `other` becomes
  // `otherHidden`, which is no flag.
  Account.getAppViewSettings = async () => ({
    hide: ['Calls-Record-In-Call', 'integration-facebook', 'other'],
  });
  await appViewSettingsStore.getAppViewSettings();
  expect(appViewSettingsStore).toMatchObject({
    callsRecordInCallHidden: true,
    integrationFacebookHidden: true,
    callsCsgHidden: false,
  });

  // The request fails before any flag is written, so the values fetched earlier stay.
  Account.getAppViewSettings = () => Promise.reject({ message: 'Out of order' });
  await expect(appViewSettingsStore.getAppViewSettings()).rejects.toBeDefined();
  const restarted = await restartApp();
  expect(restarted.appViewSettingsStore.integrationFacebookHidden).toBe(true);
});

test('a signed-in user is asked for an opinion after coming back fifty times', async () => {
  const { appViewSettingsStore } = await startApp();
  const comeBack = () => {
    setAppState('background');
    setAppState('active');
  };
  // Nobody is signed in yet, so this return isn't counted.
  comeBack();
  expect(appViewSettingsStore.appActivations).toBe(0);

  await signIn('agent@example.com');
  // One short of the limit of 50. The next return reaches it, which sets the count back to 0 and
  // shows the dialog.
  for (let times = 0; times < 49; times++) {
    comeBack();
  }
  expect(appViewSettingsStore).toMatchObject({ appActivations: 49, appRatingDialogVisible: false });
  comeBack();
  expect(appViewSettingsStore).toMatchObject({ appActivations: 0, appRatingDialogVisible: true });

  // With the check turned off, coming back no longer counts, so the number stays at 0.
  appViewSettingsStore.appActivationsCheckEnabled = false;
  comeBack();
  expect(appViewSettingsStore.appActivations).toBe(0);
  // The system may end an app that is out of sight, so what has changed is saved on the way.
  await new Promise(setImmediate);
  expect(JSON.parse(storedTexts.get('appViewSettings')!).appActivationsCheckEnabled).toBe(false);
});
