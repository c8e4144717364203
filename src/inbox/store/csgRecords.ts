/*
 * Turns the service's records of customer conversations into the app's models, and tells whether a
 * record brings anything new to a conversation that is already held. Building and comparing derive
 * the address and the csg id through the same helpers, so a held value and a fresh record can be
 * compared directly. A caller can ask isUpToDate first and build with csgConversationOf only when
 * it says no. Notes take their own path through notesOf and readNotes, and a change in them
 * doesn't make a conversation outdated.
 */
import type { CsgConv, Id, ItemMessage, SubConversation } from 'core-client';
import { type PersistedJid, parseJid } from '../../app/addresses/persistedJid';
import { CSG_ID_PREFIX } from '../../app/appConstants';
import { readRecords } from '../../app/records/readRecords';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { Conversation } from '../../messaging/conversations/Conversation';
import { CsgConversation, type SeenCase } from '../../messaging/conversations/CsgConversation';
import { ConversationKind } from '../../messaging/conversations/conversationKind';
import { getReceivedMessage } from '../../messaging/conversations/receivedMessage';
import { endsIn, endsOf } from '../../messaging/conversations/SeenEnd';
import type { MessageHome } from '../../messaging/messages/messageOfRecord';

/** What the app has to know of a customer's conversation beside the service's record. */
export interface BesideRecord {
  /**
   * Undefined counts as not muted when a held conversation is compared.
   */
  muted: boolean | undefined;
  isFromInboxesQuery: boolean;
}

export function jidOf({ id, host }: CsgConv): PersistedJid {
  return parseJid(`${id}@${host}`);
}

/**
 * The held conversation keeps the id without its prefix, so a comparison has to strip the record's
 * id in the same way.
 */
function csgIdOf({ csg_id }: CsgConv): Id {
  return csg_id.replace(CSG_ID_PREFIX, '');
}

export function participantIdOf({ with: address }: CsgConv): Id {
  return parseJid(address).local;
}

/** Where the messages of the record's conversation stand. */
export function homeOf(record: CsgConv): MessageHome {
  return { id: record.id, jid: jidOf(record), type: record.type, csgId: csgIdOf(record) };
}

/**
 * What stands beside the record is spread last, so it would win over a record field of the same
 * name. A person is looked up only when the record names one; otherwise the field stays undefined.
 */
export function csgConversationOf(record: CsgConv, beside: BesideRecord): CsgConversation {
  const { id, assigned, suggested, closed_at } = record;
  const { peopleStore } = StoreAwareModel.stores;
  const jid = jidOf(record);
  const csgId = csgIdOf(record);
  // The first message lies one level deeper in the record than the last one, hence the two
  // different paths in the calls below.
  const receive = (message: ItemMessage | undefined) =>
    getReceivedMessage({ convId: id, convJid: jid.bare, csgId, convType: ConversationKind.CSG, message });
  return CsgConversation.deserialize({
    id,
    jid,
    csgId,
    participantId: participantIdOf(record),
    assignedPerson: assigned ? peopleStore.getPersonByJid(assigned) : undefined,
    suggestedPerson: suggested ? peopleStore.getPersonByJid(suggested) : undefined,
    suggestTtl: record.suggest_ttl,
    firstMessage: receive(record.first_message?.message),
    lastMessage: receive(record.message),
    createdAt: record.created_at.getTime(),
    createdAtRaw: record.created_at_raw,
    closedAt: closed_at ? closed_at.getTime() : undefined,
    unreadMessagesCount: record.unread_count,
    totalMessagesCount: record.total_messages,
    pinned: record.pinned,
    labels: record.labels,
    type: record.type,
    channel: record.channel,
    ...beside,
  });
}

/**
 * Entries of the notes are put in after those of the record, so a note's end wins if both have the
 * same key. Notes with suggested answers are left out.
 */
export function seenIn(record: CsgConv): SeenCase {
  const { assigned, closed_at, suggested } = record;
  const notes = notesOf(record).filter((note) => !note.isConvWithSuggestedAnswers);
  const ends = new Map([...endsIn([record]), ...endsOf(notes)]);
  return { assigned, suggested, isClosed: !!closed_at, ends };
}

/**
 * For fields that alone never make a held conversation outdated.
 */
const always = () => true;

/** Whether a field tells nothing new. Each has its line, so that a new one can't be forgotten. */
const IS_KNOWN: {
  /**
   * Required makes optional fields of the record need a line as well; without one this doesn't
   * compile.
   */
  [Field in keyof Required<CsgConv>]: (held: CsgConversation, record: CsgConv) => boolean;
} = {
  id: always,
  host: always,
  with: always,
  created_at: always,
  created_at_raw: always,
  // Notes are taken in apart.
  sub_convs: always,
  // The time that the user has for the offer runs on, and the record has the rest of it.
  suggest_ttl: (_, record) => !record.suggested,
  // Together with the line above, an offer on either side counts as news, even when both name the
  // same person: the rest of its time has to be read from the new record.
  suggested: (held) => !held.suggestedPerson,
  // A missing person and a missing address both become '', so unassigned on both sides is no news.
  assigned: (held, record) => (held.assignedPerson?.jid ?? '') === (record.assigned ?? ''),
  // Without a message on either side both ids are undefined, and that counts as equal.
  message: (held, record) => held.lastRegularMessage?.messageId === record.message?.id,
  first_message: (held, record) => held.firstMessage?.messageId === record.first_message?.message.id,
  // The record may leave out a count, which then means 0.
  unread_count: (held, record) => held.unreadMessagesCount === (record.unread_count ?? 0),
  total_messages: (held, record) => held.totalMessagesCount === (record.total_messages ?? 0),
  pinned: (held, record) => held.isPinned === record.pinned,
  // Order matters: held ids 1 and 2 match '1,2', while '2,1' counts as news and leads to a rebuild
  // at worst.
  labels: (held, record) => held.selectedLabelIds.join(',') === (record.labels ?? ''),
  // Open is 0 on both sides, whether the held value is undefined or 0. Dates are compared by their
  // milliseconds, since two Date objects are never identical.
  closed_at: (held, record) => (held.closedAt || 0) === (record.closed_at ? record.closed_at.getTime() : 0),
  type: (held, record) => held.type === record.type,
  channel: (held, record) => held.channel === record.channel,
  csg_id: (held, record) => held.csgId === csgIdOf(record),
};
const CHECKS = Object.values(IS_KNOWN);

/**
 * Whether the record tells nothing new of a held conversation. Of thousands that are loaded anew few have changed,
 * and the others need neither be built nor drawn again.
 */
export function isUpToDate(held: CsgConversation, record: CsgConv, beside: BesideRecord): boolean {
  // A manually downloaded conversation is never up to date, so a record always replaces it. The
  // cheap flags come first, and the field checks stop at the first one that finds news.
  return (
    !held.manuallyDownloaded &&
    held.muted === (beside.muted ?? false) &&
    held.isFromInboxesQuery === beside.isFromInboxesQuery &&
    CHECKS.every((isKnown) => isKnown(held, record))
  );
}

export function notesOf(record: CsgConv): Conversation[] {
  return readNotes(record.sub_convs, record.id, jidOf(record));
}

/**
 * Takes the parent's id and address separately, so notes can also be read without the whole record
 * of their parent.
 */
export function readNotes(
  records: readonly SubConversation[],
  parentConversationId: Id,
  parentConversationJid: PersistedJid,
): Conversation[] {
  return readRecords(records, (subConv) =>
    Conversation.deserializeSubConversation({
      parentConversationId,
      parentConversationJid,
      subConv,
      type: 'note',
    }),
  );
}
