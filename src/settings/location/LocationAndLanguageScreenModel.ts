/*
 * Shows the user's country, language and time zone, and sends on what the pickers choose. A click
 * resets one of three private models and passes it to a picker as a route parameter. The picker
 * writes into that same object, and a reaction registered in onShown hands the new value to the
 * user store. The displayed names are looked up in the stores, not in these models, so a choice
 * appears only once the user store holds it.
 */
import { reaction } from 'mobx';
import { Country } from '../../app/location/Country';
import { SpokenLanguage } from '../../app/location/SpokenLanguage';
import { Timezone } from '../../app/location/Timezone';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { isListLoaded, loadReferenceList, type ReferenceList } from '../pickers/loadReferenceList';

const LISTS: readonly ReferenceList[] = ['Languages', 'Countries', 'Timezones'];

export class LocationAndLanguageScreenModel extends NavigatingScreenModel {
  // The pickers write into them. They are emptied before, so that every choice is a change.
  private readonly country = new Country();
  private readonly language = new SpokenLanguage();
  private readonly timezone = new Timezone();

  protected override onShown(): void {
    const { userStore } = this.stores;
    LISTS.forEach(loadReferenceList);
    this.untilGone(
      reaction(
        () => this.language.longLangCode,
        async (code) => {
          // Resetting the model can run this reaction too. An empty code stops here and is not
          // sent as a language.
          if (code && !(await userStore.updateLanguage(code))) {
            // The picker stays open, and the user may try again.
            this.language.replaceData(new SpokenLanguage());
          }
        },
      ),
    );
    // Watches the name and not the code, because opening the picker already fills longCode with
    // the present country. Watching the code would send that country back before anything was
    // chosen.
    this.untilGone(
      reaction(
        () => this.country.name,
        (name) => name && userStore.updateLocationData({ country: this.country.longCode ?? undefined }),
      ),
    );
    // Compares with undefined instead of testing for truth, so an id of 0 would still be sent. The
    // id and its offset travel in one update.
    this.untilGone(
      reaction(
        () => this.timezone.id,
        (timezoneId) =>
          timezoneId !== undefined &&
          userStore.updateLocationData({ timezoneId, timezone: this.timezone.gmtOffset }),
      ),
    );
  }

  get isLoaded(): boolean {
    return LISTS.every(isListLoaded);
  }

  get countryName(): string {
    const { locationStore, userStore } = this.stores;
    return locationStore.getCountryByLongCountryCode(userStore.location.country)?.name ?? '';
  }

  get languageName(): string {
    return this.stores.userStore.languageObject?.name ?? '';
  }

  get timezoneName(): string {
    const { locationStore, userStore } = this.stores;
    const { timezoneId } = userStore.location;
    // Both ids are compared as strings, so 5 and '5' match. An id that is not in the list gives an
    // empty name.
    return locationStore.timezones.find(({ id }) => String(id) === String(timezoneId))?.name ?? '';
  }

  onChooseCountryClick = (): void => {
    const { country } = this.stores.userStore.location;
    // Only the code is carried over, so the picker can tell the present country. The name starts
    // afresh, and it is the name that the reaction watches.
    this.country.replaceData(Object.assign(new Country(), { longCode: country ?? null }));
    this.navigation.navigate('SelectCountry', { country: this.country });
  };

  onChooseLanguageClick = (): void => {
    this.language.replaceData(new SpokenLanguage());
    this.navigation.navigate('SelectLanguage', { language: this.language });
  };

  onChooseTimezoneClick = (): void => {
    this.timezone.replaceData(new Timezone());
    this.navigation.navigate('SelectTimezone', { timezone: this.timezone });
  };
}
