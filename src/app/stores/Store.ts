import { StoreAwareModel } from './StoreAwareModel';

/** A store that holds something of the signed-in user, for as long as the user is signed in. */
export abstract class Store extends StoreAwareModel {
  /**
   * Forgets the user: only what belongs to the device may stay. The registry calls it at every sign-out, and when the
   * app starts with nobody signed in.
   */
  abstract resetState(): void;
}
