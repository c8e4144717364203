import type {
  Addr,
  Address,
  CarbonCopy,
  ChatClient,
  ChatMarker,
  ChatState,
  Id,
  LiveMessage,
  MetadataChange,
} from 'core-client';
import { action } from 'mobx';
import { ChatHosts } from '../../app/addresses/chatHosts';
import { getUserJidFromFullJid, isGroupJid } from '../../app/addresses/jidUtils';
import { parseJid } from '../../app/addresses/persistedJid';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { askTwice } from '../../app/errors/askTwice';
import { AppStateService } from '../../app/events/AppStateService';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { StorePart } from '../../app/stores/StorePart';
import type { AnyConversation } from '../conversations/AnyConversation';
import { ConversationChannel } from '../conversations/conversationChannel';
import { deserializeChatMarker } from '../markers/chatMarker';
import type { Message } from '../messages/Message';
import { isAuthorProven, messageOfRecord } from '../messages/messageOfRecord';
import type { ConversationsStoreBase } from './ConversationsStoreBase';
import { liveEvents } from './liveEvents';

const LONGEST_NAMING_MS = 2000;

/** `carbon`: the user has sent it from another device. */
type IncomingMessage = LiveMessage & { carbon?: boolean };

export interface IncomingConversation {
  id?: Id;
  jid: Address;
  isGroup?: boolean;
}

/** Brings what happens in conversations, above all what the others write, to the place where it belongs. */
export class MessageReceiver<Kind extends AnyConversation> extends StorePart<
  ConversationsStoreBase<Kind>,
  | 'changeWatch'
  | 'countUnread'
  | 'enterConversation'
  | 'getConversationById'
  | 'getConversationByJid'
  | 'getJoinedConversations'
  | 'initIncomingConversation'
  | 'loader'
  | 'refresher'
> {
  /**
   * Conversations that are being built for the first messages that came of them, by address. Race: what comes meanwhile
   * waits as well, so that messages keep their order.
   */
  private readonly arriving = new Map<Addr, { id: Id | undefined; arrival: Promise<Kind> }>();

  /** The last message of each conversation of which the user is yet to be told. */
  private readonly untold = new Map<Kind, Promise<unknown>>();

  follow(chat: ChatClient, kind: 'kv:' | 'kv:csg:'): void {
    liveEvents.follow(chat, `${kind}chat:message`, (message) => this.pushNewMessage(message));
    liveEvents.follow(chat, `${kind}carbon:sent`, (copy) => this.onCarbonCopy(copy));
    liveEvents.follow(chat, `${kind}chat:state`, (state) => this.onChatState(state));
    liveEvents.follow(chat, `${kind}chat:marker`, (marker) => this.onChatMarker(marker));
    liveEvents.follow(chat, 'kv:metadata-changed', (change) => this.onMetadataChanged(change));
  }

  /** A message that the user has written on another device. */
  private onCarbonCopy(copy: CarbonCopy): void | Promise<void> {
    if (getUserJidFromFullJid(copy.from.full) !== this.stores.userStore.jid) {
      return;
    }
    if (copy.mtype === 'message') {
      return this.pushNewMessage({ ...copy.forwarded.message, carbon: true });
    }
    return this.onReadElsewhere(copy.conv_id);
  }

  private onChatState({ from, chatState }: ChatState): void {
    const userId = getUserJidFromFullJid(from.full);
    if (userId !== this.stores.userStore.jid) {
      const isTyping = chatState === 'composing';
      this.store.getConversationByJid(from.bare)?.showUserTyping({ isTyping, userId });
    }
  }

  private onChatMarker(record: ChatMarker): void | Promise<void> {
    const marker = deserializeChatMarker(record, true);
    const conversation = marker && this.store.getConversationByJid(record.from.bare);
    if (conversation) {
      conversation.applyMarkers([marker]);
      if (marker.from === this.stores.userStore.jid) {
        return this.onReadElsewhere(conversation.id);
      }
    }
  }

  /** Something may have come that the user has not seen there: only the service knows how much is left. */
  private async onReadElsewhere(id: Id): Promise<void> {
    // Records that are on their way are stale: they may count as unread what isn't.
    this.store.changeWatch.mark(id);
    const conversation = this.store.getConversationById(id) ?? (await this.findArriving(id));
    if (conversation?.unreadMessagesCount) {
      await untilAnswered(async () => {
        const unread = await this.store.countUnread(conversation);
        // The service has counted the messages that still wait in their batch.
        liveEvents.applyWaiting();
        // Race: the user may have read it here meanwhile, which is reading all.
        conversation.unreadMessagesCount &&= unread;
      });
    }
    if (conversation?.unreadMessagesCount === 0) {
      this.stores.notificationsStore.removeMessageNotification(conversation.id);
    }
  }

  /** The service has found out more about a message, such as its language. */
  private onMetadataChanged({ metadata, action: { conv_id, archive_id } }: MetadataChange): void {
    const conversation =
      this.store.getConversationById(conv_id) ?? this.store.getConversationByJid(metadata.from?.bare ?? '');
    for (const { messages } of conversation ? this.store.getJoinedConversations(conversation) : []) {
      messages.find(({ archiveId }) => archiveId === archive_id)?.setMetadata(metadata);
    }
  }

  // Messages

  /** Brings a live message into its conversation, which may be new here. Never fails. */
  async pushNewMessage(record: IncomingMessage, notify = true): Promise<void> {
    try {
      if (record.carbon && !record.conv_id) {
        return;
      }
      // Without a wait for one that is held: messages that come together are taken in together.
      const held = this.arriving.has(addressOf(record).bare) ? undefined : this.findConversationOf(record);
      if (held?.isNew && record.conv_id) {
        this.store.enterConversation(held, record.conv_id);
      }
      this.takeMessage(record, held ?? (await this.receiveConversationOf(record)), notify);
    } catch (error) {
      console.error("A message can't be brought into its conversation", error);
    }
  }

  private findConversationOf({ carbon, conv_id, from, to }: IncomingMessage): Kind | undefined {
    const named = this.store.getConversationById(conv_id);
    if (named || carbon) {
      return named ?? this.store.getConversationByJid(to.bare);
    }
    return isGroupJid(from.full)
      ? this.store.getConversationById(from.local)
      : this.store.getConversationByJid(getUserJidFromFullJid(from.full));
  }

  /** Yields a conversation that was being built until now, once the messages that have waited for it are in. */
  async findArriving(id: Id): Promise<Kind | undefined> {
    const arrivals = [...this.arriving.values()].filter((one) => !one.id || one.id === id);
    if (!arrivals.length) {
      return undefined;
    }
    await Promise.allSettled(arrivals.map(({ arrival }) => arrival));
    await new Promise((resolve) => setTimeout(resolve));
    return this.store.getConversationById(id);
  }

  private receiveConversationOf(record: IncomingMessage): Promise<Kind> {
    const { conv_id, from } = record;
    const isGroup = isGroupJid(from.full);
    const id = conv_id || (isGroup ? from.local : undefined);
    return this.bringConversation({ id, jid: addressOf(record), isGroup });
  }

  /** Builds one that is not held. No duplicates: all that ask for it meanwhile share one. */
  bringConversation(incoming: IncomingConversation): Promise<Kind> {
    const { id, jid } = incoming;
    let arrival = this.arriving.get(jid.bare)?.arrival;
    if (!arrival) {
      arrival = askTwice(() => this.store.initIncomingConversation(incoming));
      this.arriving.set(jid.bare, { id, arrival });
      const end = () => this.arriving.delete(jid.bare);
      arrival.then((conversation) => {
        end();
        if (conversation?.isGroup || conversation?.isOneToOne) {
          this.store.loader.getMessagesForConversation({ conversation });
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
    if (wasUnmuted) {
      this.bringIntoInbox(conversation);
    }
    const message = messageOfRecord(record, conversation);
    const naming = this.stores.conversationPeopleStore.lookAgain(message.from);
    const isCall = record.channel === ConversationChannel.CALL;
    const isCopy = !!record.data?.parent_message_from;
    conversation.addMessage({ message, ignoreUnreadCounter: isCopy });
    const isQuiet =
      !notify ||
      record.carbon ||
      isCall ||
      message.isSentByMe ||
      isCopy ||
      conversation.isConvWithSuggestedAnswers;
    if (wasUnmuted || !isQuiet) {
      this.tell(message, conversation, naming);
    }
  }

  /** A colleague's conversation belongs into the user's inbox once a note in it names the user. */
  private bringIntoInbox(note: AnyConversation): void {
    if (note.isCSG || !note.isInternalNote) {
      return;
    }
    const { csgConversationsStore } = this.stores;
    const conversation = csgConversationsStore.getConversationById(note.parentConversationId);
    if (!conversation?.isMy) {
      const jid = conversation?.jid ?? parseJid(`${note.parentConversationId}@${ChatHosts.CSG_HOST}`);
      askTwice(() => csgConversationsStore.initIncomingConversation({ jid, isMoved: true })).catch(() => {});
    }
  }

  /** Waits a moment for the name that its author may just have entered. What comes after it is told after it. */
  private async tell(
    message: Message,
    conversation: Kind,
    naming: Promise<unknown> | undefined,
  ): Promise<void> {
    const former = this.untold.get(conversation);
    // Out of sight the phone may hold the timer back.
    if (former || (naming && !AppStateService.isBackground)) {
      const { userStore } = this.stores;
      const session = userStore.uniqueLocalId;
      const isTooLate = new Promise((resolve) => setTimeout(resolve, LONGEST_NAMING_MS));
      const turn = Promise.race([Promise.all([former, naming]), isTooLate]);
      this.untold.set(conversation, turn);
      await turn;
      if (this.untold.get(conversation) === turn) {
        this.untold.delete(conversation);
      }
      if (session !== userStore.uniqueLocalId) {
        return;
      }
    }
    EventBus.emit(appEventNames.INCOMING_MESSAGE_NOTIFICATION, { message, conversation });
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
    conversation.unmute();
    this.store.refresher.refreshMessagesForConversation(conversation).catch(() => {});
    return true;
  }

  resetState(): void {
    this.arriving.clear();
    this.untold.clear();
  }
}

/** The conversation's address. What the user has written on another device comes as a carbon copy. */
function addressOf({ carbon, from, to }: IncomingMessage): Address {
  return carbon ? to : from;
}
