import { when } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

/** Loads what every sign-up needs, and chooses the country that the person is in while none is chosen. */
export async function loadLocationData(): Promise<void> {
  const { locationStore, notAuthorizedUserStore } = StoreAwareModel.stores;
  if (!locationStore.isCountriesInitiallyLoaded) {
    await locationStore.downloadCountries();
  }
  if (!locationStore.isLanguagesInitiallyLoaded) {
    await locationStore.downloadLanguages();
  }
  // Duplicate: the store doesn't wait for a download that was under way already.
  await when(() => {
    const { countriesLoadState, languagesLoadState } = locationStore;
    return countriesLoadState !== LOAD_STATES.LOADING && languagesLoadState !== LOAD_STATES.LOADING;
  });
  if (!notAuthorizedUserStore.selectedCountry) {
    const country = await locationStore.getUserLocation();
    // Race: the person may have chosen one meanwhile.
    if (!notAuthorizedUserStore.selectedCountry) {
      notAuthorizedUserStore.setSelectedCountry(country);
    }
  }
}
