import type { ChatClient, ChatEvents } from 'core-client';
import { runInAction } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { AppStateService } from '../../app/events/AppStateService';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

const BATCH_MS = 50;

/**
 * Hands the chat's events to the stores. The first one is taken in at once; those that come right after it are taken
 * in together, so that a busy moment redraws the screen a few times and not once for each message.
 */
class LiveEvents extends StoreAwareModel {
  private waiting: (() => void)[] = [];
  private timer: ReturnType<typeof setTimeout> | undefined = undefined;

  follow<Name extends keyof ChatEvents>(
    chat: ChatClient,
    name: Name,
    handle: (...payload: ChatEvents[Name]) => void | Promise<void>,
  ): void {
    chat.on(name, (...payload) => {
      const { userStore } = this.stores;
      const session = userStore.uniqueLocalId;
      this.take(() => {
        // Race: the user may have signed out while the event waited in its batch.
        if (session === userStore.uniqueLocalId) {
          handle(...payload)?.catch((error) => handleApiError({ error, errorHandled: true }));
        }
      });
    });
  }

  private take(apply: () => void): void {
    this.waiting.push(apply);
    // Out of sight nothing is redrawn, and the phone may hold timers back.
    if (this.timer === undefined || AppStateService.isBackground) {
      this.applyWaiting();
      clearTimeout(this.timer);
      this.timer = setTimeout(() => this.endBatch(), BATCH_MS);
    }
  }

  private endBatch(): void {
    this.timer = this.waiting.length ? setTimeout(() => this.endBatch(), BATCH_MS) : undefined;
    this.applyWaiting();
  }

  /** Before the app goes out of sight. */
  applyWaiting(): void {
    const events = this.waiting;
    if (!events.length) {
      return;
    }
    this.waiting = [];
    runInAction(() => {
      for (const apply of events) {
        try {
          apply();
        } catch (error) {
          logFailure(error);
        }
      }
    });
  }
}

function logFailure(error: unknown): void {
  console.error("An event of the chat can't be taken in", error);
}

export const liveEvents = new LiveEvents();
