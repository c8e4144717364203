import type { Addr, Id, MessageData } from 'core-client';
import { keepFile } from '../files/files.ts';
import { newId } from '../ids.ts';
import {
  conversationOfConference,
  isConference,
  isCustomer,
  isNumber,
  localPart,
} from '../messaging/addresses.ts';
import {
  addressFor,
  agentsOf,
  type Conversation,
  caseOf,
  chatBetween,
  conversationById,
  openChat,
} from '../messaging/conversations.ts';
import { settleMergeViews } from '../messaging/mergeViews.ts';
import { post } from '../messaging/posting.ts';
import type { Site } from '../site.ts';

/** The data that a finished call leaves in its conversation. */
export interface CallStory {
  from: Addr;
  to: Addr;
  answeredAt?: number;
  isMissed?: boolean;
  /** WAV files. */
  recording?: Uint8Array;
  message?: Uint8Array;
}

/** Calls with customers who don't use the app are logged in their customer-service conversation. */
function customerCase(site: Site, one: Addr, other: Addr): Conversation | undefined {
  const [customer, agent] = isCustomer(one) ? [one, other] : [other, one];
  if (!isCustomer(customer)) {
    return undefined;
  }
  const cases = site.db.all<{ id: Id }>(
    'SELECT id FROM csg_conversations JOIN conversations USING (id) WHERE customer = ? ORDER BY changed DESC',
    customer,
  );
  const known = cases.find(({ id }) => agentsOf(site, caseOf(site, id).csg_id).includes(agent));
  return known && conversationById(site, known.id);
}

function conversationOf(site: Site, accountId: Id, from: Addr, to: Addr): Conversation {
  const conference = [from, to].find(isConference);
  if (conference) {
    return conversationById(site, conversationOfConference(conference))!;
  }
  const known = chatBetween(site, from, to) ?? customerCase(site, from, to);
  if (known) {
    return known;
  }
  const begun = openChat(site, accountId, from, to);
  for (const jid of [from, to]) {
    if (!isNumber(jid)) {
      settleMergeViews(site, jid);
    }
  }
  return begun;
}

/** Adds the call to the conversation of the two, or of the group, as a message from the caller. */
export function writeCallLog(
  site: Site,
  accountId: Id,
  callId: Id,
  { from, to, answeredAt, isMissed, recording, message }: CallStory,
): void {
  const conversation = conversationOf(site, accountId, from, to);
  // A conference calls people as well, but a group's message needs a person as its author.
  const author = isConference(from) ? to : from;
  const keep = (content: Uint8Array | undefined, name: string) =>
    content &&
    keepFile(site, author, conversation.id, { name: `${name}.wav`, mediaType: 'audio/wav', content }).id;
  const data: MessageData = {
    call_id: callId,
    from_jid: author,
    to_jid: conversation.kind === 'group' ? addressFor(conversation, author) : to,
    log_type: answeredAt && !isMissed ? 'OUTGOING' : 'MISSED',
    call_duration: answeredAt ? Math.round((site.now() - answeredAt) / 1000) : 0,
    ...(isNumber(from) && { from_number: localPart(from) }),
    ...(isNumber(to) && { to_number: localPart(to) }),
    call_recording_id: keep(recording, 'recording'),
    voice_mail_id: keep(message, 'voicemail'),
  };
  post(site, conversation, { id: newId(), author, body: '', channel: 'call', data });
}
