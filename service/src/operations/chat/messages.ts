/*
 * Sends chat messages and SMS, and records what has been read or renamed. Both sending operations
 * first find the conversation, deliver to the outside if needed, and then hand over to send, which
 * checks permission, opens a chat if there is none and posts. Message ids come from the app, and
 * outside delivery is skipped for an id already stored, so a repeated request doesn't reach the
 * recipient twice. The remaining operations resolve the conversation or notice for the caller and
 * change its state.
 */
import type { Addr } from 'core-client';
import * as v from 'valibot';
import { addressesOfFiles } from '../../files/files.ts';
import { sendSms, smsNumberOf } from '../../letters.ts';
import { numberAddress } from '../../messaging/addresses.ts';
import { messageIn } from '../../messaging/archive.ts';
import {
  type Conversation,
  caseOf,
  chatBetween,
  conversationAt,
  conversationById,
  conversationFor,
  findConversationAt,
  openChat,
} from '../../messaging/conversations.ts';
import { conversationItem } from '../../messaging/items.ts';
import { settleMergeViews } from '../../messaging/mergeViews.ts';
import { markNoticeRead } from '../../messaging/notices.ts';
import { sendOutside } from '../../messaging/outside.ts';
import { changeMetadata, markDisplayed, type NewMessage, post } from '../../messaging/posting.ts';
import { shownNumbers } from '../../people/callSettings.ts';
import { canWriteTo, reachedAt } from '../../people/people.ts';
import { e164 } from '../../people/reachable.ts';
import { notFound, Refusal } from '../../refusal.ts';
import type { Caller } from '../../sessions/sessions.ts';
import type { Site } from '../../site.ts';
import { address, archiveId, id, longText, optional, text, unused } from '../arguments.ts';
import { type CallerRequest, forSession, forUser, type Handlers } from '../operation.ts';
import { references } from './references.ts';

/**
 * Shared by both sending operations; the SMS one spreads these entries and adds fromNumber.
 * References default to an empty list, so later code needn't check for undefined.
 */
const message = v.object({
  id,
  conv_id: optional(id),
  to: text,
  body: longText,
  references: v.optional(references, []),
  data: optional(v.object({ parent_message_from: optional(text) })),
  type: unused,
  acknowledgedStatus: unused,
});

/** Posts a message to a conversation, or to somebody with whom a new one-to-one conversation is started. */
function send(request: CallerRequest, known: Conversation | undefined, to: Addr, content: NewMessage): void {
  const { site, connection, caller } = request;
  // The address given may lead to a different one, and the chat is opened with the address found
  // here.
  const partner = reachedAt(site, to);
  if (known?.kind === 'notices') {
    throw new Refusal('Nobody can write here.', 403);
  }
  // Permission matters only for a new chat; an existing conversation was already resolved for the
  // caller. A person who can't be written to looks the same as one who doesn't exist.
  if (!known && !canWriteTo(site, caller, partner)) {
    throw notFound('person');
  }
  // Opened only after the checks, so a refused message leaves no empty chat behind.
  const conversation = known ?? openChat(site, caller.accountId, caller.jid, partner);
  post(site, conversation, content, connection);
  // Only a new chat can change how conversations are grouped, and it does so for both people.
  if (!known) {
    for (const jid of [caller.jid, partner]) {
      settleMergeViews(site, jid);
    }
  }
  // The app wrote to an address that led elsewhere, so this one connection is told which
  // conversation the message landed in.
  if (partner !== to && conversation.kind === 'chat') {
    const item = conversationItem(site, conversation, caller.jid);
    site.connections.tell([connection], 'kv:merge-view-modified', [item]);
  }
}

/** Security: the sender's number has to be one of the user's own. */
function senderNumber(site: Site, caller: Caller, wanted: string): string {
  // 'automatic' stands for the account's number. Any other value must, once normalised, be that
  // number or one of those the user may show.
  const company = smsNumberOf(site, caller.accountId);
  if (wanted === 'automatic') {
    return company;
  }
  const number = e164(wanted);
  const allowed = [company, ...shownNumbers(site, { id: caller.id, account_id: caller.accountId })];
  if (!number || !allowed.includes(number)) {
    throw new Refusal('This is none of your numbers.', 403);
  }
  return number;
}

export const messages: Handlers<'chat'> = {
  sendMessage: forSession([message], (request, { id: messageId, conv_id, to, ...content }) => {
    const { site, caller, connection } = request;
    // One that is gone has become part of another with the same person.
    const known =
      conv_id && conversationById(site, conv_id)
        ? conversationFor(site, caller.jid, conv_id)
        : findConversationAt(site, caller.jid, to);
    // Only a 'csg' conversation has a case, and with it an outside recipient; for others the
    // channel below stays undefined.
    const customerCase = known?.kind === 'csg' ? caseOf(site, known.id) : undefined;
    // A stored id means this is a repeat: nothing goes outside again, but send still runs.
    if (customerCase && !messageIn(site, customerCase.id, messageId)) {
      // Recipients without the app get a file as a link.
      const files = addressesOfFiles(site, connection.filesAddress, customerCase.id, content.references);
      // Two files give two links on separate lines, sent in place of the body. Without files the
      // join is empty and the body is used.
      sendOutside(site, customerCase, files.join('\n') || content.body);
    }
    send(request, known, to, {
      ...content,
      id: messageId,
      author: caller.jid,
      channel: customerCase?.channel,
    });
  }),

  sendSMSMessage: forUser(
    [v.object({ ...message.entries, fromNumber: text })],
    (request, { id: messageId, conv_id, to, fromNumber, ...content }) => {
      const { site, caller } = request;
      const recipient = e164(to);
      if (!recipient) {
        throw new Refusal('This is no phone number.');
      }
      // Resolved before anything is sent, so a number that isn't the user's stops the SMS as well.
      const sender = senderNumber(site, caller, fromNumber);
      const partner = numberAddress(recipient);
      const known = conv_id
        ? conversationFor(site, caller.jid, conv_id)
        : chatBetween(site, caller.jid, partner);
      // Without a known conversation there can be no earlier copy, so the SMS goes out. Otherwise
      // the id decides.
      if (!known || !messageIn(site, known.id, messageId)) {
        sendSms(site, recipient, content.body);
      }
      // The numbers are spread last, so checked values replace any of the same name in the app's
      // data.
      send(request, known, partner, {
        ...content,
        id: messageId,
        author: caller.jid,
        channel: 'sms',
        data: { ...content.data, from_number: sender, to_number: recipient },
      });
    },
  ),

  confirmMessageDisplayed: forSession(
    [address, id, unused],
    ({ site, connection, caller }, conversationAddress, messageId) => {
      const conversation = conversationAt(site, caller.jid, conversationAddress);
      // The message is looked up within this conversation, so an id from another one counts as not
      // found.
      const seen = messageIn(site, conversation.id, messageId);
      if (!seen) {
        throw notFound('message');
      }
      markDisplayed(site, conversation, seen, connection);
    },
  ),

  markMessageAsRead: forSession(
    [v.object({ message_archive_id: archiveId, conv_id: unused, conv_jid: unused })],
    ({ site, caller }, notice) => markNoticeRead(site, caller.jid, notice.message_archive_id),
  ),

  setFileMetadata: forSession(
    [
      v.object({
        conv_id: id,
        message_archive_id: archiveId,
        file_name: text,
        conv_jid: unused,
        is_csg_or_group: unused,
      }),
    ],
    ({ site, caller }, { conv_id, message_archive_id, file_name }) => {
      // The conversation is resolved for the caller before the file name stored with the message
      // is changed.
      const conversation = conversationFor(site, caller.jid, conv_id);
      changeMetadata(site, conversation, message_archive_id, { name: file_name }, caller.jid);
    },
  ),
};
