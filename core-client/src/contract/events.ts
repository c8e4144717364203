import type { ConversationItem, Occupant, RoomConfiguration } from './conversations.ts';
import type { Suggestions } from './inbox.ts';
import type { MediaSession } from './jingle.ts';
import type { DisplayedMarker, LiveMessage, Metadata, Notice } from './messages.ts';
import type { Presence } from './presence.ts';
import type { TokenSet } from './session.ts';
import type { Addr, Address, ArchiveId, Id, OrOther } from './values.ts';

export interface MessageAcknowledgement {
  id: Id;
  archive: { id: ArchiveId };
  conv: { id: Id };
}

/** What the user wrote or read on another device; `from` is the user's full address. */
export type CarbonCopy =
  | { mtype: 'message'; forwarded: { message: LiveMessage }; from: Address }
  | { mtype: 'marker'; conv_id: Id; from: Address };

export interface ChatState {
  from: Address;
  chatState: OrOther<'composing'>;
}

export interface ChatMarker {
  id: Id;
  from: Address;
  marker: DisplayedMarker;
  stanza_id: { id: ArchiveId };
}

export interface MetadataChange {
  metadata: Metadata & { from: { bare: Addr } };
  action: { conv_id: Id; archive_id: ArchiveId };
}

/** Changed entries only. */
export interface AffiliationsChange {
  from: Address;
  affiliations: { users: Occupant[] };
}

export interface ConfigurationChange {
  from: Address;
  configuration: RoomConfiguration;
}

export interface ConversationClosed {
  conv_id: Id;
  from_user_full_jid?: string;
}

export interface CsgConversationCreated {
  name: string;
  conv_id: Id;
  host: string;
  /** Of the first message. */
  message_archive_id: ArchiveId;
}

export interface CsgConversationAssigned {
  name: 'assign';
  conv_id: Id;
  assigned: Addr;
}

export interface CsgConversationSuggested {
  name: 'resuggest';
  conv_id: Id;
  host: string;
  /** Empty when withdrawn. */
  suggested: Addr;
  /** Seconds. */
  suggest_ttl?: number;
}

export interface CsgConversationClosed {
  name: 'close';
  conv_id: Id;
}

export interface NewSuggestions {
  /** The note that holds the proposals. */
  conv_id: Id;
  suggestions: Suggestions;
}

export interface LiveNotice extends Notice {
  stanza_id?: { id: ArchiveId };
}

export interface CallEvent {
  call_id: Id;
  /** Any other than "success" is ignored. */
  status: OrOther<'success'>;
}

export interface ConferenceEvent {
  conversationId: Id;
  participantId: string;
}

export interface ConferenceJoin extends ConferenceEvent {
  /** Any other type is a member. */
  participantType: OrOther<'phonenumber' | 'participant'>;
}

export interface MutedMedium {
  name: OrOther<'audio'>;
}

/** Events of the chat client: what their handlers get. */
export interface ChatEvents {
  'kv:message:ack': [acknowledgement: MessageAcknowledgement];
  'kv:chat:message': [message: LiveMessage];
  'kv:groupchat:message': [message: LiveMessage];
  'kv:carbon:sent': [copy: CarbonCopy];
  'kv:chat:state': [state: ChatState];
  'kv:chat:marker': [marker: ChatMarker];
  'kv:metadata-changed': [change: MetadataChange];
  'kv:groupchat:affiliations': [change: AffiliationsChange];
  'kv:groupchat:configuration': [change: ConfigurationChange];
  /** Joined or reopened, or the other one has come with another address: a guest with an account. */
  'kv:merge-view-modified': [conversations: ConversationItem[]];
  'kv:merge-view-destroyed': [mergeViewId: Id];
  'kv:closed': [closed: ConversationClosed];

  'kv:csg:chat:message': [message: LiveMessage];
  'kv:csg:carbon:sent': [copy: CarbonCopy];
  'kv:csg:chat:state': [state: ChatState];
  'kv:csg:chat:marker': [marker: ChatMarker];
  'kv:csg:created': [created: CsgConversationCreated];
  'kv:csg:assigned': [assigned: CsgConversationAssigned];
  'kv:csg:suggested': [suggested: CsgConversationSuggested];
  'kv:csg:closed': [closed: CsgConversationClosed];
  'kv:ai:suggestions': [suggestions: NewSuggestions];

  'kv:notification': [notice: LiveNotice];
  presence: [presence: Presence];

  'jingle:incoming': [session: MediaSession];
  'jingle:ringing': [session: MediaSession];
  'jingle:accepted': [session: MediaSession];
  'jingle:terminated': [session: MediaSession];
  /** Again with the same stream whenever its tracks have changed: it has a video track only while the peer sends one. */
  'jingle:remotestream:added': [session: MediaSession, stream: MediaStream];
  'jingle:mute': [session: MediaSession, medium: MutedMedium];
  'jingle:unmute': [session: MediaSession, medium: MutedMedium];

  'kv:call:call-answered': [call: CallEvent];
  'kv:call:call-held': [call: CallEvent];
  'kv:call:call-unheld': [call: CallEvent];
  'kv:call:call-disconnected': [call: CallEvent];
  'kv:call:call-transferred': [call: CallEvent];
  'kv:call:participant-joined': [participant: ConferenceJoin];
  'kv:call:participant-left': [participant: ConferenceEvent];
  'kv:call:participant-muted': [participant: ConferenceEvent];
  'kv:call:participant-unmuted': [participant: ConferenceEvent];
}

/** Events of the hub `Events`: what their handlers get. `LOGIN` and `LOGOUT` are emitted by the app alone. */
export interface CoreEvents {
  LOGIN: [];
  LOGOUT: [];
  /** `connect` has made a connection. */
  CONNECTED_XMPP: [];
  DISCONNECTED_XMPP: [];
  RECONNECTING_XMPP: [];
  /** A lost connection was restored. */
  RECONNECT_SUCCESS_XMPP: [];
  RECONNECT_FAILURE_XMPP: [];
  /** `connect` has failed. */
  CONNECTION_ERROR_XMPP: [];
  TOKENS_REFRESH_SUCCESS: [tokens: TokenSet];
  /** The service refused the refresh token: the session is over. */
  TOKENS_REFRESH_FAILURE: [];
}

export const EVENTS: { readonly [Name in keyof CoreEvents]: Name } = {
  LOGIN: 'LOGIN',
  LOGOUT: 'LOGOUT',
  CONNECTED_XMPP: 'CONNECTED_XMPP',
  DISCONNECTED_XMPP: 'DISCONNECTED_XMPP',
  RECONNECTING_XMPP: 'RECONNECTING_XMPP',
  RECONNECT_SUCCESS_XMPP: 'RECONNECT_SUCCESS_XMPP',
  RECONNECT_FAILURE_XMPP: 'RECONNECT_FAILURE_XMPP',
  CONNECTION_ERROR_XMPP: 'CONNECTION_ERROR_XMPP',
  TOKENS_REFRESH_SUCCESS: 'TOKENS_REFRESH_SUCCESS',
  TOKENS_REFRESH_FAILURE: 'TOKENS_REFRESH_FAILURE',
};

type Handler<Name extends keyof CoreEvents> = (...payload: CoreEvents[Name]) => void;

export interface EventsHub {
  readonly EVENTS: typeof EVENTS;
  on<Name extends keyof CoreEvents>(event: Name, handler: Handler<Name>): void;
  on<Name extends keyof CoreEvents>(event: Name, group: string, handler: Handler<Name>): void;
  /** The handlers have run when this returns. */
  emit<Name extends keyof CoreEvents>(event: Name, ...payload: CoreEvents[Name]): void;
  /** Drops all handlers of that group. */
  releaseGroup(group: string): void;
}
