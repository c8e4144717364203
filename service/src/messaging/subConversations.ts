import type { CreatedThread, Id, Reference } from 'core-client';
import type { Connection } from '../connections.ts';
import { newId } from '../ids.ts';
import { notFound } from '../refusal.ts';
import type { Site } from '../site.ts';
import { parsed } from './addresses.ts';
import { messageIn } from './archive.ts';
import { addConversation, addressFor, type Conversation } from './conversations.ts';
import { post } from './posting.ts';

interface Beginning {
  parent_msg?: Id;
  message?: { id?: Id; body: string; references: Reference[] };
}

/**
 * Starts a subtopic of a group, or an internal note of a customer-service conversation. Race: all answers to one
 * message share one subtopic, also when two people start it at the same time. Duplicate: a note that is sent again,
 * since the answer was lost, is saved once.
 */
export function openSubConversation(
  site: Site,
  parent: Conversation,
  { parent_msg, message }: Beginning,
  creator: Connection,
): CreatedThread {
  if (parent_msg && !messageIn(site, parent.id, parent_msg)) {
    throw notFound('message');
  }
  const { jid } = creator.caller!;
  const kind = parent.kind === 'csg' ? 'note' : 'thread';
  const begun =
    kind === 'thread'
      ? site.db.one<Conversation>(
          "SELECT * FROM conversations WHERE kind = 'thread' AND parent_id = ? AND parent_message_id = ?",
          parent.id,
          parent_msg ?? null,
        )
      : site.db.one<Conversation>(
          `SELECT conversations.* FROM conversations JOIN archive ON conversation_id = conversations.id
           WHERE conversations.kind = 'note' AND parent_id = ? AND message_id = ? AND author = ?`,
          parent.id,
          message?.id ?? null,
          jid,
        );
  const conversation =
    begun ??
    addConversation(
      site,
      {
        account_id: parent.account_id,
        kind,
        creator: jid,
        parent_id: parent.id,
        parent_message_id: parent_msg,
      },
      [{ jid, affiliation: 'owner' }],
    );
  const messageId = message && (message.id ?? newId());
  if (messageId) {
    post(site, conversation, { ...message, id: messageId, author: jid }, creator);
  }
  return { conv_id: conversation.id, conv_jid: parsed(addressFor(conversation, jid)), message_id: messageId };
}
