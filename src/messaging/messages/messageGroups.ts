import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import type { AnyConversation } from '../conversations/AnyConversation';
import type { Conversation } from '../conversations/Conversation';
import type { Message } from './Message';
import { sortMessagesByTimestamp } from './timeOrder';

/** Messages of one author on one channel within a few minutes, shown together. */
export interface MessageGroup {
  direction: 'in' | 'out';
  person: ConversationPerson;
  date: Date | undefined;
  /** Oldest first. */
  messages: Message[];
  /** Set on the first group of each day. */
  headerDate: Date | undefined;
  channel: Message['channel'];
}

/** A message, told where in its group it stands. Only the first one of a day has the `headerDate`. */
export interface GroupedMessage extends Pick<MessageGroup, 'date' | 'direction' | 'headerDate' | 'person'> {
  message: Message;
  firstInGroup: boolean;
  lastInGroup: boolean;
}

interface MessagesToGroup {
  conversation: AnyConversation;
  messages?: readonly Message[];
  /** The conversation's visible sub-conversations. */
  subConvs?: readonly Conversation[];
}

const MINUTE = 60_000;
const LONGEST_GROUP_IN_MINUTES = 10;

/** The messages as a conversation shows them, with the first message of each internal note among them. */
export function groupMessages({
  conversation,
  messages = [],
  subConvs = [],
}: MessagesToGroup): MessageGroup[] {
  const notes = subConvs.flatMap(({ type, firstMessage }) => (type === 'note' && firstMessage) || []);
  const sorted = sortMessagesByTimestamp([...messages, ...notes]);
  const subConversationsById = new Map(subConvs.map((sub) => [sub.id, sub]));
  const subConversationsByStart = new Map(subConvs.map((sub) => [sub.parentConversationMsgId, sub]));

  const groups: MessageGroup[] = [];
  const headedDays = new Set<string>();
  let windowStart = sorted[0]?.timestampRaw ?? 0;
  let isAfterRegularMessage = false;

  for (const message of sorted) {
    const begun = subConversationsByStart.get(message.messageId!);
    const own = subConversationsById.get(message.convId!);
    const standsAlone = !!message.conversationAction || (own && !own.parentConversationMsgId);
    const time = message.timestampRaw ?? windowStart;
    const group = groups.at(-1);
    const goesOn =
      !standsAlone &&
      !begun &&
      isAfterRegularMessage &&
      group &&
      // What the customer sees must not stand under the heading of a note.
      !subConversationsById.has(group.messages[0]!.convId!) &&
      isSameAuthorAndChannel(message, group) &&
      Math.abs(Math.trunc((time - windowStart) / MINUTE)) <= LONGEST_GROUP_IN_MINUTES;

    if (goesOn) {
      group.messages.push(message);
    } else {
      groups.push(startGroup(message, conversation, headedDays));
      windowStart = standsAlone ? windowStart : time;
    }
    isAfterRegularMessage ||= !message.conversationAction && !own;
  }
  return groups;
}

/** The grouped messages in one list. */
export function getMessagesFromGroup(groups: readonly MessageGroup[]): GroupedMessage[] {
  return groups.flatMap(({ messages, date, direction, headerDate, person }) =>
    messages.map((message, place) => ({
      message,
      date,
      direction,
      person,
      firstInGroup: place === 0,
      lastInGroup: place === messages.length - 1,
      headerDate: place === 0 ? headerDate : undefined,
    })),
  );
}

function isSameAuthorAndChannel(message: Message, group: MessageGroup): boolean {
  return message.from === group.messages[0]?.from && (!message.channel || message.channel === group.channel);
}

function startGroup(message: Message, conversation: AnyConversation, headedDays: Set<string>): MessageGroup {
  const date = message.timestamp;
  const day = date?.toDateString() ?? '';
  const isFirstOfDay = !headedDays.has(day);
  headedDays.add(day);
  return {
    direction: directionOf(message, conversation),
    person: message.messageAuthor,
    date,
    messages: [message],
    headerDate: isFirstOfDay ? date : undefined,
    channel: message.channel,
  };
}

/** In a customer-service conversation the whole team is on one side. */
function directionOf(message: Message, conversation: AnyConversation): 'in' | 'out' {
  const userJid = StoreAwareModel.stores.userStore.jid;
  const customerJid = conversation.participant?.jid ?? '';
  const { callLog, from } = message;
  const isOut =
    (conversation.isCSG && from !== customerJid) || (callLog ? callLog.fromJID : from) === userJid;
  return isOut ? 'out' : 'in';
}
