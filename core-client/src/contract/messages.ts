import type { Addr, Address, ArchiveId, Channel, Id, LabelIds, OrOther, Resolutions } from './values.ts';

export interface Reference {
  type: 'mention' | 'file';
  /** `begin` and `end` are UTF-16 positions in the body. */
  begin: number;
  end: number;
  /** Of a mention the member's address, of a file the JSON text of a `FileReference`. */
  uri: string;
  anchor: string;
  text: string;
}

export interface FileReference {
  id: Id;
  name: string;
  /** As it is shown: "12KB". */
  size: string;
  ext: string;
  type: string;
  /** "WIDTHxHEIGHT" or "". */
  originalResolution: string;
  /** Added by the service. */
  resolutions?: Resolutions;
}

export interface FileRecord {
  id: Id;
  type: OrOther<'IMAGE'>;
  name: string;
  /** As it is shown: "12KB". */
  size: string;
  extension: string;
  resolutions: Resolutions;
  /** "WIDTHxHEIGHT" or "". */
  original_resolution: string;
  url: string;
}

export interface FirstMessage {
  /** Asked for again with the same one, the service makes nothing twice. */
  id?: Id;
  body: string;
  references: Reference[];
  acknowledgedStatus: 'SENT';
}

export interface OutgoingMessage extends FirstMessage {
  id: Id;
  /** Absent = a new one-to-one conversation. */
  conv_id?: Id;
  to: Addr;
  type: 'groupchat' | 'chat';
  data?: { parent_message_from?: string };
}

/** `to` is an E.164 number. */
export interface OutgoingSms extends OutgoingMessage {
  /** E.164 number. */
  fromNumber: OrOther<'automatic'>;
}

export interface CallLog {
  from_jid?: Addr;
  to_jid?: Addr;
  from_number?: string;
  to_number?: string;
  call_id?: Id;
  call_recording_id?: Id;
  voice_mail_id?: Id;
  /** Seconds. */
  call_duration?: number;
  log_type?: 'INCOMING' | 'OUTGOING' | 'MISSED';
}

export interface MessageData extends CallLog {
  parent_message_from?: string;
  /** The call's keys again; of a list the first entry counts. */
  call_log?: CallLog | CallLog[];
  event_data?: {
    event: string;
    value: { push_notification?: boolean; sub_conv_id?: Id };
  };
}

export interface Metadata {
  detections?: { language: string; confidence: number }[];
  [key: string]: unknown;
}

export interface LiveMessage {
  id: Id;
  conv_id: Id;
  /** One-to-one the author's full address, anywhere else the author's address within the conversation. */
  from: Address;
  to: Address;
  body: string;
  references: Reference[];
  channel: Channel;
  labels: LabelIds;
  data?: MessageData;
  stanza_id: { id: ArchiveId };
}

export type Action =
  | { name: 'assign'; assigned: Addr }
  /** `suggested` is empty when the suggestion was withdrawn. */
  | { name: 'resuggest'; suggested: Addr }
  | { name: 'close' }
  | { name: 'enter-participant-info'; info: { content: 'email' | 'sms' } };

export interface DisplayedMarker {
  displayed: { id: Id };
}

interface ArchiveEntry {
  id: Id;
  /** The archives of several conversations may be read as one. */
  conv_id: Id;
  archiveId: ArchiveId;
  /** As in `LiveMessage`. */
  from: Address;
  body: string;
  references: Reference[];
  channel: Channel;
  labels: LabelIds;
  metadata?: Metadata;
  data?: MessageData;
}

export interface ArchivedMessage extends ArchiveEntry {
  mtype: 'message';
}

export interface ArchivedAction extends ArchiveEntry {
  mtype: 'action';
  action: Action;
}

export interface ArchivedMarker extends ArchiveEntry {
  mtype: 'marker';
  marker: DisplayedMarker;
}

export type ArchiveRecord = ArchivedMessage | ArchivedAction | ArchivedMarker;

export interface ArchivePage<Entry = ArchiveRecord> {
  /** True when nothing lies further in the asked direction (older, without a cursor). */
  resultsExploited: boolean;
  messages: Entry[];
}

export interface PageRange {
  /** -1 = all after the cursor. */
  limit: number;
  before?: ArchiveId;
  after?: ArchiveId;
}

/** A message as lists of conversations carry it, without archive id. */
export interface ItemMessage {
  id: Id;
  timestamp?: Date;
  /** In an item of type "group" the author's address within the room, everywhere else the author's own. */
  from: Address;
  /** In a sub-conversation its address. */
  to: Address;
  body: string;
  references: Reference[];
  channel: Channel;
  metadata?: Metadata;
  data?: MessageData;
}

export interface Notice {
  conv_id: Id;
  id: Id;
  archiveId: ArchiveId;
  subject: string;
  body: string;
  metadata?: { read: boolean };
  data: {
    'notif-type': OrOther<'REFERRAL' | 'KeepTest Number' | 'KEEP_TEST_NUMBER'>;
    'notif-category': string;
    criticality: 'normal' | 'high' | 'critical';
    /** Sorts in time order. */
    create_time: string;
    icon: string;
    'android-link'?: string;
    'ios-link'?: string;
    'web-app-link'?: string;
    'external-link'?: string;
    /** HTML. */
    long_description?: string;
    cta_text?: string;
    'on-click'?: OrOther<'open-link'>;
  };
}

/** A message found by search. */
export interface Hit {
  /** "message" = in a regular conversation, any other = in a customer-service one. */
  type: OrOther<'message'>;
  conversation_id: Id;
  conv_host: string;
  host: string;
  msg_id: Id;
  archive_id: ArchiveId;
  csg_id?: Id;
  body: string;
  channel: Channel;
  /** Of a file: its name. */
  metadata?: { name?: string };
  /** Milliseconds, as `receive_timestamp`. */
  send_timestamp: number;
  receive_timestamp: number;
  conversation_type: 'one2one' | 'group' | 'csg' | 'internal_note' | 'sub_conversation';
  /** The author's address. */
  remote?: Addr;
  from?: { full: string };
  references?: Reference[];
  data?: MessageData;
}

export interface LabelledMessage extends Hit {
  conv_id: Id;
}
