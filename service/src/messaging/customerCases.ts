/*
 * Passes customers' conversations between agents and closes them. Each operation works out the new
 * fields and an event, and `change` saves the fields, archives an action if there is one, and
 * tells the people concerned. Assigning and suggesting both clear `closed_at`, so either one
 * reopens a closed conversation. No timer is set here: suggestions time out only when
 * `withdrawOverdueSuggestions` is called.
 */
import type { Action, Addr, ChatEvents } from 'core-client';
import { newId } from '../ids.ts';
import { recordChatEnd } from '../people/customerEvents.ts';
import { userAt } from '../people/people.ts';
import { notFound, Refusal } from '../refusal.ts';
import type { Site } from '../site.ts';
import { timeOf } from './archiveIds.ts';
import {
  type Conversation,
  type CustomerCase,
  caseOf,
  conversationById,
  hostOf,
  peopleIn,
} from './conversations.ts';
import { archive } from './posting.ts';

const SUGGESTION_SECONDS = 60;
/** The app's own timeout has to come first: it tells the user that the suggestion has timed out. */
const GRACE_MS = 1500;
/** Race: two agents who take a conversation within this time can't have seen each other's choice. */
const SAME_MOMENT_MS = 3000;

type CaseEvent = 'kv:csg:assigned' | 'kv:csg:suggested' | 'kv:csg:closed';

/** Saves who has the conversation, or that it is closed, and tells everybody who sees it or has seen it. */
function change<Name extends CaseEvent>(
  site: Site,
  conversation: Conversation,
  changes: Partial<CustomerCase>,
  { by, action }: { by: Addr; action?: Action },
  event: Name,
  payload: ChatEvents[Name][0],
): void {
  // Read before the update, because somebody from outside the group may lose sight of the
  // conversation through it and still has to be told.
  const before = peopleIn(site, conversation);
  site.db.update('csg_conversations', conversation.id, changes);
  // Withdrawing a suggestion passes no action, so it leaves no entry in the archive.
  if (action) {
    archive(site, conversation, { id: newId(), author: by, body: '', action });
  }
  const concerned = new Set([...before, ...peopleIn(site, conversation)]);
  site.connections.tell(site.connections.of(concerned), event, ...([payload] as ChatEvents[Name]));
}

function refuseIfJustTaken(site: Site, conversation: Conversation, by: Addr): void {
  const { assigned } = caseOf(site, conversation.id);
  // The quotes in the pattern belong to the JSON: they match the name "assign" but not the key
  // "assigned". The latest such action comes first.
  const taken = site.db.one<{ id: string }>(
    "SELECT id FROM archive WHERE conversation_id = ? AND kind = 'action' AND action LIKE '%\"assign\"%' ORDER BY id DESC",
    conversation.id,
  );
  if (!assigned || assigned === by || !taken) {
    return;
  }
  // After an assignment at 10:00:00.0, another agent is refused at 10:00:02.9 and gets the
  // conversation at 10:00:03.0.
  if (site.now() - timeOf(taken.id).getTime() < SAME_MOMENT_MS) {
    throw new Refusal(`${userAt(site, assigned)?.first_name} has just taken this conversation.`, 409);
  }
}

export function assign(site: Site, conversation: Conversation, to: Addr): void {
  refuseIfJustTaken(site, conversation, to);
  const { assigned, closed_at } = caseOf(site, conversation.id);
  // Taking a conversation again changes nothing, unless it was closed: then the same agent reopens
  // it.
  if (assigned === to && !closed_at) {
    return;
  }
  const action: Action = { name: 'assign', assigned: to };
  change(
    site,
    conversation,
    { assigned: to, suggested: '', suggested_until: null, closed_at: null },
    { by: to, action },
    'kv:csg:assigned',
    { ...action, conv_id: conversation.id },
  );
}

export function suggest(
  site: Site,
  conversation: Conversation,
  { by, to, seconds = SUGGESTION_SECONDS }: { by: Addr; to: Addr; seconds?: number },
): void {
  // An unknown address has no account and is refused in the same way as a user of another account.
  if (userAt(site, to)?.account_id !== conversation.account_id) {
    throw notFound('user');
  }
  const action: Action = { name: 'resuggest', suggested: to };
  // The conversation is taken from whoever had it. The end is stored in milliseconds, now + 60,000
  // by default, while the event carries the duration in seconds.
  change(
    site,
    conversation,
    { assigned: '', suggested: to, suggested_until: site.now() + seconds * 1000, closed_at: null },
    { by, action },
    'kv:csg:suggested',
    { ...action, conv_id: conversation.id, host: hostOf(conversation), suggest_ttl: seconds },
  );
}

export function withdrawSuggestion(site: Site, conversation: Conversation, by: Addr): void {
  // Without an open suggestion nothing is saved and nobody is told.
  if (!caseOf(site, conversation.id).suggested) {
    return;
  }
  change(site, conversation, { suggested: '', suggested_until: null }, { by }, 'kv:csg:suggested', {
    name: 'resuggest',
    conv_id: conversation.id,
    host: hostOf(conversation),
    suggested: '',
  });
}

/** Withdraws suggestions that have timed out. */
export function withdrawOverdueSuggestions(site: Site): void {
  // A suggestion that ends at 60,000 is withdrawn once the clock is past 61,500.
  const overdue = site.db.all<CustomerCase>(
    "SELECT * FROM csg_conversations WHERE suggested <> '' AND suggested_until < ?",
    site.now() - GRACE_MS,
  );
  for (const { id, suggested } of overdue) {
    withdrawSuggestion(site, conversationById(site, id)!, suggested);
  }
}

export function close(site: Site, conversation: Conversation, by: Addr): void {
  const action: Action = { name: 'close' };
  // `assigned` stays as it is, so the last agent still sees the closed conversation.
  change(
    site,
    conversation,
    { suggested: '', suggested_until: null, closed_at: site.now() },
    { by, action },
    'kv:csg:closed',
    { ...action, conv_id: conversation.id },
  );
  recordChatEnd(site, caseOf(site, conversation.id).customer, conversation.id);
}
