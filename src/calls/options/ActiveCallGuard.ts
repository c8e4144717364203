import { action } from 'mobx';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

/**
 * Asks whether to go on before a call begins while the user is in another one. A sheet that offers calls gives way
 * to the question and comes back only after it, since one dialog is there at a time.
 */
export class ActiveCallGuard extends StoreAwareModel {
  @observed accessor differentCallDialogVisible = false;
  @observed accessor differentCallDialogHidden = true;
  @observed accessor callOptionsDialogHidden: boolean;
  private differentCallCallback: (() => void) | undefined;
  private readonly hasSheet: boolean;

  constructor({ hasSheet }: { hasSheet: boolean }) {
    super();
    this.hasSheet = hasSheet;
    this.callOptionsDialogHidden = !hasSheet;
  }

  /** Whether the sheet may be on screen. */
  get allowsSheet(): boolean {
    return !this.differentCallDialogVisible && this.differentCallDialogHidden;
  }

  /** Whether the question may be. */
  get isAsking(): boolean {
    return this.differentCallDialogVisible && this.callOptionsDialogHidden;
  }

  /** Runs the action at once when there is no other call. */
  @action checkForActiveCall(start: () => void): void {
    if (this.stores.callsStore.activeCall) {
      this.differentCallCallback = start;
      this.differentCallDialogVisible = true;
      this.differentCallDialogHidden = false;
    } else {
      start();
    }
  }

  continueDifferentCall = action((): void => {
    const start = this.differentCallCallback;
    this.reset();
    start?.();
  });

  /** Hides the question and drops its action. */
  reset = action((): void => {
    this.differentCallCallback = undefined;
    // Race: a dialog that has not appeared yet won't report that it is hidden.
    this.differentCallDialogHidden ||= !this.isAsking;
    this.differentCallDialogVisible = false;
    this.callOptionsDialogHidden = !this.hasSheet;
  });

  onCallOptionsHide = (): void => {
    this.callOptionsDialogHidden = true;
  };

  onDifferentCallDialogHide = (): void => {
    this.differentCallDialogHidden = true;
  };
}
