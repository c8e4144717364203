import type { Id } from 'core-client';
import { action } from 'mobx';
import { createConflict } from '../../app/errors/conflict';
import { doOnce } from '../../app/errors/doOnce';
import { isNotFound } from '../../app/errors/isNotFound';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { getChatClient } from '../../app/session/coreClient';
import { StorePart } from '../../app/stores/StorePart';
import type { ConversationsStore } from '../ConversationsStore';
import type { Conversation } from '../conversations/Conversation';
import { endsIn, endsOf, hasNews, type SeenEnds } from '../conversations/SeenEnd';
import { changedConversationMessages } from '../conversations/texts';
import { findNewestMessage } from '../messages/timeOrder';
import { liveEvents } from './liveEvents';

/** Puts chats and groups away. */
export class Archiving extends StorePart<
  ConversationsStore,
  'changeWatch' | 'listDownload' | 'removeConversations' | 'waitUntil'
> {
  /**
   * The service then tells all the user's devices, this one too, to put it away. Fails when others have written there
   * since the user has `seen` it: nobody would notice that any more.
   */
  async archiveConversation(conversation: Conversation, seen = conversation.ends): Promise<void> {
    // What is on its way begins the chat at the service, where it can be put away only then.
    await this.store.waitUntil(
      () => !conversation.isNew || !conversation.lastWrittenId || conversation.hasUnsentMessage,
    );
    const { mergeViewId, isTempMergeView, conversationsInMergeView: joined } = conversation;
    const ids = joined.filter(({ isNew }) => !isNew).map(({ id }) => id);
    if (!ids.length) {
      if (conversation.hasUnsentMessage) {
        // It waits there until the user writes to them again.
        conversation.leaveList();
      } else {
        this.archiveConversationLocally(conversation);
      }
      return;
    }
    const isKnown = this.store.listDownload.isCurrent;
    try {
      if (isKnown) {
        throwIfNews(conversation.ends, seen);
      }
      await doOnce(() => close(ids, isTempMergeView ? undefined : mergeViewId), {
        isKnown,
        isToDo: () => this.isOpenAsSeen(ids, seen),
      });
    } catch (error) {
      if (!isNotFound(error)) {
        throw error;
      }
      // The user isn't in it any more, and only something unsent has kept it here.
      this.archiveConversationLocally(conversation);
      return;
    }
    // Race: what others have written while it was being put away has gone with it, and so has the banner about it.
    liveEvents.applyWaiting();
    const message = findNewestMessage(joined.flatMap((one) => one.lastRegularMessage ?? []));
    if (message && hasNews(endsOf(joined), seen)) {
      EventBus.emit(appEventNames.INCOMING_MESSAGE_NOTIFICATION, { message, conversation });
    }
  }

  /** Whether the service has yet to put them away. Fails when they have news. */
  private async isOpenAsSeen(ids: readonly Id[], seen: SeenEnds): Promise<boolean> {
    const chat = await getChatClient();
    // Race: what the user has read without a connection counts as unread until the service hears of it.
    const items = await this.store.changeWatch.ask([...seen.keys()], () =>
      Promise.all(ids.map((id) => chat.getConversationById(id))),
    );
    // Of the subtopics those that the user follows.
    const records = items.flatMap((item) =>
      item ? [item, ...item.sub_convs.filter(({ id }) => seen.has(id))] : [],
    );
    throwIfNews(endsIn(records), seen);
    return items.some((item) => !item?.closed_at);
  }

  @action
  archiveConversationLocally(conversation: Conversation): void {
    const joined = conversation.conversationsInMergeView;
    for (const { id, subConversations } of joined) {
      const ids = [id, ...subConversations.map((sub) => sub.id)];
      this.store.removeConversations(ids);
      for (const removed of ids) {
        this.stores.notificationsStore.removeMessageNotification(removed);
      }
    }
  }

  resetState(): void {}
}

async function close(ids: readonly Id[], mergeViewId: Id | null | undefined): Promise<void> {
  const chat = await getChatClient();
  if (mergeViewId) {
    try {
      await chat.closeMergeView(mergeViewId);
      return;
    } catch (error) {
      // Race: the merge view may just have ended, while its conversations stay.
      if (!isNotFound(error)) {
        throw error;
      }
    }
  }
  await Promise.all(ids.map((id) => chat.closeConversation(id)));
}

function throwIfNews(now: SeenEnds, seen: SeenEnds): void {
  if (hasNews(now, seen)) {
    throw createConflict(changedConversationMessages.hasNews);
  }
}
