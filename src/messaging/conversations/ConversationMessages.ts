import type { ArchiveId, Id, OutgoingMessage, OutgoingSms } from 'core-client';
import { action } from 'mobx';
import type { PersistedJid } from '../../app/addresses/persistedJid';
import { untilDone } from '../../app/connection/untilDone';
import { isRefusal } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { getChatClient } from '../../app/session/coreClient';
import { observed, saved, savedLater, savedList, savedModel } from '../../app/state/model';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { files } from '../../platform/storage/files';
import { LabelledModel } from '../labels/LabelledModel';
import type { ChatMarker } from '../markers/chatMarker';
import { AckStatus } from '../messages/ackStatus';
import { convertArchiveIdToRawTimestamp } from '../messages/archiveTime';
import { Message, TEMPORARY_MESSAGE_ID } from '../messages/Message';
import {
  type ArchiveItem,
  compareByTime,
  findNewestMessage,
  findOldestMessage,
  sortMessagesByTimestamp,
} from '../messages/timeOrder';
import { told } from '../told';
import type { AnyConversation } from './AnyConversation';
import { ConversationChannel } from './conversationChannel';
import { MessageBuffer } from './MessageBuffer';

export type ConversationType = 'chat' | 'group' | 'thread' | 'note' | 'one-to-one' | 'one-to-many';

/** Also one that an earlier run of the app has made. */
const PLACEHOLDER_ID = /^NEW_(CONVERSATION|SUBTOPIC)_HARDCORE_ID/;
const NO_MARKERS: Readonly<Record<string, ChatMarker>> = {};
const NOBODY: ReadonlyMap<string, true> = new Map();

/** What stands for a file on its way is of no use when nobody knows where the file is. */
function savedMessageClass({ localFile, messageId }: Record<string, unknown>): typeof Message | undefined {
  return String(messageId).startsWith(TEMPORARY_MESSAGE_ID) && !localFile ? undefined : Message;
}

/**
 * The messages of a conversation and who has read them. What is loaded is a window on the history, up to the newest
 * message; who reads further back gets a window apart (`openWindow`). The buffers hold what was loaded ahead on its
 * sides.
 */
export abstract class ConversationMessages extends LabelledModel {
  @told @saved accessor jid: PersistedJid | undefined;
  @saved accessor id: Id = '';
  @told @saved accessor type: ConversationType | '' = '';
  /** The window, in the order in which the messages came. */
  @savedList(savedMessageClass) accessor messages: readonly Message[] = [];
  @savedModel(() => MessageBuffer) accessor olderMessagesBuffer = new MessageBuffer();
  @observed accessor newerMessagesBuffer = new MessageBuffer();
  @savedModel(savedMessageClass) accessor firstMessage: Message | null | undefined;
  @savedModel(savedMessageClass) accessor lastMessage: Message | null | undefined;
  /** The last one that is no action line. */
  @savedModel(savedMessageClass) accessor lastRegularMessage: Message | null | undefined;
  /** The conversations shown as one with it whose messages the window holds as well. */
  @saved accessor windowParts: readonly Id[] = [];
  /** The window reaches the oldest message. */
  @saved accessor isExploited = false;
  /** The window reaches the newest message. Only that of somebody who reads far back doesn't. */
  @observed accessor isExploitedToEnd = true;
  /** Where the loaded messages ended when the connection was lost: what came since is asked for from there. */
  @savedLater accessor lastXmppMessageBeforeResetArchiveId: ArchiveId | null = null;
  /** The newest message that the user has written here, while any of them is unanswered. */
  @saved accessor lastWrittenId: Id | undefined;
  /** Up to there the user has read, and the service has yet to hear of it. */
  @saved accessor unconfirmedReadId: Id | undefined;
  @saved accessor unreadMessagesCount = 0;
  @saved accessor totalMessagesCount = 0;
  /** The total when the window last held the newest message. */
  @saved accessor totalMessagesCountBeforeUpdate = 0;
  /** The last marker of each reader, by the reader's address. */
  @saved accessor newestMarkers = NO_MARKERS;
  @saved accessor oldestMarker: ChatMarker | null = null;
  /** Who is writing now, the user too, in the order in which they began. */
  @observed accessor typingParticipants = NOBODY;

  /** With which the latest record ends: it counts all that came until then. */
  lastTold: Message | null | undefined = undefined;
  /** The newest message that the user has seen since the app was started. */
  lastReadId: Id | undefined = undefined;
  /** Another one with each window. Stale response: a page that was asked for a former window is dropped. */
  windowKey = {};
  /** Loaded, and about to be taken into the window. */
  messagesBuffer: readonly Message[] = [];
  markersBuffer: readonly ChatMarker[] = [];

  private index: { messages: readonly Message[]; byId: Map<Id, Message> } | undefined = undefined;

  /** The service doesn't know it yet. */
  get isNew(): boolean {
    return PLACEHOLDER_ID.test(this.id);
  }

  get isInRoom(): boolean {
    return this.type === 'group' || this.type === 'thread' || this.type === 'note';
  }

  get XMPPMessageType(): OutgoingMessage['type'] {
    return this.isInRoom ? 'groupchat' : 'chat';
  }

  /** Loaded messages by id; of those with the same id the first. */
  private get messagesById(): ReadonlyMap<Id, Message> {
    const { messages } = this;
    if (this.index?.messages !== messages) {
      this.index = {
        messages,
        byId: new Map([...messages].reverse().map((message) => [message.messageId!, message])),
      };
    }
    return this.index.byId;
  }

  getMessageById(messageId: Id): Message | undefined {
    return this.messagesById.get(messageId);
  }

  get lastMessageInMessagesList(): Message | undefined {
    return this.messages.at(-1);
  }

  get regularMessagesOnly(): Message[] {
    return this.messages.filter((message) => !message.conversationAction);
  }

  get firstLoadedMessage(): Message | undefined {
    return findOldestMessage(this.regularMessagesOnly);
  }

  get lastLoadedMessage(): Message | undefined {
    return findNewestMessage(this.regularMessagesOnly);
  }

  get lastLoadedMessageIsNewest(): boolean {
    const { lastLoadedMessage, lastMessage } = this;
    return !!lastLoadedMessage && !!lastMessage && lastLoadedMessage.messageId === lastMessage.messageId;
  }

  /** The window holds the messages of all that is shown as one with it. */
  get isWindowWhole(): boolean {
    return true;
  }

  get messagesToFetchCount(): number {
    return this.lastLoadedMessageIsNewest ? 0 : this.totalMessagesCount - this.totalMessagesCountBeforeUpdate;
  }

  get isEmpty(): boolean {
    return !this.messages.length && !this.lastMessage && !this.firstMessage;
  }

  /** What the user has written here and the service may not have. */
  get pendingMessages(): Message[] {
    return this.messages.filter((message) => message.isPending);
  }

  /** The user was told that something they have written here could not be sent. */
  get hasUnsentMessage(): boolean {
    return (
      !!this.lastWrittenId &&
      this.messages.some(({ acknowledged }) => acknowledged === AckStatus.ACKNOWLEDGE_TIME_OUT)
    );
  }

  get newestMarker(): ChatMarker | undefined {
    return findNewestMessage(Object.values(this.newestMarkers));
  }

  /** Where older pages begin. */
  get firstLoadedXmppMessage(): ArchiveItem | undefined {
    return findOldestMessage([...this.loadedArchiveItems, ...(this.oldestMarker ? [this.oldestMarker] : [])]);
  }

  /** Where newer pages begin. */
  get lastLoadedXmppMessage(): ArchiveItem | undefined {
    // The markers of others who have read further lie behind the end of such a window.
    const markers = this.isExploitedToEnd ? Object.values(this.newestMarkers) : [];
    return findNewestMessage([...this.loadedArchiveItems, ...markers]);
  }

  /** Only what the service itself has given an id can be named to it. */
  private get loadedArchiveItems(): ArchiveItem[] {
    const messages = [...this.messages, ...this.messagesBuffer];
    return [...messages.filter((message) => message.isArchived), ...this.markersBuffer];
  }

  /**
   * Takes in one live or written message, unless it is there already. `temporaryMessage` is the one that it takes
   * the place of.
   */
  @action
  addMessage({
    message,
    temporaryMessage,
    ignoreUnreadCounter = false,
  }: {
    message: Message;
    temporaryMessage?: Message;
    ignoreUnreadCounter?: boolean;
  }): boolean {
    if (this.holdsMessage(message.messageId!)) {
      if (temporaryMessage) {
        // Duplicate: the end of the app has hidden that it had arrived.
        this.removeMessage(temporaryMessage);
      }
      return false;
    }
    this.appendMessage(message, temporaryMessage);
    if (message.isPending) {
      this.lastWrittenId = message.messageId;
    }
    if (!this.firstMessage || this.firstMessage === temporaryMessage) {
      this.firstMessage = message;
    }
    // Race: while it waited for its conversation to be built, a record may have come that has it.
    if (!isCountedWith(this.lastTold, message)) {
      this.lastMessage = message;
      if (!message.conversationAction) {
        this.lastRegularMessage = message;
      }
      if (!ignoreUnreadCounter && canBeUnread(message)) {
        this.unreadMessagesCount += 1;
      }
      if (!temporaryMessage) {
        this.totalMessagesCount += 1;
      }
    }
    EventBus.emit(appEventNames.NEW_MESSAGE_ADDED, this.id);
    return true;
  }

  /** Takes over what a newer record has counted. What it doesn't have counts on top of it. */
  protected recount(record: this): void {
    const { lastMessage: last, totalMessagesCount, unreadMessagesCount } = record;
    const uncounted = this.getUncounted(record);
    const news = uncounted.filter(canBeUnread);
    // Race: what was unread when the service told it may have been read here since, also before the app was started.
    const isLastRead = !!last && [this.lastReadId, this.unconfirmedReadId].includes(last.messageId);
    const isRead = !this.unreadMessagesCount && (news.length > 0 || isLastRead);
    if (this.unreadMessagesCount && !unreadMessagesCount && !news.length) {
      // It was read on another device while this one was not connected.
      this.stores.notificationsStore.removeMessageNotification(this.id);
    }
    this.unreadMessagesCount = isRead ? 0 : unreadMessagesCount + news.length;
    this.totalMessagesCount = totalMessagesCount + uncounted.length;
    this.lastTold = last;
    if (unreadMessagesCount && last && last.messageId === this.lastMessage?.messageId) {
      // If it is on screen, its screen marks it as read again.
      EventBus.emit(appEventNames.CONVERSATION_BECOME_UNREAD, this.id);
    }
  }

  /** What has come here since, or has yet to reach the service. */
  private getUncounted({ firstMessage: first, lastMessage: last }: this): Message[] {
    const { lastMessage, messages } = this;
    // Of a subtopic that nobody has open no more than the last one may be here.
    const isLastApart = lastMessage && !this.getMessageById(lastMessage.messageId!);
    return (isLastApart ? [...messages, lastMessage] : messages).filter(
      (message) =>
        // What is shown as one with it is loaded with it.
        message.convId === this.id &&
        !message.conversationAction &&
        // Race: somebody else may have brought the copy with which a subtopic begins.
        message.messageId !== first?.messageId &&
        !isCountedWith(last, message),
    );
  }

  protected holdsMessage(messageId: Id): boolean {
    return (
      !!this.getMessageById(messageId) ||
      this.firstMessage?.messageId === messageId ||
      this.lastMessage?.messageId === messageId
    );
  }

  private appendMessage(message: Message, replaced: Message | undefined): void {
    const byId = this.messagesById as Map<Id, Message>;
    if (replaced) {
      this.messages = [...this.messages.filter((held) => held !== replaced), message];
      return;
    }
    this.messages = [...this.messages, message];
    // The index goes on: a busy conversation gets many messages one by one.
    byId.set(message.messageId!, message);
    this.index = { messages: this.messages, byId };
  }

  /** Takes a message out again that never reached the service. */
  @action
  removeMessage(message: Message): void {
    this.messages = this.messages.filter((held) => held !== message);
    this.forgetWrittenIfAnswered();
    this.totalMessagesCount -= 1;
    if (message.localFile) {
      files.remove(message.localFile.uri).catch(console.error);
    }
    if (this.firstMessage === message) {
      this.firstMessage = undefined;
    }
    if (this.lastMessage === message) {
      this.lastMessage = findNewestMessage(this.messages);
    }
    if (this.lastRegularMessage === message) {
      this.lastRegularMessage = this.lastLoadedMessage;
    }
  }

  /**
   * Takes a loaded page into the window, or makes it the window. Messages that are there already stay; what the
   * user has written and the page doesn't bring comes last.
   */
  @action
  appendMessages(
    messages: readonly Message[] = [],
    markers: readonly ChatMarker[] = [],
    replace = false,
  ): void {
    if (replace) {
      this.beginWindow();
      this.newestMarkers = NO_MARKERS;
    }
    if (messages.length || replace) {
      this.mergeMessages(messages, replace);
    }
    this.applyMarkers(markers);
  }

  private mergeMessages(messages: readonly Message[], replace: boolean): void {
    const held = replace ? [] : this.messages.filter((message) => !message.isPending);
    const pending = this.settlePendingMessages(messages);
    // Duplicates: if two begin the same subtopic at once, each sends a copy of the message that both answer.
    const heldIds = new Set(held.flatMap(({ archiveId, messageId }) => [archiveId, messageId]));
    const isHeld = ({ archiveId, messageId }: Message) => heldIds.has(messageId) || heldIds.has(archiveId);
    this.messages = [...held, ...messages.filter((message) => !isHeld(message)), ...pending];
  }

  /** What the archive holds has arrived, also when its acknowledgement got lost. Yields the rest. */
  private settlePendingMessages(archived: readonly Message[]): Message[] {
    const pending = this.pendingMessages;
    if (!pending.length) {
      return pending;
    }
    const archiveIds = new Map(archived.map(({ messageId, archiveId }) => [messageId, archiveId!]));
    for (const { messageId } of pending) {
      const archiveId = archiveIds.get(messageId);
      if (archiveId) {
        this.acknowledgeMessage(messageId!, archiveId);
      }
    }
    return pending.filter(({ messageId }) => !archiveIds.has(messageId));
  }

  /** Takes the service's answer to a message of the user's; yields that message, if the conversation has it. */
  @action
  acknowledgeMessage(messageId: Id, archiveId: ArchiveId): Message | undefined {
    const { firstMessage, lastMessage, lastRegularMessage } = this;
    // After a restart the first and last message are objects of their own.
    const held = [this.getMessageById(messageId), firstMessage, lastMessage, lastRegularMessage].filter(
      (message) => message?.messageId === messageId,
    );
    for (const message of new Set(held)) {
      message?.acknowledge(archiveId);
    }
    this.forgetWrittenIfAnswered();
    const [message] = held;
    // Race: a message that was written before the last one may have reached the service after it.
    if (message && this.lastMessage && compareByTime(message, this.lastMessage) > 0) {
      this.lastMessage = message;
      this.lastRegularMessage = message;
    }
    return message ?? undefined;
  }

  private forgetWrittenIfAnswered(): void {
    if (!this.pendingMessages.length) {
      this.lastWrittenId = undefined;
    }
  }

  @action
  appendMessagesFromBuffer(): void {
    if (this.messagesBuffer.length || this.markersBuffer.length) {
      this.appendMessages(onceEach(this.messagesBuffer), onceEach(this.markersBuffer));
      this.messagesBuffer = [];
      this.markersBuffer = [];
    }
  }

  /**
   * Empties the window for loading it afresh, but for what the user has written. The buffers are new ones: what is
   * still being loaded for the former window goes into the former buffers.
   */
  @action
  clearMessagesWithBuffer(): void {
    this.clearWindow();
  }

  protected clearWindow(): void {
    this.messages = this.pendingMessages;
    this.beginWindow();
  }

  private beginWindow(): void {
    this.windowKey = {};
    this.messagesBuffer = [];
    this.markersBuffer = [];
    this.oldestMarker = null;
    this.lastXmppMessageBeforeResetArchiveId = null;
    this.olderMessagesBuffer = new MessageBuffer();
    this.newerMessagesBuffer = new MessageBuffer();
  }

  /** Forgets what is older than that message, which may be one of a conversation that is shown as one with this. */
  @action
  beginAt(start: Message): void {
    const time = start.timestampRaw!;
    const later = this.messages.filter(({ isPending, timestampRaw }) => timestampRaw! >= time || isPending);
    if (later.length === this.messages.length) {
      return;
    }
    this.messages = later.includes(start) ? later : [start, ...later];
    this.isExploited = false;
    this.oldestMarker = null;
    this.olderMessagesBuffer = new MessageBuffer();
    const loadedEnd = this.lastXmppMessageBeforeResetArchiveId;
    if (loadedEnd && convertArchiveIdToRawTimestamp(loadedEnd)! < start.timestampRaw!) {
      this.lastXmppMessageBeforeResetArchiveId = null;
    }
  }

  // Readers

  @action
  applyMarkers(markers: readonly ChatMarker[]): void {
    const oldest = findOldestMessage(markers);
    if (!oldest) {
      return;
    }
    if (!this.oldestMarker || oldest.timestampRaw! < this.oldestMarker.timestampRaw!) {
      this.oldestMarker = oldest;
    }
    const newer = sortMessagesByTimestamp(markers).filter(({ from, timestampRaw }) => {
      const held = this.newestMarkers[from];
      return !held || timestampRaw! > held.timestampRaw!;
    });
    if (newer.length) {
      const byReader = Object.fromEntries(newer.map((marker) => [marker.from, marker]));
      this.newestMarkers = { ...this.newestMarkers, ...byReader };
    }
  }

  /** The others who have seen the conversation up to that message or further. */
  getPeopleWhoReadMessage(messageId: Id): ConversationPerson[] {
    const { conversationPeopleStore, userStore } = this.stores;
    const message = this.getMessageById(messageId);
    return Object.values(this.newestMarkers)
      .filter((marker) => {
        const marked = this.getMessageById(marker.markedMessageId) ?? (!this.isExploitedToEnd && marker);
        return !message || (marked && compareByTime(message, marked) <= 0);
      })
      .map(({ from }) => conversationPeopleStore.getConversationPersonByJid(from))
      .filter(({ isUnknown, jid }) => !isUnknown && jid !== userStore.jid);
  }

  // Typing

  @action
  showUserTyping({ isTyping, userId }: { isTyping: boolean; userId: string }): void {
    if (isTyping !== this.typingParticipants.has(userId)) {
      const typing = new Map(this.typingParticipants);
      if (isTyping) {
        typing.set(userId, true);
      } else {
        typing.delete(userId);
      }
      this.typingParticipants = typing;
    }
  }

  stopTyping(): void {
    this.typingParticipants = NOBODY;
  }

  /** Tells the others when the user begins or stops to write. */
  async indicateParticipantTyping(isTyping: boolean): Promise<void> {
    const chat = await getChatClient();
    // Race: an earlier call may have waited for the client as well, so look only now.
    const userId = this.stores.userStore.jid;
    if (isTyping === this.typingParticipants.has(userId)) {
      return;
    }
    const address = this.jid?.bare ?? '';
    if (isTyping) {
      chat.setComposing(address, { isGroup: this.isInRoom });
    } else {
      chat.setInactive(address, { isGroup: this.isInRoom });
    }
    this.showUserTyping({ isTyping, userId });
  }

  // Sending again

  async resendMessage(messageId: Id): Promise<void> {
    const chat = await getChatClient();
    const message = this.getMessageById(messageId);
    if (message && message.acknowledged !== AckStatus.ACKNOWLEDGED) {
      message.markAsResent();
      try {
        await chat.resendMessage(this.id, messageId);
      } catch (error) {
        if (isRefusal(error)) {
          message.markAsUnsent();
        }
        throw error;
      }
    }
  }

  /** Lets the chat client send again what an earlier run of the app has left without an answer. */
  async reloadCoreMessagesDataToResend(): Promise<void> {
    const unanswered = this.pendingMessages.filter(
      ({ convId, isAwaitingAck, localFile }) => convId && !isAwaitingAck && !localFile,
    );
    const chat = await getChatClient();
    await chat.reloadMessagesToResend(unanswered.map((message) => this.outgoingRecordOf(message)));
  }

  /** Sends what an earlier run was sending when it ended, unless that comes too late by now. */
  async sendCutOffMessages(): Promise<void> {
    const cutOff = this.lastWrittenId ? this.pendingMessages.filter(({ isCutOff }) => isCutOff) : [];
    if (!cutOff.length) {
      return;
    }
    const conversation = this as unknown as AnyConversation;
    if (conversation.isCSG) {
      // Nothing looks sent until the service has told whose customer it is.
      this.markAsUnsent(cutOff);
    }
    let mayGo: boolean[] = [];
    await untilDone(async () => {
      const { unsentStore } = this.stores;
      mayGo = await Promise.all(cutOff.map((one) => unsentStore.mayGoOut(conversation, one.timestampRaw)));
    });
    this.markAsUnsent(cutOff.filter((_, index) => !mayGo[index]));
    await this.reloadCoreMessagesDataToResend();
    for (const { messageId } of cutOff.filter((_, index) => mayGo[index])) {
      this.resendMessage(messageId!).catch(() => {});
    }
  }

  @action
  private markAsUnsent(messages: readonly Message[]): void {
    for (const message of messages) {
      message.markAsUnsent();
    }
  }

  private outgoingRecordOf(message: Message): OutgoingMessage | OutgoingSms {
    const { smsData } = message;
    return {
      id: message.messageId!,
      ...(!this.isNew && { conv_id: message.convId }),
      to: smsData?.toNumber ?? this.jid?.bare ?? '',
      body: message.body ?? '',
      type: this.XMPPMessageType,
      references: message.references.map((reference) => reference.serializeToXMPP()),
      acknowledgedStatus: AckStatus.SENT,
      ...(!message.isSentByMe && { data: { parent_message_from: message.from } }),
      ...(smsData && { fromNumber: smsData.fromNumber ?? 'automatic' }),
    };
  }
}

/**
 * Whether a record that ends with `last` has that message in its counts. Records tell no archive ids, by which messages
 * of the same moment are in order.
 */
function isCountedWith(last: Message | null | undefined, message: Message): boolean {
  return (
    !!last &&
    (message.messageId === last.messageId ||
      (!message.isPending && (message.timestampRaw ?? 0) <= (last.timestampRaw ?? 0)))
  );
}

/** Nobody has to read their own words, a call, or a line that tells what has happened. */
function canBeUnread({ channel, conversationAction, isSentByMe }: Message): boolean {
  return !isSentByMe && channel !== ConversationChannel.CALL && !conversationAction;
}

function onceEach<Item extends ArchiveItem>(items: readonly Item[]): Item[] {
  const seen = new Set<string | undefined>();
  return items.filter(({ archiveId }) => !seen.has(archiveId) && seen.add(archiveId));
}
