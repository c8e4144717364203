import type { Affiliation, Id, ItemMessage, LabelIds, RoomConfiguration, SubConversation } from 'core-client';
import { action } from 'mobx';
import { ChatHosts } from '../../app/addresses/chatHosts';
import { isPhoneNumberJid } from '../../app/addresses/jidUtils';
import { type PersistedJid, parseJid } from '../../app/addresses/persistedJid';
import { LOAD_STATES, type LoadState, PRESENCE_STATUS, type PresenceStatus } from '../../app/appConstants';
import { createConflict } from '../../app/errors/conflict';
import { doOnce } from '../../app/errors/doOnce';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { isolated } from '../../app/language/isolated';
import { getChatClient } from '../../app/session/coreClient';
import { observed, saved, savedList } from '../../app/state/model';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { LimitedUser } from '../../people/members/LimitedUser';
import { MEMBER_TYPES } from '../../people/members/memberTypes';
import type { Message } from '../messages/Message';
import { told } from '../told';
import { ConversationBase, countUnread } from './ConversationBase';
import type { ConversationType } from './ConversationMessages';
import { ConversationOccupant } from './ConversationOccupant';
import { ConversationChannel } from './conversationChannel';
import { getReceivedMessage } from './receivedMessage';
import { endsOf, type SeenEnds } from './SeenEnd';
import { sortRegularConversations } from './sortRegularConversations';
import { changedConversationMessages } from './texts';

interface Room {
  configuration: RoomConfiguration;
}

interface OccupantRecord {
  jid: string;
  affiliation?: Affiliation | '';
}

/** What a conversation is built from; its store fills it from the service's records. */
export interface ConversationFields {
  id?: Id;
  jid?: PersistedJid;
  mergeViewId?: Id;
  people?: readonly OccupantRecord[];
  firstMessage?: Message;
  lastMessage?: Message;
  labels?: LabelIds;
  type?: ConversationType;
  isExploited?: boolean;
  isLoaded?: boolean;
  name?: string;
  roomInfo?: Partial<Room>;
  unreadMessagesCount?: number;
  totalMessagesCount?: number;
  muted?: boolean;
  pinned?: boolean;
  closed?: boolean;
  updatedAt?: Date;
  creatorJid?: PersistedJid;
  parentConversationId?: Id;
  parentConversationMsgId?: Id;
}

/** The local part of the address under which the service writes its proposals for answers. */
const SUGGESTIONS_CREATOR = 'ai';
const NO_ROOM: Room = { configuration: {} };

/** A chat with one person, a group, a subtopic of a group, or an internal note of a customer-service conversation. */
export class Conversation extends ConversationBase {
  /** Joins the conversations that the user has with one person on several channels. */
  @saved accessor mergeViewId: Id | undefined;
  /** The merge view's id was made here: the service has not joined the conversations yet. */
  @saved accessor isTempMergeView = false;
  @saved accessor isConversationWithPhone = false;
  @told @saved accessor roomInfo = NO_ROOM;
  /** Archived. */
  @told @observed accessor closed = false;
  @told @observed accessor updatedAt: Date | undefined;
  /** Of a one-to-one conversation only the other one. */
  @told @savedList(() => ConversationOccupant) accessor people: readonly ConversationOccupant[] = [];
  @saved accessor parentConversationId: Id = '';
  /** The parent's message at which a sub-conversation begins. */
  @saved accessor parentConversationMsgId: Id = '';
  @saved accessor creatorJid: PersistedJid | undefined;

  /** Of a copy made of a record: the `ChangeWatch`'s time when it was asked for. */
  askedAt = Infinity;
  /** Those that its record tells of come into the store together with it. */
  toldSubtopics: readonly Conversation[] = [];

  override get isCSG(): false {
    return false;
  }

  static deserialize(fields: ConversationFields): Conversation {
    const conversation = new Conversation();
    const total = fields.totalMessagesCount ?? 0;
    conversation.setPeople(fields.people);
    conversation.id = fields.id ?? '';
    conversation.firstMessage = fields.firstMessage;
    conversation.lastMessage = fields.lastMessage;
    conversation.lastRegularMessage = fields.lastMessage;
    conversation.lastTold = fields.lastMessage;
    conversation.mergeViewId = fields.mergeViewId;
    conversation.type = fields.type ?? '';
    conversation.jid = fields.jid;
    conversation.roomInfo = { configuration: fields.roomInfo?.configuration ?? {} };
    if (conversation.isGroup) {
      conversation.setGroupName(fields.name);
    }
    conversation.isConversationWithPhone = isPhoneNumberJid(fields.jid?.full ?? '');
    conversation.totalMessagesCountBeforeUpdate = total;
    conversation.totalMessagesCount = total;
    conversation.muted = fields.muted ?? conversation.isSubtopic;
    conversation.isPinned = fields.pinned ?? false;
    conversation.closed = fields.closed ?? false;
    conversation.manuallyDownloaded = conversation.closed;
    conversation.updatedAt = fields.updatedAt ?? new Date();
    conversation.parentConversationId = fields.parentConversationId ?? '';
    conversation.parentConversationMsgId = fields.parentConversationMsgId ?? '';
    conversation.creatorJid = fields.creatorJid;
    conversation.isExploited = fields.isExploited ?? false;
    if (fields.isLoaded) {
      conversation.loadingStatus = LOAD_STATES.LOADED;
    }
    conversation.setLabelsFromRecord(fields.labels);
    const unread = fields.unreadMessagesCount ?? 0;
    // The copy of the parent's message, with which a subtopic begins, is no reply to read.
    conversation.unreadMessagesCount = conversation.isSubtopic
      ? Math.min(unread, Math.max(conversation.subConversationRepliesNumber, 0))
      : unread;
    return conversation;
  }

  /** A subtopic, or an internal note; nothing for a note without a message. */
  static deserializeSubConversation({
    parentConversationId,
    parentConversationJid,
    subConv,
    type,
  }: {
    parentConversationId: Id;
    parentConversationJid: PersistedJid;
    subConv: SubConversation;
    type: 'thread' | 'note';
  }): Conversation | undefined {
    const { id } = subConv;
    const creatorJid = parseJid(subConv.creator ?? '');
    const first = subConv.first_message?.message;
    if (!first && type === 'note' && creatorJid.local !== SUGGESTIONS_CREATOR) {
      return undefined;
    }
    const jid = first?.to ?? parseJid(`${id}@${parentConversationJid.domain}`);
    const receive = (message: ItemMessage | undefined, time: Date, firstMessage?: Message) =>
      getReceivedMessage({
        convId: id,
        convJid: jid.bare,
        convType: type,
        firstMessage,
        message: message && { ...message, timestamp: message.timestamp ?? time },
      });
    const firstMessage = receive(first, subConv.created_at);
    return Conversation.deserialize({
      id,
      jid,
      creatorJid,
      parentConversationId,
      type,
      firstMessage,
      lastMessage: receive(subConv.message, subConv.updated_at, firstMessage),
      unreadMessagesCount: subConv.unread_count,
      totalMessagesCount: subConv.total_messages,
      parentConversationMsgId: subConv.msg_id,
    });
  }

  // Members

  get usersInGroup(): ConversationOccupant[] {
    return this.people.filter(({ affiliation }) => affiliation !== 'none');
  }

  get isUserParticipant(): boolean {
    return this.usersInGroup.some(({ jid }) => jid === this.stores.userStore.jid);
  }

  get recipient(): ConversationPerson | undefined {
    return this.people.find(({ jid }) => jid !== this.stores.userStore.jid)?.data;
  }

  get conversationWithPhone(): ConversationPerson | undefined {
    return this.people[0]?.data;
  }

  /** The group is another team's. One whose owner has left the company, and is known to no other, stays the own. */
  get isUserGuestMember(): boolean {
    const owner = this.isGroup && this.people.find(({ affiliation }) => affiliation === 'owner')?.data;
    return owner instanceof LimitedUser && !!owner.companyName;
  }

  get presenceStatus(): PresenceStatus {
    return (!this.isGroup && this.people[0]?.data.presenceStatus) || PRESENCE_STATUS.UNAVAILABLE;
  }

  getPersonByJid(jid: string): ConversationOccupant | undefined {
    return this.people.find((person) => person.jid === jid);
  }

  @action
  setPeople(people: readonly OccupantRecord[] = []): void {
    this.people = people.map(({ jid, affiliation }) => new ConversationOccupant(jid, affiliation));
  }

  @action
  addPersonLocally(person: ConversationOccupant): void {
    this.people = [...this.people, person];
  }

  @action
  removePersonLocally(person: ConversationOccupant): void {
    this.people = this.people.filter((held) => held !== person);
    // Nobody tells any more that they have stopped.
    this.showUserTyping({ isTyping: false, userId: person.jid });
  }

  /** Takes somebody out of the group, or the user, who so leaves it. */
  async removePerson({ jid }: { jid: string | null }): Promise<void> {
    const person = this.people.find((held) => held.jid === jid);
    if (!person) {
      throw new Error('Only a member can be removed');
    }
    const formerAffiliation = person.affiliation;
    const setAffiliation = action((affiliation: ConversationOccupant['affiliation']) => {
      person.affiliation = affiliation;
    });
    setAffiliation('none');
    try {
      const chat = await getChatClient();
      await chat.changeOccupants([{ jid: person.jid, affiliation: 'none' }], {
        to: this.jid?.bare ?? '',
        from: this.stores.userStore.jid,
      });
    } catch (error) {
      setAffiliation(formerAffiliation);
      throw error;
    }
  }

  /** The members to show for the conversation; of one alone the author of the last message. */
  getLastParticipants(count = 2): ConversationOccupant[] {
    const author = count === 1 && this.getPersonByJid(this.lastMessage?.from ?? '');
    return author ? [author] : this.people.slice(0, count);
  }

  // Names

  override get name(): string {
    if (this.isGroup) {
      return this.getGroupPeopleName();
    }
    return (this.isSubConversation ? this.firstMessage?.messageAuthor.name : this.people[0]?.data.name) ?? '';
  }

  get isNameEmpty(): boolean {
    return !this.roomInfo.configuration.roomname;
  }

  get peopleFirstNamesCount(): ReadonlyMap<string, number> {
    const counts = new Map<string, number>();
    for (const { firstName } of this.people.map(({ data }) => data)) {
      if (firstName) {
        counts.set(firstName, (counts.get(firstName) ?? 0) + 1);
      }
    }
    return counts;
  }

  isPeopleOnlyFirstName(firstName: string): boolean {
    return this.peopleFirstNamesCount.get(firstName) === 1;
  }

  /** The group's own name, or its members' names; of more than `limit` members only as many. */
  getGroupPeopleName(limit = 0): string {
    const { people } = this;
    if (!this.isNameEmpty) {
      return this.roomInfo.configuration.roomname!;
    }
    const counts = this.peopleFirstNamesCount;
    const named = limit > 0 ? people.slice(0, limit) : people;
    const names = named.map(({ data: { firstName, name } }) =>
      firstName && counts.get(firstName) === 1 ? firstName : name,
    );
    if (named.length < people.length) {
      names.push(intl.formatMessage(commonMessages.more, { number: people.length - named.length }));
    }
    return names.map(isolated).join(', ');
  }

  @action
  setGroupName(roomname: string | undefined): void {
    this.roomInfo = { ...this.roomInfo, configuration: { ...this.roomInfo.configuration, roomname } };
  }

  @action
  setConfiguration(configuration: RoomConfiguration): void {
    this.roomInfo = { ...this.roomInfo, configuration };
  }

  /** Race: another member may have renamed it since the user has seen its name. Then it fails. */
  async renameGroup(name: string): Promise<void> {
    const chat = await getChatClient();
    const id = this.jid?.bare ?? '';
    const { roomname: seen = '' } = this.roomInfo.configuration;
    await doOnce(() => chat.changeRoomName({ id, name }), {
      isKnown: this.stores.conversationsStore.listDownload.isCurrent,
      isToDo: async () => {
        const { roomname: present = '' } = (await chat.getRoomInfo(id)).configuration;
        if (present !== seen && present !== name) {
          throw createConflict(changedConversationMessages.renamed);
        }
        return present !== name;
      },
    });
    this.setGroupName(name);
  }

  // Channels and merge views

  /** A chat stays one after a call or an SMS; a number's owner may write by chat. */
  get channel(): ConversationChannel {
    const { CHAT, SMS } = ConversationChannel;
    return this.isConversationWithPhone && this.lastMessage?.channel !== CHAT ? SMS : CHAT;
  }

  /** The number belongs to nobody whom a chat message would reach. */
  get isSmsOnly(): boolean {
    const person = this.isConversationWithPhone && this.conversationWithPhone;
    if (!person) {
      return false;
    }
    const { conversationsStore } = this.stores;
    return (
      !(person.type === MEMBER_TYPES.PHONE_NUMBER && (person.relatedContact || person.relatedUserJid)) &&
      !(this.mergeViewId && conversationsStore.getChatConversationFromMergeViewId(this.mergeViewId))
    );
  }

  get conversationIsPublishServiceType(): boolean {
    return this.jid?.bare === ChatHosts.PUBLISH_SERVICE_HOST;
  }

  override get conversationsInMergeView(): Conversation[] {
    return this.mergeViewId
      ? this.stores.conversationsStore.getConversationsWithMergeViewId(this.mergeViewId)
      : [this];
  }

  /** The chat that is shown as one with the conversation of a phone number. */
  get joinedChat(): Conversation | undefined {
    return this.conversationsInMergeView.find((one) => !one.isConversationWithPhone);
  }

  override get isWindowWhole(): boolean {
    return this.conversationsInMergeView.every(
      (one) => one === this || one.isNew || this.windowParts.includes(one.id),
    );
  }

  /** What is joined with a loaded conversation has yet to be loaded with it. */
  override get loadingStatus(): LoadState {
    const status = super.loadingStatus;
    return status === LOAD_STATES.LOADED && !this.isWindowWhole ? LOAD_STATES.NOT_LOADED : status;
  }

  override set loadingStatus(status: LoadState) {
    super.loadingStatus = status;
  }

  /** A number that has passed to somebody else takes along what was written from it. */
  override get mergedMessages(): readonly Message[] {
    const messages = super.mergedMessages;
    if (!this.isOneToOne) {
      return messages;
    }
    const joined = this.conversationsInMergeView;
    const gone = new Set(messages.map(({ convId }) => convId));
    for (const id of gone) {
      const home = this.stores.conversationsStore.getConversationById(id);
      // What is read with a number for its owner's sake need not be held.
      const isForeign = home
        ? home.isOneToOne && !joined.includes(home)
        : !this.isConversationWithPhone || this.isSmsOnly;
      if (!isForeign || !id || id === this.id) {
        gone.delete(id);
      }
    }
    return gone.size ? messages.filter(({ convId }) => !gone.has(convId)) : messages;
  }

  @action
  setTempMergeViewId(id: Id): void {
    this.mergeViewId = id;
    this.isTempMergeView = true;
  }

  @action
  leaveMergeView(): void {
    this.mergeViewId = undefined;
    this.isTempMergeView = false;
  }

  get ends(): SeenEnds {
    return endsOf([...this.conversationsInMergeView, ...this.subConversationsToRead]);
  }

  override get isUnread(): boolean {
    return this.isUnreadItself || this.conversationsInMergeView.some(({ isUnreadItself }) => isUnreadItself);
  }

  /** A conversation in which somebody writes belongs to the list, whatever has brought it here. */
  override addMessage(addition: Parameters<ConversationBase['addMessage']>[0]): boolean {
    // Race: what its record has already was written before it was archived.
    const isArchivedSince = this.closed && this.holdsMessage(addition.message.messageId!);
    if ((this.closed || this.manuallyDownloaded) && !isArchivedSince) {
      this.enterList();
    }
    return super.addMessage(addition);
  }

  @action
  enterList(): void {
    this.closed = false;
    this.manuallyDownloaded = false;
  }

  /** An archived part of a merge view is still read with the others. */
  @action
  leaveList(): void {
    this.closed = true;
    this.manuallyDownloaded = true;
  }

  // Sub-conversations

  override get subConversations(): readonly Conversation[] {
    return this.isGroup ? this.stores.conversationsStore.getSubConversationsOf(this.id) : [];
  }

  override get sortedSubConversations(): Conversation[] {
    return sortRegularConversations(this.subConversations);
  }

  override get renderedSubConversations(): Conversation[] {
    return this.sortedSubConversations.filter(
      ({ subConversationRepliesNumber }) => subConversationRepliesNumber > 0,
    );
  }

  get visibleUnmutedSubTopics(): Conversation[] {
    return this.renderedSubConversations.filter(
      ({ muteSettingsInitiated, muted }) => muteSettingsInitiated && !muted,
    );
  }

  get unreadUnmutedSubConversationMessagesCount(): number {
    return countUnread(this.visibleUnmutedSubTopics);
  }

  protected override get subConversationsToRead(): Conversation[] {
    return this.visibleUnmutedSubTopics;
  }

  /** The first message is a copy of the parent's. */
  get subConversationRepliesNumber(): number {
    return this.totalMessagesCount - 1;
  }

  override get isConvWithSuggestedAnswers(): boolean {
    return this.creatorJid?.local === SUGGESTIONS_CREATOR;
  }

  protected override getUntold(other: this): string[] {
    // The user is in every group: a copy without members was made while its room could not be read.
    const isRoomUnread = this.isGroup && !other.people.length;
    return [
      ...super.getUntold(other),
      ...(isRoomUnread ? ['people', 'roomInfo'] : []),
      ...(this.isSubConversation ? ['people'] : []),
    ];
  }

  protected override takeOver(other: this): void {
    const formerJid = this.jid?.bare;
    super.takeOver(other);
    if (formerJid && this.jid && this.jid.bare !== formerJid) {
      this.stores.messageInputDataStore.moveDraft(formerJid, this.jid.bare);
    }
    this.replaceMergeView(other.mergeViewId);
  }

  /**
   * What was joined here under an id of its own stays together under the service's. Only a number parts from the rest:
   * it may have another owner by now.
   */
  private replaceMergeView(mergeViewId: Id | undefined): void {
    if (!this.isTempMergeView) {
      this.mergeViewId = mergeViewId;
    } else if (mergeViewId) {
      const others = this.isConversationWithPhone ? [] : this.conversationsInMergeView;
      for (const conversation of new Set([this, ...others])) {
        conversation.mergeViewId = mergeViewId;
        conversation.isTempMergeView = false;
      }
    }
  }
}
