/*
 * Turns the conversation items that the server lists into held conversations. Notification
 * settings and room details are fetched separately, and a failed fetch yields undefined instead of
 * an error, so the list can still be built. The caller passes the room on to `membersOf` and
 * `conversationOf`, and what `isMutedBy` yields can go in as `known`. No state is kept between
 * calls.
 */
import type { Addr, ConversationItem, Id, NotificationSettings, Occupant, RoomInfo } from 'core-client';
import { askTwice } from '../../app/errors/askTwice';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import { Conversation, type ConversationFields } from '../conversations/Conversation';
import { getReceivedMessage } from '../conversations/receivedMessage';

/** Nothing when they can't be had. */
export async function readNotificationSettings(
  items: readonly { id: Id }[],
): Promise<Record<Id, NotificationSettings> | undefined> {
  try {
    const { Conversations } = await getCoreClient();
    // The `await` matters: without it a rejected request would slip past this `catch` and reach
    // the caller.
    return await Conversations.getNotificationsSettings(items.map(({ id }) => id));
  } catch {
    return undefined;
  }
}

/** Fallback: without an answer a conversation that is held stays as it is. */
export function isMutedBy(
  settings: Record<Id, NotificationSettings> | undefined,
  id: Id,
  held: { muted: boolean } | undefined,
): boolean | undefined {
  // Once settings have come, only an explicit `false` mutes: an id that is absent from them counts
  // as unmuted, even if the held conversation was muted.
  return settings ? settings[id]?.push_notifications === false : held?.muted;
}

/** Who is in a group, and how it is called; nothing when that can't be had. */
export async function readRoom({ type, with: address }: ConversationItem): Promise<RoomInfo | undefined> {
  if (type !== 'group') {
    return undefined;
  }
  const ask = async () => {
    const chat = await getChatClient();
    const { configuration, occupants } = await chat.getRoomInfo(address);
    // `conversationOf` reads `configuration.roomname` unguarded once there is a room, hence the
    // empty object.
    return { configuration: configuration ?? {}, occupants: readOccupants(occupants) };
  };
  return askTwice(ask).catch(() => undefined);
}

export function readOccupants(occupants: readonly Occupant[] | undefined): Occupant[] {
  return readRecords(occupants, (occupant) => (occupant.jid ? occupant : undefined));
}

export function membersOf(
  { type, with: address }: ConversationItem,
  room: RoomInfo | undefined,
): (Occupant | { jid: string })[] {
  // A group whose room couldn't be had gets no members, not its own address as one.
  return type === 'group' ? (room?.occupants ?? []) : [{ jid: address }];
}

/**
 * Addresses keep the order of their first appearance: a, b, a gives a, b.
 */
export function jidsOf(members: readonly { jid: Addr }[]): Addr[] {
  return [...new Set(members.map(({ jid }) => jid))];
}

export function subTopicsOf({ id, jid, sub_convs }: ConversationItem): Conversation[] {
  return readRecords(sub_convs, (subConv) =>
    Conversation.deserializeSubConversation({
      parentConversationId: id,
      parentConversationJid: jid,
      subConv,
      type: 'thread',
    }),
  );
}

/**
 * `known` is spread last, so its `muted` has the final say. Without a room the name is empty.
 */
export function conversationOf(
  item: ConversationItem,
  room: RoomInfo | undefined,
  known: Pick<ConversationFields, 'muted'>,
): Conversation {
  const { id, jid, type, message } = item;
  return Conversation.deserialize({
    id,
    jid,
    type,
    mergeViewId: item.merge_view_id,
    lastMessage: getReceivedMessage({ convId: id, convJid: jid.bare, convType: type, message }),
    labels: item.labels,
    name: room?.configuration.roomname ?? '',
    roomInfo: room,
    unreadMessagesCount: item.unread_count,
    pinned: item.pinned,
    closed: !!item.closed_at,
    updatedAt: item.updated_at,
    totalMessagesCount: item.total_messages,
    people: membersOf(item, room),
    ...known,
  });
}
