/*
 * Reads stored messages: a page of one conversation, a page across several, or a single message by
 * its archive id. Each path resolves the conversation for the calling user before any message is
 * returned. Ordinary conversations go through archivePage, while notices are read as raw rows and
 * converted here.
 */
import type { ArchiveRecord } from 'core-client';
import * as v from 'valibot';
import { isRoom } from '../../messaging/addresses.ts';
import { type ArchiveRow, archivePage, archiveRecord, archiveRows } from '../../messaging/archive.ts';
import { conversationFor, findConversationAt } from '../../messaging/conversations.ts';
import { noticeRecord } from '../../messaging/notices.ts';
import { notFound } from '../../refusal.ts';
import { address, archiveId, id, list, optional, unused } from '../arguments.ts';
import { forSession, type Handlers } from '../operation.ts';

/** -1 = all after the cursor. */
export const limit = v.pipe(v.number(), v.integer(), v.minValue(-1), v.maxValue(1000));

export const archive: Handlers<'chat'> = {
  getMessages: forSession(
    [address, unused, limit, optional(archiveId), optional(archiveId)],
    ({ site, caller }, conversationAddress, _isGroup, size, before, after) => {
      const conversation = findConversationAt(site, caller.jid, conversationAddress);
      if (!conversation) {
        // A room must exist to be read, so a missing one is an error; a missing one-to-one chat is
        // just empty.
        if (isRoom(conversationAddress)) {
          throw notFound('conversation');
        }
        // Two people who haven't written to each other yet have no messages.
        return { resultsExploited: true, messages: [] };
      }
      const range = { limit: size, before, after };
      if (conversation.kind !== 'notices') {
        return archivePage(site, [conversation], range);
      }
      const { messages, resultsExploited } = archiveRows(site, [conversation.id], range);
      // Filtering happens after the page was read, so a page of 20 rows with 3 of another kind
      // yields 17 notices. resultsExploited still describes the rows as read.
      const notices = messages.filter(({ kind }) => kind === 'message').map(noticeRecord);
      return { resultsExploited, messages: notices as unknown as ArchiveRecord[] };
    },
  ),

  getMergedMessages: forSession(
    [v.object({ conv_ids: list(id), limit, before: optional(archiveId), after: optional(archiveId) })],
    ({ site, caller }, { conv_ids, ...range }) =>
      archivePage(
        site,
        conv_ids.map((conversationId) => conversationFor(site, caller.jid, conversationId)),
        range,
      ),
  ),

  getMessageByArchiveId: forSession(
    [v.object({ archiveId, convJid: address, isGroup: unused })],
    ({ site, caller }, { archiveId: wanted, convJid }) => {
      const row = site.db.one<ArchiveRow>('SELECT * FROM archive WHERE id = ?', wanted);
      if (!row) {
        return undefined;
      }
      const conversation = findConversationAt(site, caller.jid, convJid);
      // The row was fetched by id alone, so it is returned only if it lies in the conversation the
      // caller can find at that address. A mismatch looks the same as an unknown id.
      return conversation?.id === row.conversation_id ? archiveRecord(conversation, row) : undefined;
    },
  ),
};
