import { action } from 'mobx';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

/** Prepares a call, which takes a while on a slow line. Whoever closes the sheet meanwhile wants none. */
type Start = (isWanted: () => boolean) => void;

/**
 * Asks whether to go on before a call begins while the user is in another one. A sheet that offers calls gives way
 * to the question and comes back only after it, since one dialog is there at a time.
 */
export class ActiveCallGuard extends StoreAwareModel {
  @observed accessor differentCallDialogVisible = false;
  @observed accessor differentCallDialogHidden = true;
  @observed accessor callOptionsDialogHidden: boolean;
  private differentCallCallback: Start | undefined;
  /** The call that is being prepared. */
  private preparation: object | undefined;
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
  @action checkForActiveCall(start: Start): void {
    if (this.stores.callsStore.activeCall) {
      this.differentCallCallback = start;
      this.differentCallDialogVisible = true;
      this.differentCallDialogHidden = false;
    } else {
      this.prepare(start);
    }
  }

  private prepare(start: Start): void {
    const preparation = {};
    this.preparation = preparation;
    start(() => this.preparation === preparation);
  }

  continueDifferentCall = action((): void => {
    const start = this.differentCallCallback;
    this.reset();
    if (start) {
      this.prepare(start);
    }
  });

  /** Hides the question, drops its action, and calls off what is being prepared. */
  reset = action((): void => {
    this.preparation = undefined;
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
