import type { HiddenView, OrOther } from 'core-client';
import { action, runInAction } from 'mobx';
import { AppStateService } from '../events/AppStateService';
import { upperFirst } from '../language/upperFirst';
import { readRecords } from '../records/readRecords';
import { LoginStatus } from '../session/LoginStatus';
import { observed, saved } from '../state/model';
import { PersistedStore } from '../stores/PersistedStore';

const APP_ACTIVATIONS_FOR_RATING_PURPOSE = 50;

const FLAGS = [
  'conversationsSmsHidden',
  'conversationsZoomHidden',
  'callsVideoHidden',
  'callsTransferHidden',
  'callsRecordInCallHidden',
  'callsCsgHidden',
  'peopleCustomersHidden',
  'conversationsTranslationsHidden',
  'integrationFacebookHidden',
] as const;

/** Features that the account hides, and when it is time to ask what the user thinks of the app. */
export class AppViewSettingsStore extends PersistedStore {
  @saved accessor conversationsSmsHidden = false;
  @saved accessor conversationsZoomHidden = false;
  @saved accessor callsVideoHidden = false;
  @saved accessor callsTransferHidden = false;
  @saved accessor callsRecordInCallHidden = false;
  @saved accessor callsCsgHidden = false;
  @saved accessor peopleCustomersHidden = false;
  @saved accessor conversationsTranslationsHidden = false;
  @saved accessor integrationFacebookHidden = false;

  /** How often a signed-in user has come back to the app since the rating dialog was last shown. */
  @saved accessor appActivations = 0;
  @saved accessor appActivationsCheckEnabled = true;
  @observed accessor appRatingDialogVisible = false;

  override init(): void {
    AppStateService.onForeground(() => this.countActivation());
  }

  /** What the account hides is loaded anew with the next user; how often the app was used counts for the device. */
  resetState(): void {}

  async getAppViewSettings(): Promise<void> {
    const { hide } = await this.stores.userStore.ask(({ Account }) => Account.getAppViewSettings());
    const hidden = readRecords(hide, getObservableField);
    runInAction(() => {
      for (const flag of FLAGS) {
        this[flag] = hidden.includes(flag);
      }
    });
  }

  @action private countActivation(): void {
    if (!this.appActivationsCheckEnabled || this.stores.userStore.loginStatus !== LoginStatus.LOGGED_IN) {
      return;
    }
    this.appActivations += 1;
    if (this.appActivations >= APP_ACTIVATIONS_FOR_RATING_PURPOSE) {
      this.appActivations = 0;
      this.appRatingDialogVisible = true;
    }
  }
}

/** "calls-record-in-call" is hidden by `callsRecordInCallHidden`. */
function getObservableField(view: OrOther<HiddenView>): string {
  const [first, ...others] = view.toLowerCase().split('-');
  return `${first}${others.map(upperFirst).join('')}Hidden`;
}
