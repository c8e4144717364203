/*
 * Decides who is in a conversation and which address it has for a viewer, and finds, creates and
 * opens conversations on that basis. Access rests on `occupantsOf`, which draws on stored members,
 * on the agents of a customer-service group or on the parent conversation. Lookups for a viewer go
 * through `maySee`, or search only for the viewer's own chats and notices. What one person has
 * read, pinned or closed is kept apart from the conversation, in `views`.
 */
import type { Addr, Affiliation, ArchiveId, Id, LabelIds, Occupant } from 'core-client';
import { chatHosts } from 'core-client/hosts';
import { newId } from '../ids.ts';
import { reachedAt } from '../people/people.ts';
import { notFound } from '../refusal.ts';
import type { Site } from '../site.ts';
import { domainOf, localPart, userAddress } from './addresses.ts';

export type ConversationKind = 'chat' | 'group' | 'thread' | 'note' | 'csg' | 'notices';

export interface Conversation {
  id: Id;
  account_id: Id;
  kind: ConversationKind;
  name: string;
  creator: Addr;
  /**
   * Both addresses of a chat, as `pairOf` joins them.
   */
  pair: string | null;
  /**
   * If set, the people of that conversation belong to this one too, unless a row of their own says
   * otherwise.
   */
  parent_id: Id | null;
  parent_message_id: Id | null;
  created: ArchiveId;
  changed: ArchiveId;
  labels: LabelIds;
}

/** Fields that only customer-service conversations have. */
export interface CustomerCase {
  id: Id;
  csg_id: Id;
  customer: Addr;
  type: 'one-to-one' | 'one-to-many';
  channel: 'chat' | 'sms' | 'fb' | 'twitter' | 'email' | 'voice' | 'call';
  /**
   * Empty if nobody has the conversation; `suggested` is empty in the same way.
   */
  assigned: Addr;
  suggested: Addr;
  /**
   * In milliseconds, on the clock of `site.now()`. It goes back to null when the suggestion ends.
   */
  suggested_until: number | null;
  closed_at: number | null;
}

export function conversationById(site: Site, id: Id): Conversation | undefined {
  return site.db.one<Conversation>('SELECT * FROM conversations WHERE id = ?', id);
}

/**
 * The id has to be that of a customer's conversation, since the row is taken as present.
 */
export function caseOf(site: Site, id: Id): CustomerCase {
  return site.db.one<CustomerCase>('SELECT * FROM csg_conversations WHERE id = ?', id)!;
}

/**
 * Sorting makes the result independent of the order: b@x with a@x and a@x with b@x both give "a@x
 * b@x". A chat is stored and looked up by this text.
 */
export const pairOf = (one: Addr, other: Addr) => [one, other].sort().join(' ');

export function chatBetween(site: Site, one: Addr, other: Addr): Conversation | undefined {
  return site.db.one<Conversation>('SELECT * FROM conversations WHERE pair = ?', pairOf(one, other));
}

/** The other member of a one-to-one conversation. */
export function partnerOf(conversation: Conversation, viewer: Addr): Addr {
  const [one = '', other = ''] = (conversation.pair ?? '').split(' ');
  // A viewer who isn't in the pair gets its first address. Without a pair the result is empty.
  return one === viewer ? other : one;
}

/** The conversation's address for this viewer. */
export function addressFor(conversation: Conversation, viewer: Addr): Addr {
  if (conversation.kind === 'chat') {
    return partnerOf(conversation, viewer);
  }
  if (conversation.kind === 'notices') {
    return chatHosts.CONVERSATION_JID;
  }
  // Groups and threads share one host, customers' conversations and notes the other. The id stands
  // before the @, which is what `findConversationAt` looks up.
  const host = ['csg', 'note'].includes(conversation.kind) ? chatHosts.CSG_HOST : chatHosts.GROUP_CONV_HOST;
  return `${conversation.id}@${host}`;
}

/** All members, and former ones with "none". */
function memberships(site: Site, conversation: Conversation): Occupant[] {
  return site.db.all<Occupant>(
    'SELECT jid, affiliation FROM members WHERE conversation_id = ? ORDER BY rowid',
    conversation.id,
  );
}

/** Agents who see the conversations of a customer-service group. */
export function agentsOf(site: Site, csgId: Id): Addr[] {
  // With `whole_team`, every user of the group's account is an agent; otherwise only those in
  // `csg_members` are.
  return site.db
    .all<{ jid: Addr }>(
      `SELECT users.jid FROM users JOIN csgs ON csgs.id = ? AND csgs.account_id = users.account_id
       WHERE csgs.whole_team OR users.id IN (SELECT user_id FROM csg_members WHERE csg_id = csgs.id)`,
      csgId,
    )
    .map(({ jid }) => jid);
}

/** Colleagues who are mentioned in the internal notes of a customer's conversation. */
function namedInNotes(site: Site, caseId: Id): Addr[] {
  // `json_each` makes one row of each reference in the notes' messages. The condition on the
  // account leaves out users of other accounts, even if a note mentions them.
  return site.db
    .all<{ jid: Addr }>(
      `SELECT DISTINCT users.jid FROM conversations AS notes
       JOIN archive ON archive.conversation_id = notes.id
       JOIN json_each(archive.message_references) AS reference
       JOIN users ON users.jid = reference.value ->> 'uri' AND users.account_id = notes.account_id
       WHERE notes.parent_id = ? AND reference.value ->> 'type' = 'mention'`,
      caseId,
    )
    .map(({ jid }) => jid);
}

export function occupantsOf(site: Site, conversation: Conversation): Occupant[] {
  const own = memberships(site, conversation);
  // Stored members don't count here. The people are worked out on each call, so a change to the
  // group's agents applies at once.
  if (conversation.kind === 'csg') {
    const { id, csg_id, assigned, suggested } = caseOf(site, conversation.id);
    // These people see the conversation even if they aren't agents of its group. The filter drops
    // the empty texts that stand for nobody, and the set below drops repeated addresses.
    const asked = [assigned, suggested, ...namedInNotes(site, id)].filter(Boolean);
    const agents = new Set([...agentsOf(site, csg_id), ...asked]);
    return [...agents].map((jid) => ({ jid, affiliation: 'member' }));
  }
  if (!conversation.parent_id) {
    return own.filter(({ affiliation }) => affiliation !== 'none');
  }
  const byAddress = new Map<Addr, Affiliation>();
  // The parent is resolved by this same function, so a note on a customer's conversation gets the
  // agents that the parent has now.
  for (const { jid } of occupantsOf(site, conversationById(site, conversation.parent_id)!)) {
    byAddress.set(jid, 'member');
  }
  // Own rows come second because they override the parent's. If the parent has Ann and Ben, and
  // the rows here are Ben with "none" and Cleo with "member", then Ann and Cleo remain. In the
  // other order, Ben would be back.
  for (const { jid, affiliation } of own) {
    byAddress.set(jid, affiliation);
  }
  return Array.from(byAddress, ([jid, affiliation]) => ({ jid, affiliation })).filter(
    ({ affiliation }) => affiliation !== 'none',
  );
}

export const peopleIn = (site: Site, conversation: Conversation): Addr[] =>
  occupantsOf(site, conversation).map(({ jid }) => jid);

export function maySee(site: Site, viewer: Addr, conversation: Conversation): boolean {
  return peopleIn(site, conversation).includes(viewer);
}

/** Security: the answer for a conversation of others is the same as for one that doesn't exist. */
export function conversationFor(site: Site, viewer: Addr, id: Id): Conversation {
  const conversation = conversationById(site, id);
  if (!conversation || !maySee(site, viewer, conversation)) {
    throw notFound('conversation');
  }
  return conversation;
}

/** Finds by any address that `addressFor` gives, and by a one-to-one conversation's own id at any domain. */
export function findConversationAt(site: Site, viewer: Addr, address: Addr): Conversation | undefined {
  // `reachedAt` is asked only if there is no chat with the address as given.
  const chat = chatBetween(site, viewer, address) ?? chatBetween(site, viewer, reachedAt(site, address));
  if (chat) {
    return chat;
  }
  if (address === chatHosts.CONVERSATION_JID) {
    return noticesOf(site, viewer);
  }
  const conversation = conversationById(site, localPart(address));
  // A conversation that the viewer may not see gives undefined, just like an unknown id.
  return conversation && maySee(site, viewer, conversation) ? conversation : undefined;
}

export function conversationAt(site: Site, viewer: Addr, address: Addr): Conversation {
  const conversation = findConversationAt(site, viewer, address);
  if (!conversation) {
    throw notFound('conversation');
  }
  return conversation;
}

/** Latest change first. */
export function groupsOf(site: Site, viewer: Addr): Conversation[] {
  return site.db.all<Conversation>(
    `SELECT conversations.* FROM conversations JOIN members ON members.conversation_id = conversations.id
     WHERE kind = 'group' AND members.jid = ? AND affiliation <> 'none' ORDER BY changed DESC`,
    viewer,
  );
}

interface NewConversation {
  /**
   * Given if the id has to be predictable, as for notices; otherwise a new one is made.
   */
  id?: Id;
  account_id: Id;
  kind: ConversationKind;
  name?: string;
  creator?: Addr;
  pair?: string;
  parent_id?: Id;
  parent_message_id?: Id;
}

export function addConversation(
  site: Site,
  given: NewConversation,
  members: Occupant[],
  time = site.now(),
): Conversation {
  // One id serves as `created` and `changed`, so a conversation without messages already has its
  // place in lists sorted by the latest change.
  const created = site.archiveIds.next(time);
  const id = given.id ?? newId();
  site.db.insert('conversations', { ...given, id, created, changed: created });
  for (const { jid, affiliation } of members) {
    site.db.insert('members', { conversation_id: id, jid, affiliation });
  }
  return conversationById(site, id)!;
}

/**
 * An existing chat is returned as it is, whoever opened it. `accountId`, `time` and the order of
 * the two people matter only for a new one, whose creator is `one`.
 */
export function openChat(site: Site, accountId: Id, one: Addr, other: Addr, time?: number): Conversation {
  return (
    chatBetween(site, one, other) ??
    addConversation(
      site,
      { account_id: accountId, kind: 'chat', creator: one, pair: pairOf(one, other) },
      [one, other].map((jid) => ({ jid, affiliation: 'member' })),
      time,
    )
  );
}

/** Each user has one conversation in which the service posts notices. */
export function noticesOf(site: Site, jid: Addr): Conversation | undefined {
  // The id follows from the user's address: u1 before the @ gives "notices-u1". The conversation
  // is therefore found without a stored link, and made on first use.
  const id = `notices-${localPart(jid)}`;
  const known = conversationById(site, id);
  // Nothing is created unless `jid` has the form of a user's address. The query below then checks
  // that there is such a user.
  if (known || jid !== userAddress(localPart(jid))) {
    return known;
  }
  const user = site.db.one<{ account_id: Id }>('SELECT account_id FROM users WHERE jid = ?', jid);
  return (
    user &&
    addConversation(site, { id, account_id: user.account_id, kind: 'notices' }, [
      { jid, affiliation: 'member' },
    ])
  );
}

/** The domain of the parent's address. */
export const hostOf = (conversation: Conversation) => domainOf(addressFor(conversation, ''));

export interface View {
  /**
   * Empty until something is read; it sorts before every archive id.
   */
  read_up_to: ArchiveId | '';
  push_notifications: number | null;
  pinned: number;
  closed_at: number | null;
  merge_view_id: Id | null;
}

const untouched: View = {
  read_up_to: '',
  push_notifications: null,
  pinned: 0,
  closed_at: null,
  merge_view_id: null,
};

/** One person's state of a conversation, such as what they have read. */
export function viewOf(site: Site, viewer: Addr, conversationId: Id): View {
  // Everybody without a saved row gets the same `untouched` object, so callers must not write to
  // the result.
  return (
    site.db.one<View>('SELECT * FROM views WHERE conversation_id = ? AND jid = ?', conversationId, viewer) ??
    untouched
  );
}

export function changeView(site: Site, viewer: Addr, conversationId: Id, changes: Partial<View>): void {
  site.db.save('views', ['conversation_id', 'jid'], {
    conversation_id: conversationId,
    jid: viewer,
    ...changes,
  });
}
