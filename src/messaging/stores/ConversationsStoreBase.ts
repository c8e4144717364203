import {
  type Addr,
  type Address,
  type CarbonCopy,
  type ChatClient,
  type ChatMarker,
  type ChatState,
  EVENTS,
  type Id,
  type LiveMessage,
} from 'core-client';
import { action } from 'mobx';
import { getUserJidFromFullJid, isGroupJid } from '../../app/addresses/jidUtils';
import { AppStateService } from '../../app/events/AppStateService';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { getCoreClient } from '../../app/session/coreClient';
import type { Conversation } from '../conversations/Conversation';
import type { ConversationBase } from '../conversations/ConversationBase';
import { ConversationChannel } from '../conversations/conversationChannel';
import { deserializeChatMarker } from '../markers/chatMarker';
import type { Message } from '../messages/Message';
import { isAuthorProven, messageOfRecord } from '../messages/messageOfRecord';
import { liveEvents } from './liveEvents';
import { SentMessages } from './SentMessages';

/** `carbon`: the user has sent it from another device. */
type IncomingMessage = LiveMessage & { carbon?: boolean };

export interface IncomingConversation {
  id?: Id;
  jid: Address;
  isGroup?: boolean;
}

/** Takes in what the others write, and what the user does on other devices. */
export abstract class ConversationsStoreBase<Kind extends ConversationBase> extends SentMessages<Kind> {
  /** Conversations that are being built for the first messages that came of them, by address. */
  private readonly arriving = new Map<Addr, Promise<Kind>>();

  get renderedConversations(): readonly Kind[] {
    throw this.notImplemented('renderedConversations');
  }

  initIncomingConversation(_conversation: IncomingConversation): Promise<Kind> {
    throw this.notImplemented('initIncomingConversation');
  }

  getConversations(): Promise<void> {
    throw this.notImplemented('getConversations');
  }

  refreshMessagesForActiveConversation(): Promise<void> {
    throw this.notImplemented('refreshMessagesForActiveConversation');
  }

  createNewOutgoingConversation(): Id {
    throw this.notImplemented('createNewOutgoingConversation');
  }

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

  // Messages

  /** Brings a live message into its conversation, which may be new here. Never fails. */
  async pushNewMessage(record: IncomingMessage, notify = true): Promise<void> {
    try {
      if (record.carbon && !record.conv_id) {
        return;
      }
      // Without a wait for one that is held: messages that come together are taken in together.
      const conversation = this.findConversationOf(record) ?? (await this.receiveConversationOf(record));
      this.takeMessage(record, conversation, notify);
    } catch (error) {
      console.error("A message can't be brought into its conversation", error);
    }
  }

  private findConversationOf({ carbon, conv_id, from, to }: IncomingMessage): Kind | undefined {
    const named = this.getConversationById(conv_id);
    if (named || carbon) {
      return named ?? this.getConversationByJid(to.bare);
    }
    return isGroupJid(from.full)
      ? this.getConversationById(from.local)
      : this.getConversationByJid(getUserJidFromFullJid(from.full));
  }

  private async receiveConversationOf({ carbon, conv_id, from, to }: IncomingMessage): Promise<Kind> {
    const jid = carbon ? to : from;
    const isGroup = isGroupJid(jid.full);
    let arrival = this.arriving.get(jid.bare);
    if (!arrival) {
      arrival = this.initIncomingConversation({
        id: conv_id || (isGroup ? from.local : undefined),
        jid,
        isGroup,
      });
      this.arriving.set(jid.bare, arrival);
      const end = () => this.arriving.delete(jid.bare);
      arrival.then((conversation) => {
        end();
        if (conversation?.isGroup || conversation?.isOneToOne) {
          this.getMessagesForConversation({ conversation });
        }
      }, end);
    }
    return arrival;
  }

  @action
  private takeMessage(record: IncomingMessage, conversation: Kind, notify: boolean): void {
    if (!isAuthorProven(record, conversation)) {
      return;
    }
    const wasUnmuted = this.unmuteConversationIfUserWasMentioned(conversation, record);
    const message = messageOfRecord(record, conversation);
    const isCall = record.channel === ConversationChannel.CALL;
    conversation.addMessage({ message, ignoreUnreadCounter: isCall });
    const isQuiet =
      !notify ||
      record.carbon ||
      isCall ||
      message.isSentByMe ||
      record.data?.parent_message_from ||
      (conversation as Partial<Conversation>).isConvWithSuggestedAnswers;
    if (wasUnmuted || !isQuiet) {
      EventBus.emit(appEventNames.INCOMING_MESSAGE_NOTIFICATION, { message, conversation });
    }
  }

  /** Who is spoken to wants to hear what follows. Yields whether that was so. */
  unmuteConversationIfUserWasMentioned(
    conversation: Kind,
    { references }: Pick<LiveMessage, 'references'>,
  ): boolean {
    const { jid } = this.stores.userStore;
    if (!references?.some(({ type, uri }) => type === 'mention' && uri === jid)) {
      return false;
    }
    const { id, isSubConversation } = conversation;
    getCoreClient()
      .then(({ Conversations }) =>
        Conversations.setNotificationSettings(id, { push_notifications: true }, isSubConversation),
      )
      .catch(() => {});
    conversation.setMuted(false);
    this.refreshMessagesForConversation(conversation).catch(() => {});
    return true;
  }

  // What else happens in conversations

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
