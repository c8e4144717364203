import type { CoreClient, Id } from 'core-client';
import { action } from 'mobx';
import { LOAD_STATES, type LoadState } from '../../app/appConstants';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { handleApiError } from '../../app/errors/apiErrors';
import { isLoading } from '../../app/loadStates';
import { observed, saved, savedLater } from '../../app/state/model';
import type { Participant } from '../../people/customers/Participant';
import type { Person } from '../../people/team/Person';
import type { Message } from '../messages/Message';
import { findNewestMessage } from '../messages/timeOrder';
import { storeOf } from '../storeOf';
import { takeIn, takeTold, told } from '../told';
import type { AnyConversation } from './AnyConversation';
import type { Conversation } from './Conversation';
import { ConversationMessages } from './ConversationMessages';
import type { ConversationChannel } from './conversationChannel';
import { ConversationKind } from './conversationKind';
import type { SeenEnd } from './SeenEnd';

/** With fewer, the list would ask for more as soon as it is opened. */
const SHORTENED_WINDOW = 55;
/** So many more may come before it is shortened again. */
const SPARE_MESSAGES = 10;

/** What regular and customer-service conversations have in common, beside their messages. */
export abstract class ConversationBase extends ConversationMessages {
  @savedLater accessor loadingStatus: LoadState = LOAD_STATES.NOT_LOADED;
  @told @saved accessor isPinned = false;
  @told @saved accessor muted = false;
  /** `muted` is known, and not only assumed. */
  @saved accessor muteSettingsInitiated = false;
  /** It may have been changed on another device since, and is asked for again. Until the answer the last one holds. */
  isMuteSettingStale = true;
  /** Others may have labelled its messages since the connection was made. */
  areLabelsStale = true;
  @saved accessor createdAt: number | undefined;
  /** Handed back to the service to load further conversations. */
  @saved accessor createdAtRaw: string | undefined;
  /** Loaded on its own, not with a list. */
  @told @saved accessor manuallyDownloaded = false;
  @told @observed accessor selectedLabelIds: readonly Id[] = [];

  /** Its last message when a further page of the list brought it. */
  private lastMessageInPassing: Message | null | undefined;

  /** By which those messages travel that name no channel of their own. */
  abstract readonly channel: ConversationChannel | undefined;

  get name(): string {
    throw this.notImplemented('name');
  }

  // What kind it is

  get isOneToOne(): boolean {
    return this.type === 'chat';
  }

  get isGroup(): boolean {
    return this.type === 'group';
  }

  get isSubtopic(): boolean {
    return this.type === 'thread';
  }

  get isInternalNote(): boolean {
    return this.type === 'note';
  }

  get isSubConversation(): boolean {
    return this.isSubtopic || this.isInternalNote;
  }

  abstract get isCSG(): boolean;

  get conversationType(): ConversationKind {
    if (this.isGroup) {
      return ConversationKind.GROUP;
    }
    if (this.isInternalNote) {
      return ConversationKind.INTERNAL_NOTE;
    }
    return this.isSubtopic ? ConversationKind.SUB_CONVERSATION : ConversationKind.ONE_2_ONE;
  }

  // What only some kinds have

  /** The customer-service group whose customer writes here. */
  get csgId(): Id | undefined {
    return undefined;
  }

  get participant(): Participant | undefined {
    return undefined;
  }

  /** The note in which the service keeps its proposals for answers. */
  get isConvWithSuggestedAnswers(): boolean {
    return false;
  }

  /** The id that the service gives a conversation; the messages that are here already move along. */
  @action
  setId(id: Id): void {
    for (const message of new Set([...this.messages, ...this.pendingMessages])) {
      message.convId = message.convId === this.id ? id : message.convId;
    }
    this.id = id;
  }

  @action
  setMuted(muted: boolean): void {
    this.muted = muted;
    this.muteSettingsInitiated = true;
    this.isMuteSettingStale = false;
  }

  /** From now on the user hears of it again, on every device. Optimistic: shown before the service has it. */
  unmute(): void {
    this.setMuted(false);
    const { id, isSubConversation } = this;
    const save = ({ Conversations }: CoreClient) =>
      Conversations.setNotificationSettings(id, { push_notifications: true }, isSubConversation);
    untilAnswered(async () => {
      await this.stores.userStore.ask(save);
      // Stale responses: a record may have brought the former setting, or be about to.
      this.setMuted(false);
      this.noteChange();
    });
  }

  get isMuted(): boolean {
    return this.muted;
  }

  /** This conversation and those that are shown as one with it. */
  abstract get conversationsInMergeView(): AnyConversation[];

  /** What is loaded here holds the older messages of the joined conversations as well; live ones come to them. */
  get mergedMessages(): readonly Message[] {
    const others = this.conversationsInMergeView.filter((one: ConversationBase) => one !== this);
    if (!others.length) {
      return this.messages;
    }
    const start = (!this.isExploited && this.firstLoadedMessage?.timestampRaw) || 0;
    const joined = others
      .flatMap(({ messages }) => messages)
      // The archive has lines of its own for what has happened.
      .filter(
        ({ conversationAction, timestampRaw }) => !conversationAction && (timestampRaw ?? start) >= start,
      );
    return [...this.messages, ...joined];
  }

  override addMessage(addition: Parameters<ConversationMessages['addMessage']>[0]): boolean {
    const isAdded = super.addMessage(addition);
    this.shortenWindow();
    return isAdded;
  }

  /**
   * Lets go of the oldest messages of a window that has grown long: they are loaded again when the user scrolls there.
   * What is shown as one is shortened together, or messages would be missing in between.
   */
  @action
  shortenWindow(): void {
    if (this.messages.length <= SHORTENED_WINDOW + SPARE_MESSAGES) {
      return;
    }
    const joined = this.conversationsInMergeView;
    const inUse = joined.map((one: AnyConversation) => storeOf(one).countMessagesInUse(one));
    const length = Math.max(SHORTENED_WINDOW, ...inUse);
    if (
      this.messages.length <= length + SPARE_MESSAGES ||
      joined.some(({ loadingStatus }) => isLoading(loadingStatus))
    ) {
      return;
    }
    const sent = this.mergedMessages.filter(({ isPending }) => !isPending);
    const time = sent
      .map(({ timestampRaw }) => timestampRaw!)
      .sort((one, other) => one - other)
      .at(-length);
    const start = sent.find(({ timestampRaw }) => timestampRaw === time);
    if (start) {
      for (const one of joined) {
        one.beginAt(start);
      }
    }
  }

  // Sub-conversations

  /** The subtopics of a group, the internal notes of a customer-service conversation. */
  get subConversations(): readonly Conversation[] {
    return [];
  }

  get sortedSubConversations(): Conversation[] {
    throw this.notImplemented('sortedSubConversations');
  }

  get renderedSubConversations(): Conversation[] {
    throw this.notImplemented('renderedSubConversations');
  }

  /** Those that begin within the loaded messages. */
  get visibleSubConversations(): Conversation[] {
    const start = (!this.isExploited && this.firstLoadedMessage?.timestampRaw) || 0;
    const end = (!this.isExploitedToEnd && this.lastLoadedMessage?.timestampRaw) || Infinity;
    return this.renderedSubConversations.filter(({ firstMessage, isSubtopic }) => {
      const time = firstMessage?.timestampRaw ?? Infinity;
      // A subtopic stands under the message that it answers, which may be much older.
      return !firstMessage || (time > start && (isSubtopic || time <= end));
    });
  }

  get unreadSubConversationMessagesCount(): number {
    return countUnread(this.renderedSubConversations);
  }

  // Unread or not

  /** Whose unread messages make this conversation unread too. */
  protected get subConversationsToRead(): Conversation[] {
    return [];
  }

  /** Whatever the other conversations of its merge view are. */
  get isUnreadItself(): boolean {
    return this.unreadMessagesCount > 0 || countUnread(this.subConversationsToRead) > 0;
  }

  get isUnread(): boolean {
    return this.isUnreadItself;
  }

  /** Teammates who have an unassigned customer-service conversation open. */
  get peoplePreviewing(): readonly Person[] {
    return [];
  }

  get end(): SeenEnd {
    const last = findNewestMessage(
      [...this.regularMessagesOnly, this.lastRegularMessage].filter(
        // What is shown as one with it is loaded with it.
        (message) => !!message && !message.isPending && message.convId === this.id,
      ) as Message[],
    );
    return { lastId: last?.messageId, isLastMine: !!last?.isSentByMe, unread: this.unreadMessagesCount };
  }

  // Labels

  /** Puts a new label of that type on `conversation`. Never fails: the user is told, and the labels stay as they are. */
  async addLabel(conversation: AnyConversation, labelTypeId: Id): Promise<void> {
    try {
      const labelId = await this.stores.labelStore.addLabelToConversation(conversation, labelTypeId);
      // Race: archived and written in again meanwhile, it is another object now.
      const present: ConversationBase = storeOf(conversation).getPresent(conversation);
      present.addLabelId(labelId);
    } catch (error) {
      handleApiError({ error });
    }
  }

  async removeLabel(conversation: AnyConversation, labelTypeId: Id): Promise<void> {
    const labelId = this.labelIdOfType(labelTypeId);
    if (!labelId) {
      return;
    }
    try {
      await this.stores.labelStore.removeLabelFromConversation(conversation, labelId);
      const present: ConversationBase = storeOf(conversation).getPresent(conversation);
      present.dropLabelId(labelId);
    } catch (error) {
      handleApiError({ error });
    }
  }

  // Sending again

  override async resendMessage(messageId: Id): Promise<void> {
    const message = this.getMessageById(messageId);
    if (message?.localFile) {
      const conversation = this as unknown as AnyConversation;
      await storeOf(conversation).fileSender.resendFile(conversation, message);
    } else {
      await super.resendMessage(messageId);
    }
  }

  // Saving

  /** Whether it has come with a further page of the list, to which the user has scrolled. */
  markAsPassing(isPassing: boolean): void {
    this.lastMessageInPassing = isPassing ? (this.lastMessage ?? null) : undefined;
  }

  /** Nobody has opened it, nor has anything happened in it: by scrolling there it comes again. */
  get isPassing(): boolean {
    return (
      this.lastMessageInPassing === (this.lastMessage ?? null) &&
      this.loadingStatus === LOAD_STATES.NOT_LOADED &&
      !this.messages.length &&
      !this.lastWrittenId &&
      !this.unconfirmedReadId
    );
  }

  override get isTransient(): boolean {
    return this.isPassing && this.conversationsInMergeView.every((one: ConversationBase) => one.isPassing);
  }

  // Loading anew

  /** Forgets what is loaded, but for what the user has written. */
  @action
  reset(): void {
    this.loadingStatus = LOAD_STATES.NOT_LOADED;
    this.clearWindow();
    this.isMuteSettingStale = true;
  }

  /** Makes the records stale that are on their way. */
  noteChange(): void {
    storeOf(this as unknown as AnyConversation).changeWatch.mark(this.id);
  }

  /** Takes over what a copy from newer data knows. Screens hold on to this object, so it is never replaced. */
  replaceData(other: this): void {
    takeIn(() => this.takeOver(other));
  }

  /** Told fields of which the record says nothing that the other one was made of. */
  protected getUntold(other: this): string[] {
    const isMutingKnown = this.isSubtopic && this.muteSettingsInitiated && !other.muteSettingsInitiated;
    return [...(isMutingKnown ? ['muted'] : []), ...(this.isSubConversation ? ['selectedLabelIds'] : [])];
  }

  protected takeOver(other: this): void {
    const formerTotal = this.totalMessagesCount;
    takeTold(this, other, this.getUntold(other));
    if (this.id !== other.id) {
      this.setId(other.id);
    }
    this.isExploited = other.isExploited;
    this.recount(other);
    // Race: a reply may have come here before the message that it answers.
    if (other.firstMessage && other.firstMessage.messageId !== this.firstMessage?.messageId) {
      this.firstMessage = other.firstMessage;
    }
    this.appendMessages(other.messages, Object.values(other.newestMarkers));
    this.replaceLastMessage(other);
    if (this.lastLoadedMessageIsNewest) {
      this.totalMessagesCountBeforeUpdate = this.totalMessagesCount;
    } else if (formerTotal !== this.totalMessagesCount) {
      this.totalMessagesCountBeforeUpdate = formerTotal;
    }
  }

  /** Each by itself: behind an action line that was told here the newer data may have a newer message. */
  private replaceLastMessage(other: this): void {
    for (const name of ['lastMessage', 'lastRegularMessage'] as const) {
      if (!this[name] || (other[name] && isAsNew(other[name], this[name]))) {
        this[name] = other[name];
      }
    }
  }

  private notImplemented(operation: string): Error {
    return new Error(`${operation} not implemented in ${this.constructor.name}`);
  }
}

function isAsNew(message: Message | null | undefined, other: Message | null | undefined): boolean {
  return (message?.timestampRaw ?? 0) >= (other?.timestampRaw ?? 0);
}

export function countUnread(conversations: readonly ConversationBase[]): number {
  return conversations.reduce((count, { unreadMessagesCount }) => count + unreadMessagesCount, 0);
}
