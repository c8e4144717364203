import type { Addr, Affiliation, Occupant } from 'core-client';
import type { Site } from '../site.ts';
import { parsed } from './addresses.ts';
import { addressFor, type Conversation, changeView, peopleIn } from './conversations.ts';

/** `alsoTo`: people who are no longer members. */
export function tellAffiliations(
  site: Site,
  room: Conversation,
  users: Occupant[],
  alsoTo: Addr[] = [],
): void {
  site.connections.tell(
    site.connections.of([...peopleIn(site, room), ...alsoTo]),
    'kv:groupchat:affiliations',
    {
      from: parsed(addressFor(room, '')),
      affiliations: { users },
    },
  );
}

export function setAffiliation(site: Site, room: Conversation, jid: Addr, affiliation: Affiliation): void {
  site.db.save('members', ['conversation_id', 'jid'], { conversation_id: room.id, jid, affiliation });
  // What was said before somebody came is not news to them.
  if (affiliation !== 'none') changeView(site, jid, room.id, { read_up_to: room.changed, closed_at: null });
}
