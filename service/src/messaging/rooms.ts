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
  // Somebody who comes back is the last member again.
  site.db.run(
    "DELETE FROM members WHERE conversation_id = ? AND jid = ? AND affiliation = 'none'",
    room.id,
    jid,
  );
  site.db.save('members', ['conversation_id', 'jid'], { conversation_id: room.id, jid, affiliation });
  if (affiliation === 'none') {
    // Nor does the link of an invitation bring them back.
    site.db.run(
      "UPDATE invitations SET status = 'accepted' WHERE conversation_id = ? AND invitee = ?",
      room.id,
      jid,
    );
    // They also leave the subtopics that they have started.
    site.db.run(
      'DELETE FROM members WHERE jid = ? AND conversation_id IN (SELECT id FROM conversations WHERE parent_id = ?)',
      jid,
      room.id,
    );
    return;
  }
  // For a new member, older messages count as read.
  changeView(site, jid, room.id, { read_up_to: room.changed, closed_at: null });
}
