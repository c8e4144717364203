import { action } from 'mobx';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

/** Prepares a call, which takes a while on a slow line. Whoever closes the sheet meanwhile wants none. */
type Start = (isWanted: () => boolean) => void;

/** Asks whether to go on before a call begins while the user is in another one. Meanwhile a sheet that offers calls hides. */
export class ActiveCallGuard extends StoreAwareModel {
  @observed private accessor differentCallCallback: Start | undefined;
  /** The call that is being prepared. */
  private preparation: object | undefined;

  /** The question is wanted on screen. */
  get differentCallDialogVisible(): boolean {
    return !!this.differentCallCallback;
  }

  /** Runs the action at once when there is no other call. */
  checkForActiveCall(start: Start): void {
    if (this.stores.callsStore.activeCall) {
      this.differentCallCallback = start;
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
  reset = (): void => {
    this.preparation = undefined;
    this.differentCallCallback = undefined;
  };
}
