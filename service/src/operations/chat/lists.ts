/*
 * Builds the user's conversation lists and recent calls, and closes or reopens entries in them.
 * Closing is a mark on the user's own view, so other participants keep theirs. Several
 * conversations can share a merge view, which is shown, closed and reopened as one. After each
 * change the user's open connections are told, so that all their devices agree.
 */
import type { Addr, ArchiveId, Id, MessageData } from 'core-client';
import * as v from 'valibot';
import type { Connection } from '../../connections.ts';
import { timeOf } from '../../messaging/archiveIds.ts';
import { conversationList } from '../../messaging/conversationList.ts';
import {
  type Conversation,
  changeView,
  conversationById,
  conversationFor,
  findConversationAt,
  peopleIn,
  viewOf,
} from '../../messaging/conversations.ts';
import { conversationItem } from '../../messaging/items.ts';
import { notFound } from '../../refusal.ts';
import type { Site } from '../../site.ts';
import { address, id, optional, text, unused } from '../arguments.ts';
import { forSession, type Handlers } from '../operation.ts';

/** More than any screen shows. */
const recentCalls = 50;

/**
 * Filters by the viewer's jid as well as the merge view id, so an id belonging to somebody else's
 * views finds nothing. The most recently changed conversation comes first.
 */
function inMergeView(site: Site, viewer: Addr, mergeViewId: Id): Conversation[] {
  return site.db.all<Conversation>(
    `SELECT conversations.* FROM views JOIN conversations ON conversations.id = views.conversation_id
     WHERE views.merge_view_id = ? AND views.jid = ? ORDER BY changed DESC`,
    mergeViewId,
    viewer,
  );
}

/**
 * Like inMergeView, but an empty result is an error, so closing or reopening an unknown id doesn't
 * pass silently.
 */
function ownMergeView(site: Site, viewer: Addr, mergeViewId: Id): Conversation[] {
  const conversations = inMergeView(site, viewer, mergeViewId);
  if (!conversations.length) {
    throw notFound('conversation');
  }
  return conversations;
}

/** Archives a conversation for this user only. */
function close(site: Site, connection: Connection, conversation: Conversation): void {
  const { jid } = connection.caller!;
  changeView(site, jid, conversation.id, { closed_at: site.now() });
  // Goes to every connection of the user, including the one that closed it; the full address tells
  // the app which device did it.
  site.connections.tell(site.connections.of([jid]), 'kv:closed', {
    conv_id: conversation.id,
    from_user_full_jid: connection.fullAddress.full,
  });
}

export const lists: Handlers<'chat'> = {
  getMergeViews: forSession(
    [v.optional(v.object({ after: optional(text), jid: optional(address), include_closed: unused }), {})],
    ({ site, caller }, { after, jid }) => {
      if (!jid) {
        return conversationList(site, caller.jid, after);
      }
      const conversation = findConversationAt(site, caller.jid, jid);
      const mergeView = conversation && viewOf(site, caller.jid, conversation.id).merge_view_id;
      // Three cases: the whole merge view, the single conversation when it belongs to none, or
      // nothing when no conversation exists at that address.
      const found = mergeView ? inMergeView(site, caller.jid, mergeView) : conversation ? [conversation] : [];
      return {
        items: found.map((one) => conversationItem(site, one, caller.jid)),
        rsm: { count: conversation ? 1 : 0 },
      };
    },
  ),

  getConversations: forSession([optional(text)], ({ site, caller }, after) =>
    conversationList(site, caller.jid, after),
  ),

  getConversationById: forSession([id], ({ site, caller }, conversationId) => {
    const conversation = conversationById(site, conversationId);
    // Other kinds, such as 'csg', are answered as if they didn't exist.
    const isListed = conversation && ['chat', 'group', 'notices'].includes(conversation.kind);
    // The conversation was fetched by id alone, so membership is checked here. The app gets
    // undefined and not an error.
    if (!isListed || !peopleIn(site, conversation).includes(caller.jid)) {
      return undefined;
    }
    return conversationItem(site, conversation, caller.jid);
  }),

  getRecentCalls: forSession([], ({ site, caller }) =>
    site.db
      .all<{ id: ArchiveId; data: string }>(
        `SELECT archive.id, data FROM archive JOIN conversations ON conversations.id = conversation_id
         WHERE channel = 'call' AND conversations.kind <> 'group'
           AND ? IN (json_extract(data, '$.from_jid'), json_extract(data, '$.to_jid'))
         ORDER BY archive.id DESC LIMIT ?`,
        caller.jid,
        recentCalls,
      )
      .map((row) => {
        // A side without a jid, such as an outside phone, becomes an empty address, and the number
        // in data identifies it.
        const { from_jid = '', to_jid = '', from_number, to_number }: MessageData = JSON.parse(row.data);
        // The time of the call isn't read from its data but derived from the archive id.
        return {
          to: { bare: to_jid },
          from: { bare: from_jid },
          data: { from_number, to_number, call_timestamp: timeOf(row.id) },
        };
      }),
  ),

  closeConversation: forSession([id], ({ site, caller, connection }, conversationId) => {
    close(site, connection, conversationFor(site, caller.jid, conversationId));
  }),

  closeMergeView: forSession([id], ({ site, caller, connection }, mergeViewId) => {
    // Each conversation sends its own 'kv:closed', so a view of three causes three events.
    for (const conversation of ownMergeView(site, caller.jid, mergeViewId)) {
      close(site, connection, conversation);
    }
  }),

  reopenMergeView: forSession([id], ({ site, caller }, mergeViewId) => {
    const conversations = ownMergeView(site, caller.jid, mergeViewId);
    for (const conversation of conversations) {
      changeView(site, caller.jid, conversation.id, { closed_at: null });
    }
    // Sent once, after the loop, so every item is built from a view that is already reopened.
    site.connections.tell(
      site.connections.of([caller.jid]),
      'kv:merge-view-modified',
      conversations.map((conversation) => conversationItem(site, conversation, caller.jid)),
    );
  }),
};
