import type {
  Addr,
  CsgChatClient,
  Id,
  LabelIds,
  SuggestionFeedback,
  SuggestionFeedbackType,
  Suggestions,
} from 'core-client';
import { action } from 'mobx';
import type { PersistedJid } from '../../app/addresses/persistedJid';
import { PRESENCE_STATUS, type PresenceStatus } from '../../app/appConstants';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient } from '../../app/session/coreClient';
import { saved, savedCopy, savedList } from '../../app/state/model';
import type { Participant } from '../../people/customers/Participant';
import type { Csg } from '../../people/groups/Csg';
import { Person } from '../../people/team/Person';
import type { ChatMarker } from '../markers/chatMarker';
import type { Message } from '../messages/Message';
import { sortMessagesByTimestamp } from '../messages/timeOrder';
import {
  findFirstOpenMessage,
  findOpenSuggestions,
  type PendingSuggestionChoice,
} from '../suggestedAnswers/openSuggestions';
import { SuggestedAnswer, SuggestedAnswerFeedback } from '../suggestedAnswers/SuggestedAnswer';
import { told } from '../told';
import type { Conversation } from './Conversation';
import { ConversationBase } from './ConversationBase';
import type { ConversationType } from './ConversationMessages';
import type { ConversationChannel } from './conversationChannel';
import { ConversationKind } from './conversationKind';
import { endsOf, type SeenEnds } from './SeenEnd';
import { sortRegularConversations } from './sortRegularConversations';

/** What a conversation is built from; its store fills it from the service's records. */
export interface CsgConversationFields {
  id?: Id;
  jid?: PersistedJid;
  csgId?: Id;
  participantId?: Id;
  assignedPerson?: Person;
  suggestedPerson?: Person;
  suggestTtl?: number;
  firstMessage?: Message;
  lastMessage?: Message;
  labels?: LabelIds;
  channel?: ConversationChannel;
  type?: ConversationType;
  isExploited?: boolean;
  unreadMessagesCount?: number;
  totalMessagesCount?: number;
  muted?: boolean;
  pinned?: boolean;
  createdAt?: number;
  createdAtRaw?: string;
  closedAt?: number;
  isFromInboxesQuery?: boolean;
  manuallyDownloaded?: boolean;
}

/** What an agent sees of a conversation who decides what is to become of it. */
export interface SeenCase {
  assigned: Addr | null | undefined;
  /** To whom it is offered. */
  suggested: Addr | null | undefined;
  isClosed: boolean;
  ends: SeenEnds;
}

/** What the user has done with proposals. */
export interface SuggestionFeedbackFields {
  type: SuggestionFeedbackType;
  questionIds: Id[];
  /** Of the message that was sent; a rejection has none. */
  messageId?: Id;
  referencedMessageIds: Id[];
  originalTexts: string[];
  source: string[];
}

/** A customer's conversation with the team. */
export class CsgConversation extends ConversationBase {
  @savedCopy(() => Person) accessor assignedPerson: Person | null | undefined;
  /** To whom it is offered. */
  @savedCopy(() => Person) accessor suggestedPerson: Person | null | undefined;
  @saved accessor participantId: Id | undefined;
  @told @saved accessor channel: ConversationChannel | undefined;
  /** The customer-service group, without the prefix that the service may use. */
  @told @saved override accessor csgId: Id | undefined = undefined;
  /** The service lists it in the user's inbox, though nobody has given it to them: a note names them there. */
  @saved accessor isFromInboxesQuery = false;
  /** It is a colleague's by now, but what the user has written there isn't sent yet. */
  @saved accessor isKeptForUnsent = false;
  @savedList(() => SuggestedAnswer) accessor suggestedAnswers: readonly SuggestedAnswer[] = [];
  @savedList(() => SuggestedAnswerFeedback)
  accessor suggestedAnswersFeedbacks: readonly SuggestedAnswerFeedback[] = [];
  /** Seconds that the offer to the user lasted when the conversation was loaded. */
  @saved accessor suggestTtl = 0;
  @told @saved accessor closedAt: CsgConversationFields['closedAt'];

  // What kind it is. As constants: whoever has asked needs no cast

  override get isCSG(): true {
    return true;
  }

  override get isGroup(): false {
    return false;
  }

  override get isSubConversation(): false {
    return false;
  }

  override get conversationType(): typeof ConversationKind.CSG {
    return ConversationKind.CSG;
  }

  static deserialize(fields: CsgConversationFields): CsgConversation {
    const conversation = new CsgConversation();
    const total = fields.totalMessagesCount ?? 0;
    conversation.id = fields.id ?? '';
    conversation.jid = fields.jid;
    conversation.type = fields.type ?? '';
    conversation.csgId = fields.csgId;
    conversation.participantId = fields.participantId;
    conversation.assignedPerson = fields.assignedPerson;
    conversation.suggestedPerson = fields.suggestedPerson;
    conversation.suggestTtl = fields.suggestTtl ?? 0;
    conversation.channel = fields.channel;
    conversation.firstMessage = fields.firstMessage;
    conversation.lastMessage = fields.lastMessage;
    conversation.lastRegularMessage = fields.lastMessage;
    conversation.lastTold = fields.lastMessage;
    conversation.unreadMessagesCount = fields.unreadMessagesCount ?? 0;
    conversation.totalMessagesCountBeforeUpdate = total;
    conversation.totalMessagesCount = total;
    conversation.muted = fields.muted ?? false;
    conversation.isPinned = fields.pinned ?? false;
    conversation.createdAt = fields.createdAt;
    conversation.createdAtRaw = fields.createdAtRaw;
    conversation.closedAt = fields.closedAt;
    conversation.isFromInboxesQuery = fields.isFromInboxesQuery ?? false;
    conversation.manuallyDownloaded = fields.manuallyDownloaded ?? false;
    conversation.isExploited = fields.isExploited ?? false;
    conversation.setLabelsFromRecord(fields.labels);
    return conversation;
  }

  /** Pinned ones first; within both groups by the last message, the longest waiting or the latest first. */
  static sortConversations(
    conversations: readonly CsgConversation[],
    order: 'asc' | 'desc' = 'asc',
  ): CsgConversation[] {
    const sign = order === 'asc' ? 1 : -1;
    const lastTime = ({ lastRegularMessage }: CsgConversation) =>
      lastRegularMessage?.timestampRaw ?? Number.MAX_VALUE;
    return [...conversations].sort(
      (one, other) =>
        Number(other.isPinned) - Number(one.isPinned) || sign * (lastTime(one) - lastTime(other)),
    );
  }

  // The customer and the group

  override get participant(): Participant | undefined {
    return this.participantId
      ? this.stores.participantsStore.getParticipantById(this.participantId)
      : undefined;
  }

  get csg(): Csg | undefined {
    return this.csgId ? this.stores.csgStore.teamCsgs.get(this.csgId) : undefined;
  }

  override get name(): string {
    return this.participant?.name ?? intl.formatMessage(commonMessages.participantDefaultName);
  }

  get presenceStatus(): PresenceStatus {
    return this.participant?.presenceStatus ?? PRESENCE_STATUS.UNAVAILABLE;
  }

  // Whose it is

  get isAssigned(): boolean {
    return !!this.assignedPerson;
  }

  get isSuggested(): boolean {
    return !!this.suggestedPerson;
  }

  get isUnassigned(): boolean {
    return !this.isAssigned && !this.isSuggested;
  }

  get isClosed(): boolean {
    return !!this.closedAt;
  }

  get isAssignedToMe(): boolean {
    return !!this.assignedPerson && this.assignedPerson.jid === this.stores.userStore.jid;
  }

  get isSuggestedToMe(): boolean {
    return !!this.suggestedPerson && this.suggestedPerson.jid === this.stores.userStore.jid;
  }

  get isWithUser(): boolean {
    return this.isAssignedToMe || this.isSuggestedToMe;
  }

  /** Keep it when you offer a choice: until the user has chosen, others may change the conversation. */
  get seen(): SeenCase {
    const { assignedPerson, isClosed, subConversationsToRead, suggestedPerson } = this;
    const ends = endsOf([this, ...subConversationsToRead]);
    return { assigned: assignedPerson?.jid, suggested: suggestedPerson?.jid, isClosed, ends };
  }

  get isMy(): boolean {
    return this.isWithUser || this.isFromInboxesQuery || this.isKeptForUnsent;
  }

  get isCloseable(): boolean {
    return this.isAssignedToMe && !this.isClosed;
  }

  /** It is offered to the user, who may look at it but not write. */
  get isPreviewMode(): boolean {
    return this.isSuggestedToMe && !this.isAssigned;
  }

  get canTakeOver(): boolean {
    const isOthers = this.isAssigned ? !this.isAssignedToMe : this.isSuggested && !this.isSuggestedToMe;
    return this.type === 'one-to-one' && isOthers;
  }

  /** Whether the service sends the conversation's messages by itself. Else its screen has to ask for them. */
  get receivesRealTimeMessages(): boolean {
    return this.isAssignedToMe || this.type === 'one-to-many';
  }

  override get peoplePreviewing(): readonly Person[] {
    return this.isUnassigned ? this.stores.peopleStore.getPeoplePreviewing(this.id) : [];
  }

  /** What the same customer writes to the user elsewhere is read here as well. */
  override get conversationsInMergeView(): CsgConversation[] {
    if (!this.isAssignedToMe || !this.participantId) {
      return [this];
    }
    const others = this.stores.csgConversationsStore.getConversationsWith(this.participantId);
    return [
      this,
      ...others.filter((one) => one !== this && one.isAssignedToMe && (this.isClosed || !one.isClosed)),
    ];
  }

  /** The user's own inbox comes whole. */
  override get isPassing(): boolean {
    return super.isPassing && !this.isMy;
  }

  async togglePin(): Promise<void> {
    const isPinned = !this.isPinned;
    const { CSG } = await getChatClient();
    const teamJid = this.stores.accountStore.teamJid ?? '';
    await (isPinned ? CSG.pinConversation(teamJid, this.id) : CSG.unpinConversation(teamJid, this.id));
    action(() => {
      this.isPinned = isPinned;
    })();
  }

  // Internal notes

  override get subConversations(): readonly Conversation[] {
    return this.stores.conversationsStore.getSubConversationsOf(this.id);
  }

  override get sortedSubConversations(): Conversation[] {
    return sortRegularConversations(this.subConversations);
  }

  override get renderedSubConversations(): Conversation[] {
    return this.sortedSubConversations.filter((note) => !note.isConvWithSuggestedAnswers);
  }

  protected override get subConversationsToRead(): Conversation[] {
    return this.renderedSubConversations;
  }

  get unreadNotesWithoutReplies(): Conversation[] {
    return this.renderedSubConversations.filter(
      ({ subConversationRepliesNumber, unreadMessagesCount }) =>
        unreadMessagesCount > 0 && subConversationRepliesNumber <= 0,
    );
  }

  get internalNotesNumber(): number {
    return this.renderedSubConversations.length;
  }

  /** Duplicates: an action, such as an assignment, comes as an event and from the archive. */
  override addMessage(addition: Parameters<ConversationBase['addMessage']>[0]): boolean {
    if (addition.message.conversationAction) {
      const last = this.messages.filter(({ conversationAction }) => conversationAction).at(-1);
      if (last?.isArchived && isSameAction(last, addition.message)) {
        return false;
      }
    }
    return super.addMessage(addition);
  }

  /** The archive has lines of its own for what was told here as it happened. */
  @action
  override appendMessages(
    messages: readonly Message[] = [],
    markers: readonly ChatMarker[] = [],
    replace = false,
  ): void {
    const archived = messages.filter(({ conversationAction }) => conversationAction);
    const toldAgain = this.messages.filter(
      (line) =>
        !line.isArchived &&
        // It stands a millisecond behind the message before it, which may be of the same moment.
        archived.some((other) => isSameAction(line, other) && other.timestampRaw! >= line.timestampRaw! - 1),
    );
    if (toldAgain.length) {
      this.messages = this.messages.filter((message) => !toldAgain.includes(message));
    }
    this.placeToldLines(messages);
    super.appendMessages(messages, markers, replace);
  }

  /** Events have no time. What a page holds without their line, up to the next message here, came before them. */
  private placeToldLines(page: readonly Message[]): void {
    const isTold = ({ conversationAction, isArchived }: Message) => !!conversationAction && !isArchived;
    const former = timesOf(page);
    for (const line of sortMessagesByTimestamp(this.messages.filter(isTold))) {
      const later = timesOf(this.messages.filter((message) => !isTold(message)));
      const next = Math.min(...later.filter((time) => time > line.timestampRaw!));
      line.timestampRaw = Math.max(
        line.timestampRaw!,
        ...former.filter((time) => time < next).map((time) => time + 1),
      );
      former.push(line.timestampRaw);
    }
  }

  // Suggested answers

  /** The note in which the service keeps its proposals. */
  get subConversationWithSuggestedAnswers(): Conversation | undefined {
    return this.subConversations.find((note) => note.isConvWithSuggestedAnswers);
  }

  get firstMessageToUseForSuggestedAnswers(): Message | undefined {
    return findFirstOpenMessage(this.messages, this.suggestedAnswersFeedbacks, this.participant?.jid ?? '');
  }

  getSuggestedAnswersToDisplay(pending: readonly PendingSuggestionChoice[] = []): SuggestedAnswer[] {
    const first = this.firstMessageToUseForSuggestedAnswers;
    return first
      ? findOpenSuggestions(this.suggestedAnswers, this.suggestedAnswersFeedbacks, pending, first, (id) =>
          this.getMessageById(id),
        )
      : [];
  }

  async loadSuggestedAnswers(): Promise<void> {
    const { CSG } = await getChatClient();
    if (!this.subConversationWithSuggestedAnswers) {
      await this.loadSubConversations(CSG).catch(() => {});
    }
    const note = this.subConversationWithSuggestedAnswers;
    if (note) {
      const query = { team_jid: this.stores.accountStore.teamJid ?? '', conv_id: note.id };
      this.addMoreSuggestedAnswers(await CSG.getSuggestedAnswers(query));
    }
  }

  private async loadSubConversations(chat: CsgChatClient): Promise<void> {
    const record = await chat.getConversation(this.jid?.bare ?? '');
    this.stores.csgConversationsStore.addNotesOf([record]);
  }

  /** All proposals for a question come together: later ones for the same question are none. */
  @action
  addMoreSuggestedAnswers({ suggested_answers, feedbacks }: Partial<Suggestions>): void {
    const answered = new Set(this.suggestedAnswers.map(({ messageId }) => messageId));
    const heldFeedbacks = this.suggestedAnswersFeedbacks;
    this.suggestedAnswers = [
      ...this.suggestedAnswers,
      ...readRecords(suggested_answers, SuggestedAnswer.deserialize).filter(
        ({ messageId }) => !answered.has(messageId),
      ),
    ];
    this.suggestedAnswersFeedbacks = [
      ...heldFeedbacks,
      ...readRecords(feedbacks, SuggestedAnswerFeedback.deserialize).filter(
        (feedback) => !heldFeedbacks.some((held) => held.isSameAs(feedback)),
      ),
    ];
  }

  /** `updatedText` is what was sent in the end. */
  async sendSuggestedAnswersFeedback(
    feedback: SuggestionFeedbackFields,
    updatedText?: string,
  ): Promise<void> {
    const note = this.subConversationWithSuggestedAnswers;
    if (!note) {
      throw new Error('The conversation has no suggested answers');
    }
    const { type, messageId, questionIds, referencedMessageIds, originalTexts, source } = feedback;
    const { CSG } = await getChatClient();
    await CSG.createFeedbackForSuggestedAnswer({
      conv_id: note.id,
      conv_jid: note.jid?.bare ?? '',
      feedback: {
        feedback_type: type,
        question_ids: questionIds,
        message_id: messageId,
        referenced_message_ids: referencedMessageIds,
        original_texts: originalTexts,
        updated_text: updatedText,
        source,
      },
    });
    this.addFeedback({
      message_id: messageId,
      referenced_message_ids: referencedMessageIds,
      text: originalTexts[0] ?? '',
      type,
      source,
    });
  }

  @action
  private addFeedback(feedback: SuggestionFeedback): void {
    this.suggestedAnswersFeedbacks = [
      ...this.suggestedAnswersFeedbacks,
      SuggestedAnswerFeedback.deserialize(feedback),
    ];
  }

  @action
  override reset(): void {
    super.reset();
    this.suggestedAnswers = [];
    this.suggestedAnswersFeedbacks = [];
  }

  protected override takeOver(other: this): void {
    super.takeOver(other);
    const { assignedPerson, isFromInboxesQuery, suggestedPerson } = other;
    const { csgConversationsStore } = this.stores;
    if (this.manuallyDownloaded || isFromInboxesQuery) {
      // It was opened by a link or a search and stands in no inbox, so there is none to take it out of. Or it belongs in
      // the user's own, also when a colleague has it: a note may ask the user about it.
      this.assignedPerson = assignedPerson;
      this.suggestedPerson = suggestedPerson;
    } else if (assignedPerson) {
      // The store decides: a conversation that is another agent's now leaves it.
      csgConversationsStore.setAssignedPersonToConversation(this, assignedPerson);
    } else {
      csgConversationsStore.setSuggestedPersonToConversation(this, suggestedPerson ?? undefined);
    }
    this.isFromInboxesQuery = !other.isWithUser && (this.isFromInboxesQuery || isFromInboxesQuery);
  }
}

function timesOf(messages: readonly Message[]): number[] {
  return messages.flatMap(({ isPending, timestampRaw }) => (isPending ? [] : (timestampRaw ?? [])));
}

function isSameAction({ conversationAction: one }: Message, { conversationAction: other }: Message): boolean {
  return !!one && one.type === other?.type && one.jid === other?.jid;
}
