/*
 * Tells the other people in a conversation when someone starts or stops typing. The set
 * `composingIn` on the connection is the shared state: starting adds the address, stopping removes
 * it. `stopTyping` goes through what is left in it and sends the missing 'inactive' for each.
 */
import type { Addr } from 'core-client';
import type { Connection } from '../../connections.ts';
import { speaker } from '../../messaging/archive.ts';
import { findConversationAt, peopleIn } from '../../messaging/conversations.ts';
import type { Site } from '../../site.ts';
import { address, unused } from '../arguments.ts';
import { forSession, type Handlers } from '../operation.ts';

function tellState(
  site: Site,
  connection: Connection,
  conversationAddress: Addr,
  chatState: 'composing' | 'inactive',
) {
  // Needs a connection with a caller. `stopTyping` therefore has to run while the caller is still
  // set, if the set holds any address.
  const { jid } = connection.caller!;
  // Ignored for a conversation that doesn't exist yet, or no longer.
  const conversation = findConversationAt(site, jid, conversationAddress);
  if (!conversation) {
    return;
  }
  // Filtered by person, not by connection, so the typing person's other devices aren't told
  // either.
  const others = peopleIn(site, conversation).filter((person) => person !== jid);
  site.connections.tell(
    site.connections.of(others),
    conversation.kind === 'csg' ? 'kv:csg:chat:state' : 'kv:chat:state',
    { from: speaker(conversation, jid, connection.resource), chatState },
  );
}

export const typing: Handlers<'chat'> = {
  setComposing: forSession([address, unused], ({ site, connection }, conversationAddress) => {
    // Being a set, it holds an address once however often the client repeats the call.
    connection.composingIn.add(conversationAddress);
    tellState(site, connection, conversationAddress, 'composing');
  }),

  setInactive: forSession([address, unused], ({ site, connection }, conversationAddress) => {
    connection.composingIn.delete(conversationAddress);
    tellState(site, connection, conversationAddress, 'inactive');
  }),
};

/** Otherwise the typing indicator of a lost connection would stay forever. */
export function stopTyping(site: Site, connection: Connection): void {
  for (const conversationAddress of connection.composingIn) {
    tellState(site, connection, conversationAddress, 'inactive');
  }
  // Emptied only after the loop has read it; a second call then tells nobody anything.
  connection.composingIn.clear();
}
