import { observed } from '../app/state/model';
import { PersistedStore } from '../app/stores/PersistedStore';

/** A call as the rest of the app sees it. */
export interface Call {
  /** Its sound goes through this device. */
  readonly isConnectedToThisDevice: boolean;
  readonly isPoorConnection: boolean;
}

export class CallsStore extends PersistedStore {
  /** The call in which the user speaks. */
  @observed accessor activeCall: Call | undefined;
  @observed accessor callsOnHold: readonly Call[] = [];

  get areAllCallsOnHold(): boolean {
    return !this.activeCall && this.callsOnHold.length > 0;
  }

  init(): void {}
}
