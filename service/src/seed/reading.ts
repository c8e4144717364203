import type { Addr, ArchiveId, Id } from 'core-client';
import { userAddress } from '../messaging/addresses.ts';
import { caseOf, changeView, conversationById, peopleIn } from '../messaging/conversations.ts';
import { archiveMarker } from '../messaging/posting.ts';
import type { Site } from '../site.ts';

const signedIn: Addr[] = ['admin', 'agent'].map(userAddress);

/** The number of unread lines in conversations of the user who signs in. */
const unread: Record<string, number> = {
  launch: 2,
  'launch-topic-1': 2,
  'care-team': 1,
  'roast-log': 3,
  'admin-amara': 1,
  'admin-anders': 2,
  'agent-aya': 1,
  'agent-emil': 2,
  'agent-florist': 1,
  'notices-admin': 2,
  'notices-agent': 2,
};

/** Only the newest lines are marked. */
const reach = 4;

/** Most messages are marked as read, since otherwise all rows of the lists would be bold. */
export function markMostlyRead(site: Site): void {
  const recent = site.db.all<{ conversation_id: Id; id: ArchiveId; message_id: Id; author: Addr }>(
    `SELECT conversation_id, id, message_id, author FROM
       (SELECT *, row_number() OVER (PARTITION BY conversation_id ORDER BY id DESC) AS place FROM archive)
     WHERE place <= ? ORDER BY id DESC`,
    reach,
  );
  for (const [conversationId, lines] of Map.groupBy(recent, (line) => line.conversation_id)) {
    const conversation = conversationById(site, conversationId)!;
    const isCsg = conversation.kind === 'csg';
    if (isCsg && !caseOf(site, conversationId).assigned) {
      continue;
    }
    const firstUnread = unread[conversationId] ?? 0;
    // Somebody who has answered has read everything before.
    const read = (jid: Addr, unreadLines: number) => {
      const last = lines.find(({ author }, place) => place === unreadLines || author === jid);
      changeView(site, jid, conversationId, { read_up_to: last?.id ?? '' });
    };
    for (const jid of signedIn) {
      read(jid, firstUnread);
    }
    const others = peopleIn(site, conversation).filter((jid) => !signedIn.includes(jid));
    others.forEach((jid, index) => {
      const hasSeenAll = !isCsg && index % 3 < 2;
      if (hasSeenAll) {
        archiveMarker(site, conversationId, lines[0]!.message_id, jid);
      }
      read(jid, hasSeenAll ? 0 : 1);
    });
  }
}
