/*
 * Turns a call record from the service into a model and derives from it the line of text and the
 * file to play. Deserializing lays the nested call details over the outer record, and the getters
 * then work on the merged fields together with the signed-in user and the conversation stores. The
 * playable file is not part of the record: it is fetched on demand, kept on the model and replaced
 * once it has expired.
 */
import type { CallLog as CallLogRecord, MessageData } from 'core-client';
import { action } from 'mobx';
import { intl } from '../../app/language/intl';
import { upperFirst } from '../../app/language/upperFirst';
import { getCoreClient } from '../../app/session/coreClient';
import { saved, savedModel } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../conversations/Conversation';
import type { CsgConversation } from '../conversations/CsgConversation';
import { CallFile } from './CallFile';
import { callLogMessages } from './texts';

export const CALL_LOG_TYPES = ['CALL_LOG', 'CALL_RECORDING_LOG', 'VOICEMAIL_LOG'] as const;
/**
 * The names are bound by position, so a change of order in the array must be repeated here. The
 * same holds for the call types below.
 */
export const [CALL_LOG, CALL_RECORDING_LOG, VOICEMAIL_LOG] = CALL_LOG_TYPES;
export type CallLogType = (typeof CALL_LOG_TYPES)[number];

export const CALL_TYPE = ['INCOMING', 'OUTGOING', 'MISSED'] as const;
export const [CALL_TYPE_INCOMING, CALL_TYPE_OUTGOING, CALL_TYPE_MISSED] = CALL_TYPE;
export type CallType = (typeof CALL_TYPE)[number];

interface ConversationData {
  type?: string;
  id?: string;
  jid?: string;
}

/** A call, a recorded call or a voicemail, as a line of its conversation. */
export class CallLog extends StoreAwareModel {
  @saved accessor callId: string | undefined;
  /** Seconds. */
  @saved accessor callDuration = 0;
  /**
   * The number at the far end: to_number for an outgoing call, otherwise from_number.
   */
  @saved accessor otherPhoneNumber: string | undefined;
  @saved accessor toJID: string | undefined;
  @saved accessor fromJID: string | undefined;
  /** Of the file of a recording or voicemail. */
  @saved accessor recordingId = '';
  @saved accessor callType: CallType | undefined;
  @saved accessor type: CallLogType | undefined;
  @saved accessor conversationData: ConversationData | undefined;
  /**
   * Undefined until getCallFileUrl has fetched it.
   */
  @savedModel(() => CallFile) accessor callFile: CallFile | undefined;

  static deserialize(call: {
    data: MessageData;
    type?: CallLogType;
    conversationData?: ConversationData;
  }): CallLog {
    const log = new CallLog();
    log.type = call.type ?? CALL_LOG;
    log.conversationData = call.conversationData;
    // The outer record goes first so that the details can override it: 'outer' becomes 'inner'
    // when call_log holds that call_id. Of a list, the first entry counts; an empty list leaves
    // the outer values standing.
    CallLog.assignCallLogData(log, call.data);
    const inner = call.data.call_log;
    const details = Array.isArray(inner) ? inner[0] : inner;
    if (details) {
      CallLog.assignCallLogData(log, details);
    }
    return log;
  }

  /** Takes over what the record has and leaves the rest. */
  static assignCallLogData(log: CallLog, record: CallLogRecord = {}): void {
    // Zero and empty text count as present, so a duration of 0 does replace an earlier one.
    const has = (key: keyof CallLogRecord) => record[key] !== undefined && record[key] !== null;
    if (has('call_id')) {
      log.callId = record.call_id;
    }
    if (has('call_duration')) {
      // Fractions are cut off, 12.7 giving 12, and text that is no number gives 0.
      log.callDuration = Number.parseInt(String(record.call_duration), 10) || 0;
    }
    if (has('call_recording_id') || has('voice_mail_id')) {
      // An empty recording id must fall through to the voicemail id, which `??` would not do.
      log.recordingId = record.call_recording_id || record.voice_mail_id || '';
    }
    if (has('log_type')) {
      log.callType = record.log_type;
    }
    if (has('from_jid')) {
      log.fromJID = record.from_jid;
      log.toJID = record.to_jid;
    }
    if (has('to_number') || has('from_number')) {
      // isOutgoingCall reads fromJID, so the sender has to be assigned before this step. A nested
      // record without from_jid is judged by the sender taken from the outer one.
      log.otherPhoneNumber = log.isOutgoingCall ? record.to_number : record.from_number;
    }
  }

  get isDetailedCallLog(): boolean {
    return this.type === CALL_LOG;
  }

  get isCallRecording(): boolean {
    return this.type === CALL_RECORDING_LOG;
  }

  get isVoiceMail(): boolean {
    return this.type === VOICEMAIL_LOG;
  }

  get isOutgoingCall(): boolean {
    return this.fromJID === this.stores.userStore.jid;
  }

  get isIncomingCall(): boolean {
    // Not the opposite of isOutgoingCall: this reads the call type, the other compares the sender
    // with the user. A call from somebody else without a log_type is neither.
    return this.callType === CALL_TYPE_INCOMING;
  }

  get isMissedCall(): boolean {
    return this.callType === CALL_TYPE_MISSED;
  }

  get hasValidCallFile(): boolean {
    // The answer changes as time passes, because isExpired compares with the current time.
    return !!this.callFile && !this.callFile.isExpired;
  }

  /** Ids are looked up in both stores: what kind of conversation it is, its own type doesn't tell. */
  get relatedConversation(): Conversation | CsgConversation | undefined {
    const { conversationsStore, csgConversationsStore } = this.stores;
    const { type, id = '', jid = '' } = this.conversationData ?? {};
    // An id takes precedence, and the JID is tried here when there is no id. For 'csg' this store
    // is skipped, so a match in it can't hide the csg conversation.
    const regular =
      type === 'csg'
        ? undefined
        : id
          ? conversationsStore.getConversationById(id)
          : conversationsStore.getConversationByJid(jid);
    return (
      regular ??
      csgConversationsStore.getConversationById(id) ??
      csgConversationsStore.getConversationByJid(jid)
    );
  }

  get callLogMainText(): string {
    // Comes before the question of direction, so a missed call shows no name.
    if (this.isMissedCall) {
      return intl.formatMessage(callLogMessages.missedCall);
    }
    const name = this.relatedConversation?.name ?? '';
    if (this.isOutgoingCall) {
      return intl.formatMessage(callLogMessages.youCalled, { name });
    }
    // This sentence begins with the name, which may be in lower case: 'the team' becomes 'The team
    // called you'.
    return upperFirst(intl.formatMessage(callLogMessages.someoneCalled, { name }));
  }

  /** The file to play, with an address that still holds. */
  async getCallFileUrl(): Promise<CallFile> {
    if (this.callFile && this.hasValidCallFile) {
      return this.callFile;
    }
    const client = await getCoreClient();
    // A failed request rejects before anything is assigned, so the previous callFile stays and the
    // next call tries again.
    const file = await client.Call.getCallFile({
      id: this.recordingId,
      type: this.isVoiceMail ? 'voicemail' : 'call_recording',
    });
    return this.setCallFile(CallFile.deserialize(file));
  }

  /**
   * MobX actions don't reach past an await, so the assignment after the request needs an action of
   * its own.
   */
  @action
  private setCallFile(file: CallFile): CallFile {
    this.callFile = file;
    return file;
  }
}
