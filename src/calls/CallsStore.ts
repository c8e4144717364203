import { observed } from '../app/state/model';
import { PersistedStore } from '../app/stores/PersistedStore';

export class CallsStore extends PersistedStore {
  /** The call that the user is in, here or on another device. */
  @observed accessor activeCall: { isConnectedToThisDevice: boolean } | undefined;

  init(): void {}
}
