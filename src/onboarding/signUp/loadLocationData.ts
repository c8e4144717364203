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
  // Somebody else's download was under way, and the store doesn't wait for that.
  await when(() => {
    const { countriesLoadState, languagesLoadState } = locationStore;
    return countriesLoadState !== LOAD_STATES.LOADING && languagesLoadState !== LOAD_STATES.LOADING;
  });
  if (!notAuthorizedUserStore.selectedCountry) {
    const country = await locationStore.getUserLocation();
    // The person may have been faster.
    if (!notAuthorizedUserStore.selectedCountry) {
      notAuthorizedUserStore.setSelectedCountry(country);
    }
  }
}
