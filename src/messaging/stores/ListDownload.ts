import { action } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { StorePart } from '../../app/stores/StorePart';
import type { AnyConversation } from '../conversations/AnyConversation';
import type { ConversationsStoreBase } from './ConversationsStoreBase';
import { RetriedDownload } from './RetriedDownload';

const { LOADED, ERROR } = LOAD_STATES;

/** Downloads the list of a conversation store, and tells the store how far it has come. */
export class ListDownload extends StorePart<
  ConversationsStoreBase<AnyConversation>,
  'conversationListReloadState' | 'initiallyLoaded' | 'state'
> {
  private readonly download = new RetriedDownload();
  /** Another one after each loss of the connection. */
  private connection = {};
  private askedIn: object | undefined;
  private loadedIn: object | undefined;

  /** What is held is what the service has: the list has come since the app was last connected, and events follow. */
  get isCurrent(): boolean {
    return this.loadedIn === this.connection;
  }

  onDisconnected(): void {
    this.connection = {};
  }

  /** Never fails. */
  run(download: () => Promise<void>, retry: () => void): Promise<void> {
    this.askedIn = this.connection;
    return this.download.run({ download, onFailed: () => this.markFailed(), retry });
  }

  @action
  markLoaded(): void {
    this.loadedIn = this.askedIn;
    this.store.state = LOADED;
    this.store.conversationListReloadState = LOADED;
    this.store.initiallyLoaded = true;
  }

  @action
  private markFailed(): void {
    this.store.state = ERROR;
    this.store.conversationListReloadState = ERROR;
  }

  resetState(): void {
    this.askedIn = undefined;
    this.loadedIn = undefined;
    this.download.reset();
  }
}
