import type {
  ChatClient,
  CsgConversationAssigned,
  CsgConversationClosed,
  CsgConversationCreated,
  CsgConversationSuggested,
  Id,
  NewSuggestions,
} from 'core-client';
import { runInAction } from 'mobx';
import { ChatHosts } from '../../app/addresses/chatHosts';
import { parseJid } from '../../app/addresses/persistedJid';
import { LOAD_STATES } from '../../app/appConstants';
import { makeLocalId } from '../../app/localId';
import { StorePart } from '../../app/stores/StorePart';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { ConversationAction } from '../../messaging/messages/ConversationAction';
import { Message } from '../../messaging/messages/Message';
import { serviceClock } from '../../messaging/messages/serviceClock';
import { liveEvents } from '../../messaging/stores/liveEvents';
import type { CsgConversationsStore } from '../CsgConversationsStore';

type HandoverEvent = CsgConversationAssigned | CsgConversationClosed | CsgConversationSuggested;

const LONGEST_DELAY_MS = 60_000;

/** Follows what happens to customers' conversations: who begins, gets and closes them. */
export class CsgConversationChanges extends StorePart<
  CsgConversationsStore,
  | 'activeConversationByJid'
  | 'archiveConversationLocally'
  | 'changeWatch'
  | 'counters'
  | 'getConversationById'
  | 'initIncomingConversation'
  | 'loader'
  | 'markLoadedEnd'
  | 'myConversationsFilters'
  | 'removeConversationWhenMenuClosed'
  | 'sendCurrentPresenceStatusForParticipants'
  | 'setAssignedPersonToConversation'
  | 'setSuggestedPersonToConversation'
  | 'suggestions'
  | 'waitUntil'
> {
  follow(chat: ChatClient): void {
    liveEvents.follow(chat, 'kv:csg:created', (event) => this.onCreated(event));
    const { changeWatch } = this.store;
    changeWatch.follow(chat, 'kv:csg:assigned', (event) => this.onAssigned(event));
    changeWatch.follow(chat, 'kv:csg:suggested', (event) => this.onSuggested(event));
    changeWatch.follow(chat, 'kv:csg:closed', (event) => this.onClosed(event));
    liveEvents.follow(chat, 'kv:ai:suggestions', (event) => this.onAnswersProposed(event));
  }

  private async onCreated({ conv_id, host, message_archive_id }: CsgConversationCreated): Promise<void> {
    const conversation =
      this.store.getConversationById(conv_id) ?? (await this.bring(conv_id, host, { isCreated: true }));
    // Lists of conversations don't tell under which id the service keeps a message.
    conversation?.firstMessage?.setArchiveId(message_archive_id);
  }

  private onAssigned(event: CsgConversationAssigned): void {
    const { conv_id, assigned } = event;
    const { conversationsStore, peopleStore, userStore } = this.stores;
    const isToMe = assigned === userStore.jid;
    const conversation = this.store.getConversationById(conv_id);
    if (!conversation) {
      // One that was closed here comes back to the user's inbox, too, if a note names the user.
      const hasNotes = conversationsStore.getSubConversationsOf(conv_id).length > 0;
      this.onOtherMoved(conv_id, isToMe || hasNotes, true);
      return;
    }
    if (isToMe && !conversation.receivesRealTimeMessages) {
      this.loadUntold(conversation).catch(() => {});
    }
    this.updateConversationAction(conversation, event);
    if (isToMe && conversation.participant?.jid) {
      const { jid: participantJid } = conversation.participant;
      this.store.sendCurrentPresenceStatusForParticipants({ participantJid });
    }
    this.store.setAssignedPersonToConversation(conversation, peopleStore.getPersonByJid(assigned), true);
  }

  /** Only its agent is told what the customer writes: of what came before, some may be missing here. */
  private async loadUntold(conversation: CsgConversation): Promise<void> {
    const { jid } = conversation;
    this.store.markLoadedEnd(conversation);
    // How many are unread, and which is the last one.
    this.bring(conversation.id, jid!.domain, {});
    await this.store.waitUntil(() => conversation.loadingStatus !== LOAD_STATES.LOADING);
    // Race: the first page may have been on its way.
    this.store.markLoadedEnd(conversation);
    await this.store.loader.syncNewerMessages(conversation, conversation.lastXmppMessageBeforeResetArchiveId);
  }

  private onSuggested(event: CsgConversationSuggested): void {
    const { conv_id, host, suggested, suggest_ttl } = event;
    const { peopleStore, userStore } = this.stores;
    const conversation = this.store.getConversationById(conv_id);
    if (!conversation) {
      // What was offered to the user may be missing here because of a filter.
      const isTaken = !!suggested || this.store.myConversationsFilters.appliedFiltersNumber > 0;
      this.onOtherMoved(conv_id, !suggested || suggested === userStore.jid, isTaken, host);
      return;
    }
    if (!suggested) {
      if (conversation.isUnassigned) {
        // Race: its time has run out here first, and a count that has come since doesn't have it.
        this.store.counters.recountLater();
      }
      this.store.suggestions.clearSuggestConversation(conversation);
      return;
    }
    this.updateConversationAction(conversation, event);
    this.store.setSuggestedPersonToConversation(conversation, peopleStore.getPersonByJid(suggested), true);
    if (conversation.isSuggestedToMe) {
      this.store.suggestions.handleConversationSuggestToMe(conversation, suggest_ttl);
    }
  }

  /** A conversation that isn't loaded has changed hands. It is loaded if it belongs into one of the inboxes now. */
  private onOtherMoved(id: Id, isWanted: boolean, isTaken: boolean, host = ChatHosts.CSG_HOST): void {
    if (isWanted) {
      this.bring(id, host, { isMoved: true });
    }
    if (isTaken) {
      this.store.counters.recountLater();
    }
  }

  private async bring(
    id: Id,
    host: string,
    reason: { isCreated?: boolean; isMoved?: boolean },
  ): Promise<CsgConversation | undefined> {
    try {
      return await this.store.initIncomingConversation({ jid: parseJid(`${id}@${host}`), ...reason });
    } catch {
      // Its first message, or the next download, brings it.
      return undefined;
    }
  }

  private onClosed(event: CsgConversationClosed): void {
    const conversation = this.store.getConversationById(event.conv_id);
    if (conversation) {
      this.updateConversationAction(conversation, event);
      runInAction(() => {
        this.store.archiveConversationLocally(conversation);
        // Race: what is still being sent there must not bring it back as an open one.
        conversation.closedAt = Date.now();
      });
    } else {
      this.store.counters.recountLater();
    }
    // Also for a conversation that the user has closed here: it has left the store already.
    this.store.removeConversationWhenMenuClosed(event.conv_id);
  }

  /** The service keeps its proposals in a note of the conversation. */
  private onAnswersProposed({ conv_id, suggestions }: NewSuggestions): void {
    const note = this.stores.conversationsStore.getConversationById(conv_id);
    if (note) {
      this.store.getConversationById(note.parentConversationId)?.addMoreSuggestedAnswers(suggestions);
    } else {
      // The first proposals of a conversation, perhaps of the one that the user looks at.
      this.store.activeConversationByJid?.loadSuggestedAnswers().catch(() => {});
    }
  }

  /** A line in the conversation tells what has happened. */
  private updateConversationAction(conversation: CsgConversation, event: HandoverEvent): void {
    const { id, jid, type, csgId, lastMessage, messages, subConversations } = conversation;
    const conversationAction = ConversationAction.deserialize({ action: event, from: jid });
    if (event.name !== 'close') {
      // Whom it names may be new in the team.
      this.stores.conversationPeopleStore.lookAgain(conversationAction?.jid);
    }
    // The phone's clock may be wrong, and the line belongs after what was said and done before.
    const notes = subConversations.map(({ firstMessage }) => firstMessage);
    const former = [lastMessage, ...messages, ...notes].flatMap((message) =>
      message?.isPending ? [] : (message?.timestampRaw ?? []),
    );
    // Race: the event may have been held up, and what was written since belongs below.
    const timestampRaw = Math.max(serviceClock.now() - LONGEST_DELAY_MS, ...former) + 1;
    conversation.addMessage({
      message: Message.deserialize({
        convId: id,
        convJid: jid?.bare,
        convType: type,
        csgId,
        messageId: makeLocalId(),
        timestampRaw,
        conversationAction,
      }),
    });
  }

  resetState(): void {}
}
