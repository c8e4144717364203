import type { Id } from 'core-client';
import { action, when } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { StorePart } from '../../app/stores/StorePart';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { CsgConversationsStore } from '../CsgConversationsStore';

interface Offer {
  /** When its time is over, unless the service says otherwise. */
  end: number;
  /** None while the user is deciding. */
  timer: ReturnType<typeof setTimeout> | undefined;
  stopWatching: () => void;
}

/**
 * Conversations that the service offers to the user for a while. An offer ends by itself as soon as its conversation is
 * offered no more, whoever has changed that.
 */
export class Suggestions extends StorePart<
  CsgConversationsStore,
  | 'counters'
  | 'getConversationById'
  | 'onConversationChange'
  | 'refreshingInitialData'
  | 'removeConversationWhenMenuClosed'
  | 'setSuggestedPersonToConversation'
  | 'suggestionTimedOut'
> {
  private readonly offers = new Map<Id, Offer>();

  handleConversationSuggestToMe(conversation: CsgConversation, seconds: number | undefined): void {
    if (!seconds || seconds <= 0) {
      return;
    }
    this.forget(conversation.id);
    const isOver = () =>
      !conversation.isPreviewMode || this.store.getConversationById(conversation.id) !== conversation;
    this.offers.set(conversation.id, {
      end: Date.now() + seconds * 1000,
      timer: this.startTimer(conversation, seconds),
      stopWatching: when(isOver, () => this.end(conversation)),
    });
    EventBus.emit(appEventNames.CONVERSATION_SUGGESTED_TO_ME, { conversation });
    this.store.onConversationChange(conversation);
  }

  /** A record tells how much time is left: more than was known, if it is offered anew. */
  followRecord(conversation: CsgConversation, seconds: number): void {
    const offer = this.offers.get(conversation.id);
    if (!offer || Date.now() >= offer.end) {
      this.handleConversationSuggestToMe(conversation, seconds);
    } else if (offer.timer && seconds > 0) {
      clearTimeout(offer.timer);
      offer.end = Date.now() + seconds * 1000;
      offer.timer = this.startTimer(conversation, seconds);
    }
  }

  private startTimer(conversation: CsgConversation, seconds: number): Offer['timer'] {
    return setTimeout(() => {
      // Without news of the service it is not known who has the customer by now: perhaps the user, on another device.
      const isKnown = ConnectionStore.connectedOverXMPP && !this.store.refreshingInitialData;
      this.takeBack(conversation, isKnown);
      this.store.counters.recountAfterOffer();
    }, seconds * 1000);
  }

  /** The service offers it to the user no longer. */
  clearSuggestConversation(conversation: CsgConversation): void {
    // Race: out of sight the app's timers stand still, and the service's word may come first.
    const { end = Infinity } = this.offers.get(conversation.id) ?? {};
    this.takeBack(conversation, Date.now() >= end);
  }

  @action
  private takeBack(conversation: CsgConversation, hasTimedOut: boolean): void {
    this.end(conversation);
    this.store.suggestionTimedOut ||= hasTimedOut;
    // Race: whoever has taken it meanwhile keeps it.
    if (!conversation.isAssigned) {
      this.store.setSuggestedPersonToConversation(conversation, undefined);
    }
    this.store.removeConversationWhenMenuClosed(conversation.id);
  }

  /** The user is deciding. For the service the time runs on, and the user hears when it ends the offer. */
  clearSuggestionTimeoutTimer(conversationId: Id): void {
    const offer = this.offers.get(conversationId);
    if (offer) {
      clearTimeout(offer.timer);
      offer.timer = undefined;
    }
  }

  /** The user has decided, or somebody else has. */
  end(conversation: CsgConversation): void {
    if (this.forget(conversation.id)) {
      EventBus.emit(appEventNames.CONVERSATION_UNSUGGESTED, { conversation });
    }
  }

  private forget(conversationId: Id): boolean {
    const offer = this.offers.get(conversationId);
    clearTimeout(offer?.timer);
    offer?.stopWatching();
    return this.offers.delete(conversationId);
  }

  resetState(): void {
    for (const id of [...this.offers.keys()]) {
      this.forget(id);
    }
  }
}
