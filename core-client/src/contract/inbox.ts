import type { ListPage, SubConversation } from './conversations.ts';
import type {
  ArchivePage,
  ArchiveRecord,
  FirstMessage,
  ItemMessage,
  LabelledMessage,
  PageRange,
} from './messages.ts';
import type { GlobalPresence, GlobalPresenceUpdate } from './presence.ts';
import type { Addr, Address, ArchiveId, Channel, Id, LabelIds } from './values.ts';

/** A customer-service conversation; its address is `id` "@" `host`. */
export interface CsgConv {
  id: Id;
  host: string;
  /** "csg." and the group's id. */
  csg_id: string;
  /** The customer. */
  with: Addr;
  /** Messages of "one-to-many" reach all agents of the group live, of "one-to-one" only the assigned one. */
  type: 'one-to-one' | 'one-to-many';
  channel: Channel;
  first_message?: { message: ItemMessage };
  message?: ItemMessage;
  /** Empty = nobody, as `suggested`. */
  assigned: Addr;
  suggested: Addr;
  /** Seconds left. */
  suggest_ttl: number;
  created_at: Date;
  /** Cursor, handed back unchanged. */
  created_at_raw: string;
  closed_at?: Date | '' | null;
  unread_count: number;
  pinned: boolean;
  labels: LabelIds;
  total_messages: number;
  sub_convs: SubConversation[];
}

export interface SuggestedAnswer {
  /** The customer's message. */
  message_id: Id;
  question_id: Id;
  text?: string;
  source: string;
}

export interface SuggestionFeedback {
  /** Absent for "reject". */
  message_id?: Id;
  referenced_message_ids: Id[];
  text: string;
  type: SuggestionFeedbackType;
  source: string[];
}

export type SuggestionFeedbackType = 'accept' | 'changed' | 'reject';

export interface Suggestions {
  suggested_answers: SuggestedAnswer[];
  feedbacks: SuggestionFeedback[];
}

/** An empty list restricts nothing. */
export type TeamFilters =
  | { only_my_csgs: true; suggested: false; assigned: false; channels: Channel[]; in_csgs: Id[] }
  | { assigned: Addr; participant: Addr; include_closed: boolean }
  | { labelIds: Id[] };

export interface InboxFilters {
  channels?: Channel[];
  in_csgs?: Id[];
  closed: boolean;
}

export type CsgMessagesQuery =
  | ({ csg_id: Id; conv_id: Id } & PageRange)
  | ({ team_jid: Addr; conv_ids: Id[] } & PageRange)
  | { team_jid: Addr; participant_jid: Addr; limit: number; before?: ArchiveId };

export interface LabelledMessages {
  messages?: LabelledMessage[];
}

export interface NewNote {
  parent_conv: Id;
  parent_msg?: Id;
  message?: FirstMessage;
  /** The team. */
  to: Addr;
}

export interface CreatedThread {
  conv_id: Id;
  conv_jid: Address;
  message_id?: Id;
}

/** Customer-service operations of the chat client. */
export interface CsgChatClient {
  /** `after` and `before`: a `created_at_raw`. */
  conversationsInTeam(query: {
    team_jid: Addr;
    filters: TeamFilters;
    after?: string;
    before?: string;
  }): Promise<ListPage<CsgConv>>;
  /** Not paged. */
  conversationsInMyInbox(
    team: Addr,
    filters: InboxFilters,
    mentioned?: 'mentioned',
  ): Promise<{ items: CsgConv[] }>;
  /** `after`: a `created_at_raw`. */
  conversationsByParticipant(query: {
    team_jid: Addr;
    participant_jid: Addr;
    after?: string;
  }): Promise<ListPage<CsgConv>>;
  getConversation(conversation: Addr): Promise<CsgConv>;
  getMessages(query: { labelIds: Id[] }): Promise<LabelledMessages>;
  getMessages(query: CsgMessagesQuery): Promise<ArchivePage>;
  getMessages(query: CsgMessagesQuery | { labelIds: Id[] }): Promise<ArchivePage | LabelledMessages>;
  getCsgMessageByArchiveId(query: {
    csg_id: Id;
    archive_id: ArchiveId;
    conv_id: Id;
  }): Promise<ArchiveRecord | null | undefined>;

  /** To the caller. */
  assignConversation(groupId: Id, conversationId: Id): Promise<void>;
  /** Without `user_jid` the suggestion is withdrawn. */
  suggestConversation(suggestion: { user_jid?: Addr; csg_id: Id; conv_id: Id }): Promise<void>;
  closeConversation(groupId: Id, conversationId: Id): Promise<void>;
  /** Opens a new conversation between the caller and the same customer. */
  takeOverConversation(request: {
    csg_id: Id;
    conv_id: Id;
    message_text: string;
  }): Promise<{ conv_jid: Address }>;
  pinConversation(team: Addr, conversationId: Id): Promise<void>;
  unpinConversation(team: Addr, conversationId: Id): Promise<void>;
  createInternalNote(note: NewNote): Promise<CreatedThread>;

  /** `conv_id`: the note that holds the proposals. */
  getSuggestedAnswers(query: { team_jid: Addr; conv_id: Id }): Promise<Suggestions>;
  createFeedbackForSuggestedAnswer(feedback: {
    conv_id: Id;
    conv_jid: Addr;
    feedback: {
      feedback_type: SuggestionFeedbackType;
      question_ids: Id[];
      message_id?: Id;
      referenced_message_ids: Id[];
      original_texts: string[];
      updated_text?: string;
      source: string[];
    };
  }): Promise<void>;

  setGlobalPresence(presence: GlobalPresenceUpdate): Promise<void>;
  getGlobalPresence(user: Addr): Promise<GlobalPresence>;

  addLabelToConversation(conversation: Addr, labelId: Id): Promise<void>;
  removeLabelFromConversation(conversation: Addr, labelId: Id): Promise<void>;
  addLabelToMessage(conversation: Addr, messageId: Id, labelId: Id): Promise<void>;
  removeLabelFromMessage(conversation: Addr, messageId: Id, labelId: Id): Promise<void>;
}
