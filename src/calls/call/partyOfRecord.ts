/*
 * Turns a call record into the options that describe the other side of the call, choosing by
 * `participant_type`. The jid is derived differently in each case, since the record's
 * `participant_id` isn't always an address.
 */
import type { CallRecord, ChatClient } from 'core-client';
import { getConferenceJidFromSipToken } from '../../app/addresses/jidUtils';
import { CALL_RECIPIENT_TYPES } from '../callConstants';
import type { CallOptions } from './Call';

/** Reads the other side of a call from the service's record. */
export function partyOfRecord(record: CallRecord, chat: ChatClient): CallOptions {
  const { participant_type, participant_id, group_conversation_id } = record;
  switch (participant_type) {
    case 'conference':
      return {
        type: CALL_RECIPIENT_TYPES.CONFERENCE,
        jid: getConferenceJidFromSipToken(participant_id),
        groupConversationId: group_conversation_id,
      };
    case 'phonenumber':
      // The id is a plain number here, so the chat client makes the jid.
      return { type: CALL_RECIPIENT_TYPES.NUMBER, jid: chat.getPhoneNumberJid(participant_id) };
    default:
      // No `type` is set here: the id serves as the jid unchanged.
      return { jid: participant_id };
  }
}
