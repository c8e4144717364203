import type { FileRecord, ItemMessage } from './messages.ts';
import type {
  Addr,
  Address,
  Affiliation,
  Id,
  LabelIds,
  NotificationSettings,
  Resolutions,
} from './values.ts';

/** A subtopic of a group, or an internal note of a customer-service conversation. */
export interface SubConversation {
  id: Id;
  /** The parent's message it hangs on. */
  msg_id: Id;
  /** Local part "ai" = the note that holds proposed answers. */
  creator: Addr;
  first_message?: { message: ItemMessage };
  message?: ItemMessage;
  created_at: Date;
  updated_at: Date;
  unread_count: number;
  total_messages: number;
}

export interface ConversationItem {
  id: Id;
  jid: Address;
  type: 'chat' | 'group';
  /** The other member, or the room. */
  with: Addr;
  message?: ItemMessage;
  sub_convs: SubConversation[];
  total_messages: number;
  merge_view_id?: Id;
  closed_at?: Date;
  labels: LabelIds;
  unread_count: number;
  pinned: boolean;
  updated_at: Date;
  /** Cursor, handed back unchanged. */
  updated_at_raw: string;
}

export interface ListPage<Item> {
  items: Item[];
  /** `count`: total of the query, on every page. */
  rsm: { count: number };
}

export interface Occupant {
  jid: Addr;
  affiliation: Affiliation;
}

/** A group has `roomname`; a subtopic or note the other keys. */
export interface RoomConfiguration {
  roomname?: string;
  parent_conv_id?: Id;
  /** "csg" = an internal note. */
  parent_conv_kind?: string;
  parent_conv_host?: string;
  parent_conv_msg_id?: Id;
  creator?: Address;
}

export interface RoomInfo {
  occupants: Occupant[];
  configuration: RoomConfiguration;
}

/** A stretch of a conversation that the service has analysed. */
export interface Segment {
  id: Id;
  type: SegmentLength;
  analyzed_data?: {
    key: 'sentiment' | 'word_count' | 'topics' | 'message_count';
    values: unknown[];
    last_analyzed: string;
  }[];
  /** Label type ids. */
  labels: Id[];
  /** ISO text of local midnight without zone, as `end_date`; weeks begin on Monday. */
  start_date: string;
  end_date: string;
  start_message_id: Id;
  end_message_id: Id;
  related_objects?: {
    type:
      | 'first_msg_in_segment_archive_id'
      | 'message_id'
      | 'first_msg_in_segment_mam_id'
      | 'conversation_id';
    values: string[];
  }[];
}

export type SegmentLength = 'day' | 'week' | 'month';

export interface CreateConversationSearchResults {
  members?: { user_jid: Addr }[];
  participants?: { id: Id; participantJid: Addr }[];
  customerServiceGroups?: { id: Id }[];
  groupConversations?: { id: Id }[];
}

export interface ConversationsService {
  /** `form`: part "file", for a customer-service conversation also "csgId". */
  uploadFile(form: FormData, conversationId: Id): Promise<FileRecord>;
  getFile(file: {
    id: Id;
    name: string;
    conversationId: Id;
    csgId?: Id;
  }): Promise<{ url: string; resolutions: Resolutions }>;
  /** Languages have 2 letters. */
  getMessageTranslation(request: {
    source_language: string;
    target_language?: string;
    text: string;
  }): Promise<{ translatedText: string }>;

  getNotificationSettings(conversationId: Id, isSubConversation: boolean): Promise<NotificationSettings>;
  /** By conversation id; some may be missing. */
  getNotificationsSettings(conversationIds: Id[]): Promise<Record<Id, NotificationSettings>>;
  getSubTopicsNotificationsSettings(subtopicIds: Id[]): Promise<Record<Id, NotificationSettings>>;
  setNotificationSettings(
    conversationId: Id,
    settings: NotificationSettings,
    isSubConversation: boolean,
  ): Promise<void>;

  getConversationSegments(query: { conversationId: Id; type: SegmentLength }): Promise<Segment[]>;
  getCreateConversationSearchResults(text: string): Promise<CreateConversationSearchResults>;
}
