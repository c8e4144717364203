import type { Id } from 'core-client';
import { action } from 'mobx';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { StorePart } from '../../messaging/stores/StorePart';
import type { CsgConversationsStore } from '../CsgConversationsStore';

interface SuggestionTimer {
  handle: ReturnType<typeof setTimeout>;
  end: number;
}

/** Conversations that the service offers to the user for a while. */
export class Suggestions extends StorePart<
  CsgConversationsStore,
  | 'downloads'
  | 'onConversationChange'
  | 'removeConversationWhenMenuClosed'
  | 'setSuggestedPersonToConversation'
  | 'suggestionTimedOut'
> {
  private readonly suggestConversationTimers = new Map<Id, SuggestionTimer>();

  isTimed(conversationId: Id): boolean {
    return this.suggestConversationTimers.has(conversationId);
  }

  handleConversationSuggestToMe(conversation: CsgConversation, seconds: number | undefined): void {
    if (!seconds || seconds <= 0) {
      return;
    }
    this.clearSuggestionTimeoutTimer(conversation.id);
    const end = () => {
      this.clearSuggestConversation({ conversation, triggeredByTimer: true });
      // The service may have counted it otherwise meanwhile.
      this.store.downloads.recountLater();
    };
    this.suggestConversationTimers.set(conversation.id, {
      handle: setTimeout(end, seconds * 1000),
      end: Date.now() + seconds * 1000,
    });
    EventBus.emit(appEventNames.CONVERSATION_SUGGESTED_TO_ME, { conversation });
    this.store.onConversationChange(conversation);
  }

  @action
  clearSuggestConversation({
    conversation,
    triggeredByTimer = false,
  }: {
    conversation: CsgConversation;
    triggeredByTimer?: boolean;
  }): void {
    // While the app is out of sight its timers stand still, and the service's word may come first.
    const { end = Infinity } = this.suggestConversationTimers.get(conversation.id) ?? {};
    const hasTimedOut = triggeredByTimer || Date.now() >= end;
    this.end(conversation);
    this.store.suggestionTimedOut ||= hasTimedOut;
    // Whoever has taken it meanwhile keeps it.
    if (!conversation.isAssigned) {
      this.store.setSuggestedPersonToConversation(conversation, undefined);
    }
    this.store.removeConversationWhenMenuClosed(conversation.id);
  }

  /** The user is deciding. For the service the time runs on, and the user hears when it ends the offer. */
  clearSuggestionTimeoutTimer(conversationId: Id): void {
    clearTimeout(this.suggestConversationTimers.get(conversationId)?.handle);
  }

  private forget(conversationId: Id): void {
    this.clearSuggestionTimeoutTimer(conversationId);
    this.suggestConversationTimers.delete(conversationId);
  }

  /** The user has decided, or somebody else has. */
  end(conversation: CsgConversation): void {
    this.forget(conversation.id);
    if (conversation.isSuggestedToMe) {
      EventBus.emit(appEventNames.CONVERSATION_UNSUGGESTED, { conversation });
    }
  }

  reset(): void {
    for (const id of [...this.suggestConversationTimers.keys()]) {
      this.forget(id);
    }
  }
}
