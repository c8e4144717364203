/*
 * Lists customer cases for the team view, the agent's inbox and a single customer, and also reads
 * or pins one of them. Most lists run through `find`, which applies the given filters within one
 * account, then `visibleTo` where the filters alone don't limit the result to the caller, and
 * `page`, which cuts out what the cursors ask for. Lists by label get their conversations from
 * elsewhere and aren't paged.
 */
import type { Addr, CsgConv, Id, ListPage } from 'core-client';
import * as v from 'valibot';
import { teamAddress } from '../../messaging/addresses.ts';
import {
  type Conversation,
  changeView,
  conversationAt,
  conversationFor,
  maySee,
} from '../../messaging/conversations.ts';
import { csgItem } from '../../messaging/items.ts';
import { conversationsWithLabels } from '../../messaging/labelled.ts';
import { notFound } from '../../refusal.ts';
import type { Caller } from '../../sessions/sessions.ts';
import type { Site } from '../../site.ts';
import { address, archiveId, id, list, optional } from '../arguments.ts';
import { type CallerRequest, forUser, type Handlers } from '../operation.ts';

const pageSize = 25;

/**
 * The team in a request has to be the caller's own. It serves only as a check; queries go on with
 * the caller's account id.
 */
export function checkTeam(caller: Caller, team: Addr): void {
  if (team !== teamAddress(caller.accountId)) {
    throw notFound('team');
  }
}

const channels = optional(list(v.picklist(['chat', 'sms', 'fb', 'twitter', 'email', 'voice', 'call'])));
const groups = optional(list(id));

/** Values for the conditions below. An absent or empty one has no effect. */
interface Filters {
  channels?: string[];
  in_csgs?: Id[];
  /** Assigned or suggested to this user. */
  agent?: Addr;
  /**
   * Assigned to this user; unlike `agent`, it leaves suggestions out.
   */
  assigned?: Addr;
  /** Only groups of this user. */
  member?: Id;
  /**
   * The address of the customer the case is with.
   */
  customer?: Addr;
  /**
   * True finds closed cases, false open ones, and leaving it out finds both.
   */
  closed?: boolean;
  /**
   * Taken means assigned or suggested to anybody, so false finds the cases that still wait.
   */
  isTaken?: boolean;
  /**
   * Widens `agent` by the cases with an internal note that mentions this address. It has no effect
   * without `agent`, as the query looks at it only within that condition.
   */
  mentioned?: Addr;
}

/**
 * An empty list has to become null, because '[]' would make the condition match no case at all.
 * ['sms', 'chat'] becomes '["sms","chat"]', which json_each turns into rows.
 */
const among = (values: string[] | undefined) => (values?.length ? JSON.stringify(values) : null);

/** Sorted by creation, the oldest first. */
function find(site: Site, accountId: Id, filters: Filters): Conversation[] {
  // The numbers refer to the order of the arguments below, not to the order in the text: ?9 is
  // `mentioned`, though it stands inside the condition for ?4, and ?10 is `assigned`. A new filter
  // goes at the end of the arguments, or the numbers have to move with it. A suggestion counts for
  // ?4 only while nobody is assigned. For ?5, groups of the whole team count without an entry in
  // csg_members.
  return site.db.all<Conversation>(
    `SELECT conversations.* FROM conversations JOIN csg_conversations AS csg USING (id)
     JOIN csgs ON csgs.id = csg.csg_id
     WHERE conversations.account_id = ?1
       AND (?2 IS NULL OR csg.channel IN (SELECT value FROM json_each(?2)))
       AND (?3 IS NULL OR csg.csg_id IN (SELECT value FROM json_each(?3)))
       AND (?4 IS NULL OR csg.assigned = ?4 OR (csg.assigned = '' AND csg.suggested = ?4) OR conversations.id IN (
         SELECT parent_id FROM conversations AS notes JOIN archive ON archive.conversation_id = notes.id
         WHERE notes.kind = 'note' AND instr(message_references, '"uri":"' || ?9 || '"')))
       AND (?5 IS NULL OR csgs.whole_team OR csg.csg_id IN (SELECT csg_id FROM csg_members WHERE user_id = ?5))
       AND (?6 IS NULL OR csg.customer = ?6)
       AND (?7 IS NULL OR (csg.closed_at IS NOT NULL) = ?7)
       AND (?8 IS NULL OR (csg.assigned <> '' OR csg.suggested <> '') = ?8)
       AND (?10 IS NULL OR csg.assigned = ?10)
     ORDER BY conversations.created`,
    accountId,
    among(filters.channels),
    among(filters.in_csgs),
    filters.agent,
    filters.member,
    filters.customer,
    filters.closed,
    filters.isTaken,
    filters.mentioned,
    filters.assigned,
  );
}

/**
 * Compared with `created` as strings.
 */
interface Cursors {
  after?: string;
  before?: string;
}

function page(
  { site, caller }: CallerRequest,
  found: Conversation[],
  { after = '', before = '~' }: Cursors,
): ListPage<CsgConv> {
  // Both ends are exclusive, so the item a cursor was taken from doesn't come again. The default
  // '~' sorts after all ASCII digits and letters and thus shuts nothing out.
  const between = found.filter(({ created }) => created > after && created < before);
  // Going forward takes the first items after the cursor, going back takes the last ones ahead of
  // it, still the oldest first. With 60 found and `before` taken from the 41st, 40 remain and the
  // 16th to the 40th are returned.
  const items = before === '~' ? between.slice(0, pageSize) : between.slice(-pageSize);
  // `count` is the number of all found, not of those on this page: 60 in the example above.
  return { items: items.map((one) => csgItem(site, one, caller.jid)), rsm: { count: found.length } };
}

/**
 * `find` limits cases to the account, not to what the caller may see. This is needed wherever the
 * search starts from a customer.
 */
const visibleTo = ({ site, caller }: CallerRequest, found: Conversation[]) =>
  found.filter((conversation) => maySee(site, caller.jid, conversation));

const cursors = { after: optional(archiveId), before: optional(archiveId) };

export const csgLists: Handlers<'chatCSG'> = {
  conversationsInTeam: forUser(
    [
      v.object({
        team_jid: address,
        filters: v.union([
          v.object({ only_my_csgs: v.literal(true), channels, in_csgs: groups }),
          v.object({
            assigned: address,
            participant: address,
            include_closed: v.optional(v.boolean(), false),
          }),
          v.object({ labelIds: list(id) }),
        ]),
        ...cursors,
      }),
    ],
    (request, { team_jid, filters, ...place }) => {
      const { site, caller } = request;
      checkTeam(caller, team_jid);
      // The forms of `filters` are told apart by a key that only one of them has.
      if ('labelIds' in filters) {
        const found = conversationsWithLabels(site, caller.jid, 'customers', filters.labelIds);
        return { items: found.map((one) => csgItem(site, one, caller.jid)), rsm: { count: found.length } };
      }
      if ('participant' in filters) {
        const { assigned, participant, include_closed } = filters;
        // Undefined switches the condition off and so brings in closed cases along with the open
        // ones.
        const closed = include_closed ? undefined : false;
        const found = find(site, caller.accountId, { assigned, customer: participant, closed });
        return page(request, visibleTo(request, found), place);
      }
      // Open cases that nobody has been given, in the caller's groups or those of the whole team.
      // `member` does the narrowing here, in place of `visibleTo`.
      const waiting = { member: caller.id, closed: false, isTaken: false, ...filters };
      return page(request, find(site, caller.accountId, waiting), place);
    },
  ),

  conversationsInMyInbox: forUser(
    [
      address,
      v.object({ channels, in_csgs: groups, closed: v.optional(v.boolean(), false) }),
      optional(v.literal('mentioned')),
    ],
    ({ site, caller }, team_jid, filters, mentioned) => {
      checkTeam(caller, team_jid);
      // With 'mentioned', the cases whose notes mention the caller are added to those assigned or
      // suggested to them; the latter stay in the list.
      const own = { ...filters, agent: caller.jid, mentioned: mentioned && caller.jid };
      return { items: find(site, caller.accountId, own).map((one) => csgItem(site, one, caller.jid)) };
    },
  ),

  conversationsByParticipant: forUser(
    [v.object({ team_jid: address, participant_jid: address, after: cursors.after })],
    (request, { team_jid, participant_jid, after }) => {
      const { site, caller } = request;
      checkTeam(caller, team_jid);
      // No `closed` here, so the customer's earlier cases are found too.
      const all = find(site, caller.accountId, { customer: participant_jid });
      return page(request, visibleTo(request, all), { after });
    },
  ),

  getConversation: forUser([address], ({ site, caller }, conversationAddress) => {
    const conversation = conversationAt(site, caller.jid, conversationAddress);
    // An address can also lead to other kinds of conversations, which `csgItem` isn't meant for.
    if (conversation.kind !== 'csg') {
      throw notFound('conversation');
    }
    return csgItem(site, conversation, caller.jid);
  }),

  pinConversation: forUser([address, id], ({ site, caller }, team, conversationId) => {
    checkTeam(caller, team);
    // The lookup on behalf of the caller comes first, so a pin isn't stored for an id straight
    // from the request. It belongs to the caller's own view of the conversation.
    changeView(site, caller.jid, conversationFor(site, caller.jid, conversationId).id, { pinned: 1 });
  }),

  unpinConversation: forUser([address, id], ({ site, caller }, team, conversationId) => {
    checkTeam(caller, team);
    changeView(site, caller.jid, conversationFor(site, caller.jid, conversationId).id, { pinned: 0 });
  }),
};
