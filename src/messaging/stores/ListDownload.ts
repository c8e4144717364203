import { action, runInAction } from 'mobx';
import { CONVERSATIONS_DOWNLOAD_MAX_RETRIES, LOAD_STATES } from '../../app/appConstants';
import { handleApiError, retryActionIfConnected } from '../../app/errors/apiErrors';
import { makeLocalId } from '../../app/localId';
import type { ConversationBase } from '../conversations/ConversationBase';
import type { ConversationsStoreBase } from './ConversationsStoreBase';
import { StorePart } from './StorePart';

const { LOADED, ERROR } = LOAD_STATES;

/** Downloads the list of a conversation store, and tries again for a few times when that fails. */
export class ListDownload extends StorePart<
  ConversationsStoreBase<ConversationBase>,
  'conversationListReloadState' | 'initiallyLoaded' | 'state'
> {
  /** The latest one: an earlier one that fails has nothing to say any more. */
  private id = '';
  private retryCounter = 0;
  private cancelRetry: (() => void) | null = null;

  /** Never fails. */
  async run(download: () => Promise<void>, retry: () => void): Promise<void> {
    this.cancelRetry?.();
    const id = makeLocalId();
    this.id = id;
    try {
      await download();
      this.retryCounter = 0;
    } catch (error) {
      const isCancelled = handleApiError({ error, errorHandled: true });
      if (isCancelled || id !== this.id) {
        return;
      }
      runInAction(() => {
        this.store.state = ERROR;
        this.store.conversationListReloadState = ERROR;
      });
      if (this.retryCounter < CONVERSATIONS_DOWNLOAD_MAX_RETRIES) {
        this.retryCounter += 1;
        this.cancelRetry = retryActionIfConnected(retry);
      }
    }
  }

  @action
  markLoaded(): void {
    this.store.state = LOADED;
    this.store.conversationListReloadState = LOADED;
    this.store.initiallyLoaded = true;
  }

  reset(): void {
    this.id = '';
    this.retryCounter = 0;
    this.cancelRetry?.();
  }
}
