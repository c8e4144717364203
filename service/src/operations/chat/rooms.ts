/*
 * Creates groups and subtopics, and reads or changes the occupants and names of rooms. Methods for
 * an existing room look it up on behalf of the caller and check its kind before anything else.
 * Changes are stored first and told to the people concerned afterwards, so a refused change is
 * never announced.
 */
import type { Addr, Occupant, RoomConfiguration } from 'core-client';
import * as v from 'valibot';
import { parsed } from '../../messaging/addresses.ts';
import {
  addConversation,
  addressFor,
  type Conversation,
  conversationAt,
  conversationById,
  conversationFor,
  hostOf,
  occupantsOf,
  peopleIn,
} from '../../messaging/conversations.ts';
import { setAffiliation, tellAffiliations } from '../../messaging/rooms.ts';
import { openSubConversation } from '../../messaging/subConversations.ts';
import { canWriteTo, isAdmin, reachedAt } from '../../people/people.ts';
import { notFound, Refusal } from '../../refusal.ts';
import type { Site } from '../../site.ts';
import { address, id, list, longText, optional, text, unused } from '../arguments.ts';
import { type CallerRequest, forSession, forUser, type Handlers } from '../operation.ts';
import { references } from './references.ts';

/**
 * Both subtopics and internal notes may begin with such a message. Missing references become an
 * empty list, so code that opens the conversation needn't tell the two apart.
 */
export const firstMessage = optional(
  v.object({
    id: optional(id),
    body: longText,
    references: v.optional(references, []),
    acknowledgedStatus: unused,
  }),
);

/**
 * A room with a parent is described by that parent and its creator, without a name. Any other is
 * described by its name alone, and so is one whose parent is no longer found.
 */
function configurationOf(site: Site, room: Conversation): RoomConfiguration {
  const parent = room.parent_id && conversationById(site, room.parent_id);
  if (!parent) {
    return { roomname: room.name };
  }
  return {
    parent_conv_id: parent.id,
    parent_conv_kind: parent.kind,
    parent_conv_host: hostOf(parent),
    parent_conv_msg_id: room.parent_message_id ?? undefined,
    creator: parsed(room.creator),
  };
}

/**
 * `kinds` lists what the calling method can deal with: renaming takes groups only, while reading
 * and changing occupants also work for threads and notes. Another kind is refused as if there were
 * no such group.
 */
function roomAt(
  { site, caller }: CallerRequest,
  roomAddress: Addr,
  ...kinds: Conversation['kind'][]
): Conversation {
  const room = conversationAt(site, caller.jid, roomAddress);
  if (!kinds.includes(room.kind)) {
    throw notFound('group');
  }
  return room;
}

const change = v.object({
  jid: optional(address),
  affiliation: v.picklist(['member', 'none']),
  data: unused,
});
const place = v.object({ to: address, from: unused });

export const rooms: Handlers<'chat'> = {
  createRoom: forUser([text, list(change)], ({ site, caller }, name, invited) => {
    // The set is built from the addresses that `reachedAt` returns, so two entries that lead to
    // the same person count once. The caller is left out here because the list below adds them as
    // the owner.
    const others = new Set(
      invited.flatMap(({ jid }) => (jid && jid !== caller.jid ? [reachedAt(site, jid)] : [])),
    );
    // Everyone is checked before the group is created. One person the caller can't write to thus
    // stops the whole call and leaves no group behind.
    for (const jid of others) {
      if (!canWriteTo(site, caller, jid)) {
        throw notFound('person');
      }
    }
    const occupants: Occupant[] = [
      { jid: caller.jid, affiliation: 'owner' },
      ...Array.from(others, (jid): Occupant => ({ jid, affiliation: 'member' })),
    ];
    const room = addConversation(
      site,
      { account_id: caller.accountId, kind: 'group', name, creator: caller.jid },
      occupants,
    );
    tellAffiliations(site, room, occupants);
    return { from: parsed(addressFor(room, caller.jid)) };
  }),

  createThread: forSession(
    [v.object({ parent_conv: id, parent_msg: id, message: firstMessage, private: unused, to: unused })],
    ({ site, caller, connection }, { parent_conv, ...beginning }) => {
      const parent = conversationFor(site, caller.jid, parent_conv);
      if (parent.kind !== 'group') {
        throw new Refusal('Only groups have subtopics.');
      }
      return openSubConversation(site, parent, beginning, connection);
    },
  ),

  changeOccupants: forSession([list(change), place], (request, changes, { to }) => {
    // The request is kept whole because `roomAt` needs it.
    const { site, caller } = request;
    const room = roomAt(request, to, 'group', 'thread', 'note');
    // Read once, before the loop: the entries are judged by the occupants at the start of the
    // call, not by what earlier entries changed.
    const known = new Map(occupantsOf(site, room).map(({ jid, affiliation }) => [jid, affiliation]));
    // Being an admin counts only for rooms of the admin's own account.
    const isOwnAdmin = room.account_id === caller.accountId && isAdmin(site, caller);
    const mayRemove = known.get(caller.jid) === 'owner' || isOwnAdmin;
    const changed: Occupant[] = [];
    for (const { jid: named, affiliation } of changes) {
      // Someone to be added is looked up first, as in `createRoom`. Someone to be removed is taken
      // as named, since the address has to match one in `known`.
      const jid = named && affiliation === 'member' ? reachedAt(site, named) : named;
      // Skips entries that would change nothing. For 'member' and a known person this compares
      // false with false, for 'none' and an unknown one true with true, and both are skipped.
      // 'member' for a newcomer compares false with true and goes on. An owner named as 'member'
      // is skipped as well and so stays the owner.
      if (!jid || (affiliation === 'none') === !known.has(jid)) {
        continue;
      }
      // Leaving needs no right, so the caller's own address passes here even without `mayRemove`.
      if (affiliation === 'none' && jid !== caller.jid && !mayRemove) {
        throw new Refusal('Only the owner of the group can remove others.', 403);
      }
      if (affiliation === 'member' && !canWriteTo(site, caller, jid)) {
        throw notFound('person');
      }
      setAffiliation(site, room, jid, affiliation);
      changed.push({ jid, affiliation });
    }
    const removed = changed.filter(({ affiliation }) => affiliation === 'none').map(({ jid }) => jid);
    // Nobody is told when every entry was skipped.
    if (changed.length) {
      tellAffiliations(site, room, changed, removed);
    }
  }),

  changeRoomName: forSession(
    [v.object({ id: address, name: text })],
    (request, { id: roomAddress, name }) => {
      const { site } = request;
      const room = roomAt(request, roomAddress, 'group');
      site.db.update('conversations', room.id, { name });
      // `room` was read before the update and still has the old name, so the new one is laid over
      // it for the notice.
      site.connections.tell(site.connections.of(peopleIn(site, room)), 'kv:groupchat:configuration', {
        from: parsed(roomAddress),
        configuration: configurationOf(site, { ...room, name }),
      });
      return { name };
    },
  ),

  getRoomInfo: forSession([address], (request, roomAddress) => {
    const room = roomAt(request, roomAddress, 'group', 'thread', 'note');
    return {
      occupants: occupantsOf(request.site, room),
      configuration: configurationOf(request.site, room),
    };
  }),
};
