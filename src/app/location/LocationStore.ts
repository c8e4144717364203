/*
 * Downloads lists of countries, languages, time zones and translatable languages, and finds single
 * records in them. Each kind has a load state, and all go through `download`, which fetches first
 * and then changes lists and state in one action. Countries and languages are requested twice,
 * with the app's language and without one. That language is read once per store and kept, so the
 * names don't change language between two downloads.
 */
import type { CoreClient } from 'core-client';
import { runInAction } from 'mobx';
import { LOAD_STATES, type LoadState } from '../appConstants';
import { handleApiError } from '../errors/apiErrors';
import { getStoredAppLanguage, UNKNOWN_LANGUAGE } from '../language/getStoredAppLanguage';
import { i18n, languageCodeMap } from '../language/i18n';
import { beginLoading, isLoaded, isLoading } from '../loadStates';
import { readRecords } from '../records/readRecords';
import { getCoreClient } from '../session/coreClient';
import { observed, savedWhole } from '../state/model';
import { PersistedStore } from '../stores/PersistedStore';
import { Country } from './Country';
import { SpokenLanguage } from './SpokenLanguage';
import { Timezone } from './Timezone';

/**
 * The fields that `download` reads and writes by name. As each kind has its own, a running
 * download of one doesn't hold up another.
 */
type ListState =
  | 'countriesLoadState'
  | 'languagesLoadState'
  | 'timezonesLoadState'
  | 'supportedLanguagesForTranslationLoadState';

/** The world's countries, languages and time zones as the service knows them. They belong to no user. */
export class LocationStore extends PersistedStore {
  /** Named in the app's language. */
  @savedWhole(() => Country) accessor countries: readonly Country[] = [];
  /** Each named in its own language. */
  @savedWhole(() => Country) accessor nativeCountries: readonly Country[] = [];
  @savedWhole(() => SpokenLanguage) accessor languages: readonly SpokenLanguage[] = [];
  @savedWhole(() => SpokenLanguage) accessor nativeLanguages: readonly SpokenLanguage[] = [];
  /** From west to east. */
  @observed accessor timezones: readonly Timezone[] = [];
  /**
   * Empty until it is fetched, and until then `isLanguageSupportedForTranslation` finds nothing.
   */
  @observed accessor supportedLanguagesForTranslation: readonly { code: string }[] = [];

  /**
   * Tells of the latest download, not of whether the list is filled: after a failed renewal it is
   * `NOT_LOADED` while the earlier countries remain.
   */
  @observed accessor countriesLoadState: LoadState = LOAD_STATES.NOT_LOADED;
  @observed accessor languagesLoadState: LoadState = LOAD_STATES.NOT_LOADED;
  @observed accessor timezonesLoadState: LoadState = LOAD_STATES.NOT_LOADED;
  @observed accessor supportedLanguagesForTranslationLoadState: LoadState = LOAD_STATES.NOT_LOADED;

  /**
   * Stays true while a loaded list is being renewed, because `LOADING_MORE` counts as loaded.
   */
  get isCountriesInitiallyLoaded(): boolean {
    return isLoaded(this.countriesLoadState);
  }

  get isLanguagesInitiallyLoaded(): boolean {
    return isLoaded(this.languagesLoadState);
  }

  get isTimezonesInitiallyLoaded(): boolean {
    return isLoaded(this.timezonesLoadState);
  }

  /** The app goes on speaking it until the next start, also when its user's account has another one. */
  private language: Promise<string | undefined> | undefined;

  /**
   * Begins to read the language early and waits for nothing; a download that comes sooner starts
   * the same reading itself.
   */
  override init(): void {
    this.getLanguage();
  }

  /** Nothing here is the user's. */
  resetState(): void {}

  downloadCountries(): Promise<void> {
    return this.download('countriesLoadState', async ({ LocationService }) => {
      const countries = await LocationService.getCountries(await this.getLanguage());
      const nativeCountries = await LocationService.getCountries();
      // Runs after both requests have succeeded, so the two lists come from the same download.
      return () => {
        this.countries = readRecords(countries, Country.deserialize);
        this.nativeCountries = readRecords(nativeCountries, Country.deserialize);
      };
    });
  }

  downloadLanguages(): Promise<void> {
    return this.download('languagesLoadState', async ({ LocationService }) => {
      const languages = await LocationService.getLanguages(await this.getLanguage());
      const nativeLanguages = await LocationService.getLanguages();
      return () => {
        this.languages = readRecords(languages, SpokenLanguage.deserialize);
        this.nativeLanguages = readRecords(nativeLanguages, SpokenLanguage.deserialize);
      };
    });
  }

  downloadTimezones(): Promise<void> {
    return this.download('timezonesLoadState', async ({ LocationService }) => {
      const timezones = readRecords(await LocationService.getTimezones(), Timezone.deserialize);
      // The sort is stable, so zones with equal whole hours, such as "5:30" and "5", keep the
      // order in which they came.
      timezones.sort((one, other) => hoursOf(one) - hoursOf(other));
      return () => {
        this.timezones = timezones;
      };
    });
  }

  fetchSupportedLanguagesForTranslation(): Promise<void> {
    return this.download(
      'supportedLanguagesForTranslationLoadState',
      async ({ Language }) => {
        const { languages } = await Language.getSupportedTranslationLanguages();
        return () => {
          // These records become no models; they are kept as they come.
          this.supportedLanguagesForTranslation = readRecords(languages, (language) => language);
        };
      },
      LOAD_STATES.ERROR,
    );
  }

  /** The country that the device is in, by its internet address. Fails as long as no countries are known. */
  async getUserLocation(): Promise<Country> {
    const { LocationService } = await getCoreClient();
    const { country_id, ip_address } = await LocationService.getUserLocation();
    // Searched after the answer has come, so countries that arrived in the meantime count.
    const country = this.countries.find(({ id }) => id === country_id);
    if (!country) {
      throw new Error("The device's country is none of those known");
    }
    // Set on the record in the shared list. The next download of countries puts new records there,
    // without an address.
    country.ipAddress = ip_address;
    return country;
  }

  /**
   * Compares exactly, with upper and lower case: "SWE" is not "swe".
   */
  getCountryByLongCountryCode(code: string | null | undefined): Country | undefined {
    return this.countries.find(({ longCode }) => longCode === code);
  }

  getCountryByShortCountryCode(code: string | null | undefined): Country | undefined {
    return this.countries.find(({ shortCode }) => shortCode === code);
  }

  /**
   * Looks at the names in the app's language, not at `nativeCountries`: in English "Sweden" is
   * found and "Sverige" is not.
   */
  getCountryByCountryName(countryName: string | null | undefined): Country | undefined {
    return this.countries.find(({ name }) => name === countryName);
  }

  getLanguageByShortCode(code: string | null | undefined): SpokenLanguage | undefined {
    return this.languages.find(({ shortLangCode }) => shortLangCode === code);
  }

  /** Yields the language's record, or nothing. */
  isLanguageSupportedForTranslation(
    language: string | SpokenLanguage | null | undefined,
  ): { code: string } | undefined {
    // A text is taken as the code itself, so it has to be in the form that the service's list
    // uses.
    const wanted = language instanceof SpokenLanguage ? language.shortLangCode : language;
    return this.supportedLanguagesForTranslation.find(({ code }) => code === wanted);
  }

  /**
   * Keeps the promise rather than its result, so callers that come before the storage has answered
   * share one reading.
   */
  private getLanguage(): Promise<string | undefined> {
    this.language ??= getAppLanguage();
    return this.language;
  }

  /** One download of each kind at a time; what was there before stays until all of the new is. */
  private async download(
    state: ListState,
    load: (client: CoreClient) => Promise<() => void>,
    stateAfterFailure: LoadState = LOAD_STATES.NOT_LOADED,
  ): Promise<void> {
    // Nothing is awaited between this check and the new state, so two calls can't both pass. The
    // call turned away resolves at once, before the data is there: its caller has to watch the
    // load state.
    if (isLoading(this[state])) {
      return;
    }
    // `NOT_LOADED` becomes `LOADING`, and `LOADED` becomes `LOADING_MORE`.
    this[state] = beginLoading(this[state]);
    try {
      const apply = await load(await getCoreClient());
      // After an await the code is outside any action. This one lets observers see the new lists
      // and `LOADED` together, not one without the other.
      runInAction(() => {
        apply();
        this[state] = LOAD_STATES.LOADED;
      });
    } catch (error) {
      // Reached also when the client can't be had. Leaving the loading state is what lets a later
      // call try again.
      this[state] = stateAfterFailure;
      handleApiError({ error, errorHandled: true });
      // The caller's promise fails as well, so each caller has to expect that.
      throw error;
    }
  }
}

/** The language that the user has chosen or, like the texts around the lists, the device's. */
async function getAppLanguage(): Promise<string | undefined> {
  // A storage that can't be read counts as one that remembers nothing, so the lists can still be
  // downloaded.
  const remembered = await getStoredAppLanguage().catch(() => undefined);
  // The service takes three letters, the device gives two: "sv" becomes "swe". A device language
  // without a catalogue comes out of `i18n.locale` as "en", and so as "eng".
  return remembered && remembered !== UNKNOWN_LANGUAGE ? remembered : languageCodeMap[i18n.locale];
}

/**
 * Reads up to the first character that isn't a digit: "5:30" gives 5 and "-3" gives -3. A missing
 * or unreadable offset counts as 0, since NaN would upset the sorting.
 */
function hoursOf({ gmtOffset }: Timezone): number {
  return Number.parseInt(gmtOffset ?? '', 10) || 0;
}
