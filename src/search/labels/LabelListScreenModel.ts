/*
 * Asks the label store to load the labels when the screen is shown, and derives the sorted list
 * and the loading state from that store without keeping a copy.
 */
import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { ScreenModel } from '../../app/ScreenModel';
import { type FoundLabel, foundNamed, sortByName } from '../SearchResultItem';

/** All labels that the user can see. */
export class LabelListScreenModel extends ScreenModel {
  protected override onShown(): void {
    this.stores.labelStore
      .getLabelTypes('', true)
      .catch((error: unknown) => handleApiError({ error, errorHandled: this.isGone }));
  }

  get labels(): FoundLabel[] {
    const visible = this.stores.labelStore.labelTypesArray.filter(({ hidden }) => !hidden);
    return sortByName(foundNamed('label', visible));
  }

  get isLoading(): boolean {
    const { ERROR, LOADED } = LOAD_STATES;
    const { labelTypesLoadState: state } = this.stores.labelStore;
    // Labels that the store already has are shown during a reload. A failed load also ends the
    // waiting, otherwise the placeholder would stay forever.
    return !this.labels.length && state !== ERROR && state !== LOADED;
  }
}
