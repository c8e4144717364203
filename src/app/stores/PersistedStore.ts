import { Store } from './Store';

/** A store whose saved fields outlive the app. The registry restores it, lets it recover and then starts it. */
export abstract class PersistedStore extends Store {
  /**
   * Runs once every document is restored and before any `init`: repairs what a restored state can't be trusted
   * for, such as a download that nobody is running any more.
   */
  override recoverState(): void {}

  /** Runs once after that: subscribes to events and takes what others have left for the store. */
  init(): void {}
}
