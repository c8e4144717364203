import type { Country } from '../../app/location/Country';
import { sortByKey } from '../../app/sortByKey';
import { observed } from '../../app/state/model';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

/** Chooses the country whose code stands before the mobile number of somebody who signs up. */
export class CountryListScreenModel extends NavigatingScreenModel {
  @observed accessor searchText = '';

  /** Those whose names hold the search text, by name. */
  get countries(): Country[] {
    const wanted = this.searchText.toLowerCase();
    const found = this.stores.locationStore.countries.filter(({ name }) =>
      (name ?? '').toLowerCase().includes(wanted),
    );
    return sortByKey(found, ({ name }) => name ?? '');
  }

  updateSearchText = (text: string): void => {
    this.searchText = text;
  };

  resetSearchText = (): void => {
    this.searchText = '';
  };

  onItemClick = (country: Country): void => {
    this.stores.notAuthorizedUserStore.setSelectedCountry(country);
    this.navigation.goBack();
  };
}
