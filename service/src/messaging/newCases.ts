/*
 * Opens a customer's case: it saves the conversation, the case details and the first message, then
 * informs the agents and delivers the message. It uses archive and deliver instead of post,
 * because the event about the new case has to go between them and needs the archive id.
 */
import type { Addr, Id } from 'core-client';
import type { Connection } from '../connections.ts';
import { recordChatStart } from '../people/customerEvents.ts';
import type { Site } from '../site.ts';
import { addConversation, agentsOf, type Conversation, type CustomerCase, hostOf } from './conversations.ts';
import { archive, deliver, type NewMessage } from './posting.ts';

type Beginning = Pick<CustomerCase, 'csg_id' | 'customer' | 'type' | 'channel'> & { assigned?: Addr };

/**
 * Starts a customer's conversation with its first message. The event about the conversation is sent before the message.
 */
export function openCase(
  site: Site,
  accountId: Id,
  detail: Beginning,
  message: NewMessage,
  sender?: Connection,
): Conversation {
  const begun = addConversation(site, { account_id: accountId, kind: 'csg', creator: message.author }, []);
  // The case shares the conversation's id. It must be saved before delivery, which reads it to
  // find the recipients.
  site.db.insert('csg_conversations', { id: begun.id, ...detail });
  // The case's channel replaces one given with the message.
  const row = archive(site, begun, { ...message, channel: detail.channel });
  site.connections.tell(site.connections.of(agentsOf(site, detail.csg_id)), 'kv:csg:created', {
    name: 'create',
    conv_id: begun.id,
    host: hostOf(begun),
    message_archive_id: row.id,
  });
  deliver(site, begun, row, sender);
  // A case begun by somebody other than the customer isn't recorded as a chat start.
  if (message.author === detail.customer) {
    recordChatStart(site, detail.customer, message.body);
  }
  return begun;
}
