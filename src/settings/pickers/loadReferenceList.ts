/*
 * Tells whether a reference list is loaded and starts its download if not.
 */
import { untilDone } from '../../app/connection/untilDone';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

export type ReferenceList = 'Countries' | 'Languages' | 'Timezones';

export function isListLoaded(list: ReferenceList): boolean {
  // The property name is put together: 'Countries' reads `isCountriesInitiallyLoaded`.
  return StoreAwareModel.stores.locationStore[`is${list}InitiallyLoaded`];
}

/** Loads one of the world's lists unless it is there. */
export function loadReferenceList(list: ReferenceList): void {
  if (!isListLoaded(list)) {
    untilDone(() => StoreAwareModel.stores.locationStore[`download${list}`]()).catch(() => {});
  }
}
