/*
 * Runs the settings model and the picker models against a started app in which an agent has signed
 * in. Both tests begin with openSettings, which fills the shared stores variable, opens the
 * settings route and waits for the reference lists. They then open a picker through the settings
 * model and check the active route, the stored language and the mocked dialogs and restart. The
 * second test replaces stores after its restart, because topScreen reads whichever registry is
 * current.
 */
import { when } from 'mobx';
import { APP_LANGUAGE } from '../../app/appConstants';
import { getCoreClient } from '../../app/session/coreClient';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { appRestart } from '../../platform/lifecycle/__mocks__/appRestart';
import { storedTexts } from '../../platform/storage/__mocks__/storage';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { StoreRegistry } from '../../start/storeRegistry';
import { restartApp, signIn, startApp } from '../../testing/app';
import { PickerModel } from '../pickers/PickerModel';
import { SelectLanguageScreenModel } from '../pickers/SelectLanguageScreenModel';
import { LocationAndLanguageScreenModel } from './LocationAndLanguageScreenModel';

let stores: StoreRegistry;
/**
 * Reads the active route at call time, so it has to be called after the navigation whose screen is
 * wanted, and after stores is set.
 */
const topScreen = () => new ScreenNavigation(stores.navigationStore.getActiveRoute());

async function openSettings(): Promise<LocationAndLanguageScreenModel> {
  stores = await startApp();
  await signIn('agent@example.com');
  stores.navigationStore.dispatch(navigateAction('SettingsLocationAndLanguage'));
  const settings = new LocationAndLanguageScreenModel(topScreen());
  settings.show();
  await when(() => settings.isLoaded);
  return settings;
}

test('the app starts anew in the chosen language once the service has it', async () => {
  const settings = await openSettings();
  settings.onChooseLanguageClick();
  const picker = new SelectLanguageScreenModel(topScreen());
  const swedish = stores.locationStore.nativeLanguages.find(({ longLangCode }) => longLangCode === 'swe')!;
  const { User } = await getCoreClient();
  const { updateUserData } = User;
  // Replaces the method on the client's User object, so the first choice is refused. The original
  // is kept above and put back for the second attempt.
  User.updateUserData = () => Promise.reject({ message: 'Out of order' });
  await picker.onItemClick(swedish);
  expect(settings.languageName).toBe('English');
  expect(stores.navigationStore.getActiveRouteName()).toBe('SelectLanguage');
  // The dialog may come later than the awaited click. The pause also gives an unwanted restart
  // time to show itself.
  await new Promise((resolve) => setTimeout(resolve, 150));
  expect(dialogs.alert).toHaveBeenCalledWith('Error', 'Out of order');
  expect(appRestart.restart).not.toHaveBeenCalled();

  User.updateUserData = updateUserData;
  // The same language counts as a new choice, because the refusal emptied the shared model: swe,
  // then empty, then swe again.
  await picker.onItemClick(swedish);
  expect(stores.navigationStore.getActiveRouteName()).toBe('SettingsLocationAndLanguage');
  expect(storedTexts.get(APP_LANGUAGE)).toBe('swe');
  await new Promise((resolve) => setTimeout(resolve, 150));
  expect(appRestart.restart).toHaveBeenCalledTimes(1);
});

test('a picker that a restart has cut off from its screen closes', async () => {
  const settings = await openSettings();
  settings.onChooseCountryClick();
  stores = await restartApp();
  expect(stores.navigationStore.getActiveRouteName()).toBe('SelectCountry');
  // The restored route holds only a copy of the country model, so the picker has no choice to
  // write to and goes back as soon as it is shown.
  new PickerModel(topScreen(), 'country').show();
  expect(stores.navigationStore.getActiveRouteName()).toBe('SettingsLocationAndLanguage');
});
