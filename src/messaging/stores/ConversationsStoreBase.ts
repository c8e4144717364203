import { type CarbonCopy, type ChatClient, type ChatMarker, type ChatState, EVENTS } from 'core-client';
import { getUserJidFromFullJid } from '../../app/addresses/jidUtils';
import { AppStateService } from '../../app/events/AppStateService';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { getCoreClient } from '../../app/session/coreClient';
import type { ConversationBase } from '../conversations/ConversationBase';
import { deserializeChatMarker } from '../markers/chatMarker';
import type { Message } from '../messages/Message';
import { liveEvents } from './liveEvents';
import { ReceivedMessages } from './ReceivedMessages';

/**
 * Hears what happens in conversations while the app is connected. What both conversation stores do besides stands in
 * the classes on which this one rests, each in a file of its own: `HeldConversations`, `LoadedMessages`,
 * `RefreshedMessages`, `SentMessages` and `ReceivedMessages`.
 */
export abstract class ConversationsStoreBase<Kind extends ConversationBase> extends ReceivedMessages<Kind> {
  abstract readonly renderedConversations: readonly Kind[];
  abstract getConversations(): Promise<void>;
  abstract refreshMessagesForActiveConversation(): Promise<void>;

  /** Follows the chat's events that concern this store's conversations. */
  abstract setupEvents(chat: ChatClient): void;

  override init(): void {
    EventBus.on<Message>(appEventNames.MESSAGE_ACK_TIMEOUT, (message) => this.onAckTimeout(message));
    AppStateService.onBackground(() => liveEvents.applyWaiting());
    this.followService();
  }

  private async followService(): Promise<void> {
    const { Events, XMPP } = await getCoreClient();
    Events.on(EVENTS.LOGOUT, () => this.resetState());
    // Later it could not be told any more what was missed.
    Events.on(EVENTS.DISCONNECTED_XMPP, () => this.markLoadedEnds());
    const chat = await XMPP.getClient();
    liveEvents.follow(chat, 'kv:message:ack', (answer) => this.onAcknowledged(answer));
    liveEvents.follow(chat, 'kv:metadata-changed', (change) => this.onMetadataChanged(change));
    this.setupEvents(chat);
  }

  protected followMessages(chat: ChatClient, kind: 'kv:' | 'kv:csg:'): void {
    liveEvents.follow(chat, `${kind}chat:message`, (message) => this.pushNewMessage(message));
    liveEvents.follow(chat, `${kind}carbon:sent`, (copy) => this.onCarbonCopy(copy));
    liveEvents.follow(chat, `${kind}chat:state`, (state) => this.onChatState(state));
    liveEvents.follow(chat, `${kind}chat:marker`, (marker) => this.onChatMarker(marker));
  }

  /** Of the user's other devices. */
  protected onCarbonCopy(copy: CarbonCopy): void {
    if (getUserJidFromFullJid(copy.from.full) !== this.stores.userStore.jid) {
      return;
    }
    if (copy.mtype === 'message') {
      this.pushNewMessage({ ...copy.forwarded.message, carbon: true });
    } else {
      this.markAsSeen(this.getConversationById(copy.conv_id));
    }
  }

  protected onChatState({ from, chatState }: ChatState): void {
    const userId = getUserJidFromFullJid(from.full);
    if (userId !== this.stores.userStore.jid) {
      const isTyping = chatState === 'composing';
      this.getConversationByJid(from.bare)?.showUserTyping({ isTyping, userId });
    }
  }

  protected onChatMarker(record: ChatMarker): void {
    const marker = deserializeChatMarker(record, true);
    const conversation = marker && this.getConversationByJid(record.from.bare);
    if (conversation) {
      conversation.applyMarkers([marker]);
      if (marker.from === this.stores.userStore.jid) {
        this.markAsSeen(conversation);
      }
    }
  }

  private markAsSeen(conversation: Kind | undefined): void {
    if (conversation) {
      conversation.unreadMessagesCount = 0;
    }
  }
}
