import type { ConversationItem, ListPage, RoomInfo } from './conversations.ts';
import type { ChatEvents } from './events.ts';
import type { CreatedThread, CsgChatClient, LabelledMessages } from './inbox.ts';
import type { Jingle } from './jingle.ts';
import type {
  ArchivePage,
  ArchiveRecord,
  FirstMessage,
  Notice,
  OutgoingMessage,
  OutgoingSms,
} from './messages.ts';
import type { GlobalPresence, PresenceStatus } from './presence.ts';
import type { Addr, Address, ArchiveId, Id } from './values.ts';

export interface NewThread {
  parent_conv: Id;
  parent_msg: Id;
  message?: FirstMessage;
  /** The parent conversation. */
  to: Addr;
  private: true;
}

export interface OccupantChange {
  jid: Addr;
  affiliation: 'member' | 'none';
  /** The app's own object; the service ignores it. */
  data?: unknown;
}

export interface RecentCall {
  to: { bare: Addr };
  from: { bare: Addr };
  data: { from_number?: string; to_number?: string; call_timestamp: Date };
}

/** The same object for the whole run, also signed out and unconnected. */
export interface ChatClient {
  readonly CSG: CsgChatClient;

  /** Handlers stay for the whole run. */
  on<Name extends keyof ChatEvents>(event: Name, handler: (...payload: ChatEvents[Name]) => void): void;

  generateMessageId(): Id;
  /** "kv:message:ack" tells that the message has arrived at the service. */
  sendMessage(message: OutgoingMessage): void;
  sendSMSMessage(message: OutgoingSms): void;
  resendMessage(conversationId: Id, messageId: Id): Promise<void>;
  /** Sends nothing: lets `resendMessage` find messages of an earlier run. */
  reloadMessagesToResend(messages: (OutgoingMessage | OutgoingSms)[]): Promise<void>;
  setComposing(conversation: Addr, kind: { isGroup: boolean }): void;
  setInactive(conversation: Addr, kind: { isGroup: boolean }): void;
  /** `type` is absent for notices. */
  confirmMessageDisplayed(conversation: Addr, messageId: Id, type?: 'groupchat' | 'chat'): Promise<void>;
  /** For notices. */
  markMessageAsRead(notice: { conv_id: Id; conv_jid: Addr; message_archive_id: ArchiveId }): Promise<void>;
  setFileMetadata(file: {
    conv_id: Id;
    conv_jid: Addr;
    is_csg_or_group: boolean;
    message_archive_id: ArchiveId;
    file_name: string;
  }): Promise<void>;

  /** Latest change first; `after`: an `updated_at_raw`. */
  getMergeViews(
    query: { after?: string } | { jid: Addr; include_closed: true },
  ): Promise<ListPage<ConversationItem>>;
  /** For guests; `after`: an `updated_at_raw`. */
  getConversations(after?: string): Promise<ListPage<ConversationItem>>;
  getConversationById(conversationId: Id): Promise<ConversationItem | null | undefined>;
  getRoomInfo(room: Addr): Promise<RoomInfo>;
  /** Of the notices conversation the page holds notices. */
  getMessages<Entry extends ArchiveRecord | Notice = ArchiveRecord>(
    conversation: Addr,
    isGroup: boolean,
    limit: number,
    before?: ArchiveId,
    after?: ArchiveId,
  ): Promise<ArchivePage<Entry>>;
  getMergedMessages(query: {
    conv_ids: Id[];
    limit: number;
    before?: ArchiveId;
    after?: ArchiveId;
  }): Promise<ArchivePage>;
  /** For a one-to-one conversation `convJid` is the conversation's id "@" host. */
  getMessageByArchiveId(query: {
    isGroup: boolean;
    archiveId: ArchiveId;
    convJid: Addr;
  }): Promise<ArchiveRecord | null | undefined>;

  /** The new room's address; its `local` is the conversation's id. */
  createRoom(name: '', occupants: { jid: Addr; affiliation: 'member' }[]): Promise<{ from: Address }>;
  createThread(thread: NewThread): Promise<CreatedThread>;
  changeOccupants(changes: OccupantChange[], addresses: { to: Addr; from: Addr }): Promise<void>;
  /** `id`: the room's address. */
  changeRoomName(room: { id: Addr; name: string }): Promise<unknown>;
  closeConversation(conversationId: Id): Promise<void>;
  closeMergeView(mergeViewId: Id): Promise<void>;
  reopenMergeView(mergeViewId: Id): Promise<void>;

  addLabelToConversation(conversationId: Id, labelId: Id): Promise<void>;
  removeLabelFromConversation(conversationId: Id, labelId: Id): Promise<void>;
  addLabelToMessage(conversationId: Id, messageId: Id, labelId: Id): Promise<void>;
  removeLabelFromMessage(conversationId: Id, messageId: Id, labelId: Id): Promise<void>;
  getConversationsWithLabels(labelIds: Id[]): Promise<{ items?: ConversationItem[] }>;
  getMessagesByLabelIds(labelIds: Id[]): Promise<LabelledMessages>;

  /** The initial presence, after `connect(true)`. */
  sendPresence(): Promise<void>;
  sendPresenceStatus(status: PresenceStatus): Promise<void>;
  getTeamPresence(team: Addr): Promise<({ jid: Addr } & GlobalPresence)[]>;

  enablePushNotifications(deviceId: string, pushToken: string, kind: 'fcm'): Promise<void>;
  disablePushNotifications(deviceId: string): Promise<void>;

  getPhoneNumberJid(number: string): Addr;
  /** Newest first. */
  getRecentCalls(): Promise<RecentCall[]>;
  getJingle(): Jingle;
}

export interface ChatConnection {
  /** Joins the running attempt or connection, if there is one. */
  connect(noInitialPresence?: boolean): Promise<void>;
  disconnect(): Promise<void>;
  /** Hint: the network is back. */
  onConnectionUp(): void;
  /** Hint: the network is gone. */
  onConnectionDown(): void;
  getClient(): Promise<ChatClient>;
}
