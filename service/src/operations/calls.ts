/*
 * Answers questions about calls with empty lists, and turns a file that belongs to one of the
 * caller's conversations into a link that expires.
 */
import * as v from 'valibot';
import { fileAddress, fileById } from '../files/files.ts';
import { conversationFor } from '../messaging/conversations.ts';
import { notFound } from '../refusal.ts';
import { id, optional } from './arguments.ts';
import { forSession, type Handlers } from './operation.ts';

const linkMilliseconds = 10 * 60_000;

export const calls: Handlers<'Call'> = {
  /** No calls can be made yet, so none is ever going on. */
  getCallsList: forSession([optional(id)], () => []),

  getGroupCallInfo: forSession([id], ({ site, caller }, conversationId) => {
    // Still looks up the conversation for this caller, although the answer is the same empty list
    // each time.
    conversationFor(site, caller.jid, conversationId);
    return { participants: [] };
  }),

  getCallFile: forSession([v.object({ id })], ({ site, caller, connection }, { id: fileId }) => {
    const file = fileById(site, fileId);
    if (!file?.conversation_id) throw notFound('recording');
    conversationFor(site, caller.jid, file.conversation_id);
    // The same moment goes into the link and the reply, ten minutes from now.
    const expires_at = site.now() + linkMilliseconds;
    return { url: fileAddress(site, connection.filesAddress, file, expires_at), expires_at };
  }),
};
