import type { Addr, Id, OrOther } from './values.ts';

/** Names a conference; begins with "CR". */
export type SipToken = string;

export interface CallRecord {
  call_id: Id;
  participant_type: OrOther<'conference' | 'phonenumber'>;
  /** Conference token, number, or address of the other party. */
  participant_id: SipToken | string | Addr;
  /** Of a conference. */
  group_conversation_id?: Id;
  call_state: OrOther<'active'>;
  /** Unix seconds. */
  call_connect_timestamp?: number;
  call_recording: OrOther<'YES'>;
  /** As the `cid` of a media session, with "^" for each blank. */
  cid?: string;
  collect_feedback: OrOther<'yes'>;
  call_mode?: 'normal' | 'call-thru' | 'callback';
  calling_number: string;
}

export interface ConferenceMember {
  /** Address or number. */
  conf_participant_id: string;
  /** Any other type is a member. */
  conf_participant_type: OrOther<'phonenumber' | 'participant'>;
  admin_mute: OrOther<'yes'>;
  participant_mute: OrOther<'yes'>;
}

export interface CallInvitee {
  participant_type: 'user jid' | 'participant jid' | 'phone number';
  /** Address or number. */
  participantid: string;
}

export interface ConferenceMute {
  sipToken: SipToken;
  conversationId: Id;
  confParticipantId: string;
}

export interface AccessNumber {
  /** 3 letters. */
  country: string;
  display_number: string;
  number: string;
  default: boolean;
  city: string;
  country_name: string;
}

export interface FeedbackQuestions {
  list: { option_number: string; option_type: 'boolean' | 'string'; option_value: string }[];
  optionsetversion: string;
}

export interface FeedbackRecord {
  user_id: Id;
  call_identifier: Id;
  calling_number: string;
  called_number: string;
  call_type: string;
  client_type: string;
  /** A number on Android. */
  os_version: string | number;
  client_version: string;
  call_timestamp: string;
  optionset_version: string;
  /** Numbers joined by ",". */
  selected_options: string;
  values: { option_number: string; option_value: string }[];
}

/** Calls are named by the `sid` of their media session. */
export interface CallService {
  /** Without a call id: all of the user's ongoing calls. */
  getCallsList(callId?: Id): Promise<CallRecord[]>;
  hold(callId: Id): Promise<void>;
  resume(callId: Id): Promise<void>;
  disconnect(callId: Id): Promise<void>;
  /** `destination`: a member's address, a group's `csg_id`, a contact's id or a number. */
  transfer(callId: Id, destination: string): Promise<void>;
  redirect(callId: Id, destination: 'voicemail'): Promise<void>;
  manageRecordTheCall(callId: Id, action: 'start'): Promise<void>;

  startGroupCall(call: {
    userid: Id;
    conversationid: Id;
    participant?: CallInvitee[];
  }): Promise<{ sip_token: SipToken }>;
  /** Without participants no conference is running. */
  getGroupCallInfo(conversationId: Id): Promise<{ participants?: ConferenceMember[]; sip_token?: SipToken }>;
  getGroupCallJoinInstructions(
    token: SipToken,
  ): Promise<{ display_number: string; country_code: string; pin: string }>;
  muteGroupCallParticipant(participant: ConferenceMute): Promise<void>;
  unmuteGroupCallParticipant(participant: ConferenceMute): Promise<void>;

  /** `firstParty`: own number or own address. `destination`: a number or a greeting's `record_path`. */
  makeCallBackCall(firstParty: string, destination: string): Promise<void>;
  makeCallThruCall(ownNumber: string, destination: string): Promise<void>;
  getCallThruAccessNumbers(): Promise<AccessNumber[]>;
  /** Per minute, in the order asked; of a prefix the last one counts. */
  prices(query: { numbers: string[] } | { prefix: string }): Promise<{ currency: string; prices: number[] }>;

  /** `expires_at`: ISO 8601 or milliseconds. */
  getCallFile(file: {
    id: Id;
    type: 'voicemail' | 'call_recording';
  }): Promise<{ url: string; expires_at: string | number }>;
  /** `language`: 3 letters. */
  getFeedbackQuestions(language: string): Promise<FeedbackQuestions>;
  addFeedback(feedback: FeedbackRecord): Promise<void>;
}
