import { LOAD_STATES, type LoadState } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import type { CallSettings } from '../../people/user/CallSettings';

const { NOT_LOADED, LOADING, LOADED, ERROR } = LOAD_STATES;

/** Shows and changes a part of the document by which the service routes the user's calls. */
export abstract class CallRoutingScreenModel extends ScreenModel {
  @observed accessor loadState: LoadState = NOT_LOADED;

  protected override onShown(): void {
    this.loadCallSettings();
  }

  get settings(): CallSettings | null {
    return this.stores.userStore.callSettingsData;
  }

  /** What the screen needs beside the document. */
  protected async loadMore(): Promise<void> {}

  /** Nothing is changed before it is loaded. Yields whether the service has taken it. */
  protected async change(change: (settings: CallSettings) => void): Promise<boolean> {
    const { userStore } = this.stores;
    if (this.loadState === ERROR) {
      try {
        await userStore.loadCallSettingsData();
        this.loadState = LOADED;
      } catch (error) {
        handleApiError({ error });
        return false;
      }
    }
    return userStore.setCallSettingsData(change);
  }

  private async loadCallSettings(): Promise<void> {
    this.loadState = LOADING;
    try {
      await this.stores.userStore.loadCallSettingsData();
      await this.loadMore();
      this.loadState = LOADED;
    } catch (error) {
      this.loadState = ERROR;
      handleApiError({ error });
    }
  }
}
