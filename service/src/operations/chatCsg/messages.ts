/*
 * Reads messages of customer conversations: by label, from one or several conversations, from all
 * those with one customer, or a single one by its archive id. The forms of the query are told
 * apart by their keys. Apart from labels, each form is first turned into conversations found for
 * the caller, and only then is the archive read.
 */
import * as v from 'valibot';
import { type ArchiveRow, archivePage, archiveRecord } from '../../messaging/archive.ts';
import { type Conversation, conversationFor, maySee } from '../../messaging/conversations.ts';
import { messagesWithLabels } from '../../messaging/labelled.ts';
import { address, archiveId, id, list, optional, unused } from '../arguments.ts';
import { limit } from '../chat/archive.ts';
import { forUser, type Handlers } from '../operation.ts';
import { checkTeam } from './lists.ts';

/**
 * The paging values stay in the query, which is handed to `archivePage` whole.
 */
const range = { limit, before: optional(archiveId), after: optional(archiveId), csg_id: unused };

export const csgMessages: Handlers<'chatCSG'> = {
  getMessages: forUser(
    [
      v.union([
        v.object({ conv_id: id, ...range }),
        v.object({ team_jid: address, conv_ids: list(id), ...range }),
        v.object({ team_jid: address, participant_jid: address, ...range }),
        v.object({ labelIds: list(id) }),
      ]),
    ],
    ({ site, caller }, query) => {
      if ('labelIds' in query) {
        return messagesWithLabels(site, caller.jid, 'customers', query.labelIds);
      }
      if ('conv_id' in query) {
        return archivePage(site, [conversationFor(site, caller.jid, query.conv_id)], query);
      }
      // Only the two remaining forms have a `team_jid`, so this check can't move further up.
      checkTeam(caller, query.team_jid);
      if ('conv_ids' in query) {
        const conversations = query.conv_ids.map((one) => conversationFor(site, caller.jid, one));
        return archivePage(site, conversations, query);
      }
      // Finds open and closed cases alike, but only those of the caller's account: the same
      // customer address could occur in another one.
      const ofCustomer = site.db.all<Conversation>(
        'SELECT conversations.* FROM conversations JOIN csg_conversations USING (id) WHERE customer = ? AND account_id = ?',
        query.participant_jid,
        caller.accountId,
      );
      // Cases the caller may not see are left out without a word, so the others can still be read.
      const visible = ofCustomer.filter((one) => maySee(site, caller.jid, one));
      return archivePage(site, visible, query);
    },
  ),

  getCsgMessageByArchiveId: forUser(
    [v.object({ conv_id: id, archive_id: archiveId, csg_id: unused })],
    ({ site, caller }, { conv_id, archive_id }) => {
      const conversation = conversationFor(site, caller.jid, conv_id);
      // The condition on the conversation ties the message to the one just looked up. An archive
      // id from any other conversation finds no row.
      const row = site.db.one<ArchiveRow>(
        'SELECT * FROM archive WHERE id = ? AND conversation_id = ?',
        archive_id,
        conversation.id,
      );
      // When no row is found, the caller gets an empty result and no refusal.
      return row && archiveRecord(conversation, row);
    },
  ),
};
