/*
 * Runs a real `LocationStore` against a mocked client and mocked storage. It checks which language
 * the requests carry, how the load states move during success, failure and overlapping calls, and
 * how the records are ordered and found. Each test gets a new store, since a store holds on to the
 * language that it has read first.
 */
import { storedTexts } from '../../platform/storage/__mocks__/storage';
import { APP_LANGUAGE, LOAD_STATES } from '../appConstants';
import { LocationStore } from './LocationStore';

const sweden = { countryId: '1', countryName: 'Sweden', isocntryCode2Digit: 'SE', isocntryCode3Digit: 'SWE' };
/**
 * The names have to begin with "mock": Jest moves `jest.mock` above the imports and lets its
 * factory refer to outer variables with that prefix.
 */
const mockLocation = { getCountries: jest.fn(), getTimezones: jest.fn(), getUserLocation: jest.fn() };
const mockLanguage = { getSupportedTranslationLanguages: jest.fn() };
jest.mock('../session/coreClient', () => ({
  getCoreClient: async () => ({ LocationService: mockLocation, Language: mockLanguage }),
}));

let store: LocationStore;

beforeEach(() => {
  // Also removes the implementations, so the answers that the tests share are given again below.
  jest.resetAllMocks();
  storedTexts.set(APP_LANGUAGE, 'eng');
  // Answers by whether a language was passed, as the store's two requests differ in that. The null
  // stands for a record that must not reach the lists.
  mockLocation.getCountries.mockImplementation(async (language?: string) => [
    { ...sweden, countryName: language ? 'Sweden' : 'Sverige' },
    null,
  ]);
  mockLocation.getUserLocation.mockResolvedValue({ country_id: '1', ip_address: '203.0.113.7' });
  store = new LocationStore();
});

test('countries come in the app’s language and in their own, once however often they are asked for', async () => {
  // Not awaited, so that the second call meets a download under way. That call returns at once,
  // which is why nothing is loaded after it.
  const first = store.downloadCountries();
  expect(store.countriesLoadState).toBe(LOAD_STATES.LOADING);
  await store.downloadCountries();
  expect(store.isCountriesInitiallyLoaded).toBe(false);
  await first;
  // One request with the language and one without; the second call has added none.
  expect(mockLocation.getCountries.mock.calls).toEqual([['eng'], []]);
  expect(store.countries.map(({ name }) => name)).toEqual(['Sweden']);
  expect(store.nativeCountries.map(({ name }) => name)).toEqual(['Sverige']);
  expect(store.isCountriesInitiallyLoaded).toBe(true);
});

test.each([
  ['swe', 'swe'],
  ['unknown', 'eng'],
])('with %s as the remembered language the names come in %s', async (remembered, language) => {
  storedTexts.set(APP_LANGUAGE, remembered);
  // Starts the reading of the remembered language, whose result both downloads then use, although
  // the storage changes between them.
  store.init();
  await store.downloadCountries();
  // The user's account has another one, in which the app speaks from its next start on.
  storedTexts.set(APP_LANGUAGE, 'deu');
  await store.downloadCountries();
  expect(mockLocation.getCountries.mock.calls).toEqual([[language], [], [language], []]);
});

test('a download that fails halfway changes nothing, and the next one can succeed', async () => {
  await store.downloadCountries();
  const [known] = store.countries;
  // The first request succeeds with an empty list and the second fails. Had the store assigned
  // each list as it came, the known country would be gone.
  mockLocation.getCountries.mockResolvedValueOnce([]).mockRejectedValueOnce({ message: 'Out of order' });
  await expect(store.downloadCountries()).rejects.toEqual({ message: 'Out of order' });
  expect(store.countries).toEqual([known]);
  // The state goes back although the earlier countries are still there.
  expect(store.countriesLoadState).toBe(LOAD_STATES.NOT_LOADED);
  await store.downloadCountries();
  expect(store.countriesLoadState).toBe(LOAD_STATES.LOADED);

  mockLanguage.getSupportedTranslationLanguages.mockRejectedValue({ message: 'Out of order' });
  await expect(store.fetchSupportedLanguagesForTranslation()).rejects.toBeDefined();
  // This kind of download ends in an error state of its own, where the countries went back to not
  // loaded.
  expect(store.supportedLanguagesForTranslationLoadState).toBe(LOAD_STATES.ERROR);
});

test('time zones go from west to east; those of one hour keep their order', async () => {
  const zone = (zone_id: string, gmt_offset: string) => ({ zone_id, gmt_offset, zone_name: zone_id });
  // "5:30" and "5" both count as 5 hours, so zone 1 stays before zone 4; -3 and 0 come ahead of
  // them.
  mockLocation.getTimezones.mockResolvedValue([
    zone('1', '5:30'),
    zone('2', '0'),
    zone('3', '-3'),
    zone('4', '5'),
  ]);
  await store.downloadTimezones();
  expect(store.timezones.map(({ id }) => id)).toEqual([3, 2, 1, 4]);
});

test('the device’s country is one of those known, or a failure', async () => {
  await expect(store.getUserLocation()).rejects.toBeDefined();
  await store.downloadCountries();
  const country = await store.getUserLocation();
  // The very object in the store's list, not a copy, so the address is to be found there too.
  expect(country).toBe(store.getCountryByShortCountryCode('SE'));
  expect(country.ipAddress).toBe('203.0.113.7');
});
