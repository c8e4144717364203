/*
 * Times live messages coming into a store of groups: one at a time among 2,000 groups and among
 * 20, and in bursts of 1,000 against JSON.parse of the same messages. Starting a store fills the
 * shared stores, puts an observed list on screen and returns a way to the handler that the store
 * registered. Messages go in through it and are applied with liveEvents.applyWaiting, after each
 * one or after a whole burst. The observed list also proves the result: its first entry shows the
 * order, its redraws how well a burst is batched.
 */
import type { ChatClient, ChatEvents, LiveMessage } from 'core-client';
import { autorun, runInAction } from 'mobx';
import { StoreAwareModel } from '../src/app/stores/StoreAwareModel';
import { CallsStore } from '../src/calls/CallsStore';
import { ConversationsStore } from '../src/messaging/ConversationsStore';
import { Conversation } from '../src/messaging/conversations/Conversation';
import { liveEvents } from '../src/messaging/stores/liveEvents';
import { ConversationPeopleStore } from '../src/people/ConversationPeopleStore';
import { ParticipantsStore } from '../src/people/customers/ParticipantsStore';
import { PeopleStore } from '../src/people/team/PeopleStore';
import { Person } from '../src/people/team/Person';
import { addressOf } from './addresses';
import { measure, report } from './report';

const START = BigInt(Date.UTC(2027, 0, 1)) * 256_000n;
const MEMBERS = 7;
/**
 * Counts on over all stores and rounds, so no id comes twice and each new message is later than
 * those made before.
 */
let lastMessage = 0;

const address = (room: number, author: number) =>
  addressOf(`room-${room}`, 'rooms.kalvora.example', `member-${author}@chat.example`);

function liveMessage(room: number): LiveMessage {
  // One number is one millisecond, as in START. Number 8 comes from member 1, since 8 % 7 is 1,
  // and lies 8 ms after START.
  const number = ++lastMessage;
  return {
    id: `m${number.toString(36)}-4k2j5h8s9d7f`,
    conv_id: `room-${room}`,
    from: address(room, number % MEMBERS),
    to: address(room, 0),
    body: `Message ${number}: the delivery for Thursday is confirmed, see you at the loading bay.`,
    references: [],
    channel: 'chat',
    labels: '',
    stanza_id: { id: (START + BigInt(number) * 256_000n).toString(32) },
  };
}

/** The store with as many groups, a list on screen, and the way on which live messages come to it. */
function startStore(size: number) {
  const conversationsStore = new ConversationsStore();
  const peopleStore = new PeopleStore();
  peopleStore.people = Array.from({ length: MEMBERS }, (_, member) =>
    Object.assign(new Person(), { jid: `member-${member}@chat.example`, firstName: `Member ${member}` }),
  );
  StoreAwareModel.stores = {
    conversationsStore,
    callsStore: new CallsStore(),
    userStore: { jid: 'me@chat.example', uniqueLocalId: '1' },
    conversationPeopleStore: new ConversationPeopleStore(),
    participantsStore: new ParticipantsStore(),
    peopleStore,
  } as never;
  runInAction(() => {
    for (let room = 0; room < size; room++) {
      const conversation = Conversation.deserialize({
        id: `room-${room}`,
        jid: address(room, 0),
        type: 'group',
      });
      conversationsStore.conversations.set(conversation.id, conversation);
    }
  });
  const shown = { redraws: 0, first: '' };
  // Reads the first entry unchecked, so the groups have to be in the store before this runs.
  autorun(() => {
    shown.redraws += 1;
    shown.first = conversationsStore.renderedConversations[0]!.id;
  });
  autorun(() => conversationsStore.unreadConversationsCount);
  let receive: (message: LiveMessage) => void = () => {};
  conversationsStore.setupEvents({
    on(name: keyof ChatEvents, handler: never) {
      if (name === 'kv:groupchat:message') {
        receive = handler;
      }
    },
  } as unknown as ChatClient);
  // One message for every group gives the list an order by time before anything is measured.
  for (let room = 0; room < size; room++) {
    receive(liveMessage(room));
  }
  liveEvents.applyWaiting();
  return { shown, receive: (message: LiveMessage) => receive(message) };
}

/** Each in a conversation that stood last of the 20 that are talked in. */
function receiveOneByOne(size: number): number {
  const { receive, shown } = startStore(size);
  let room = 0;
  let misplaced = 0;
  const time = measure(() => {
    for (let count = 0; count < 100; count++) {
      // Goes round rooms 0 to 19, so there must be at least 20 groups. From the second round on,
      // the next room is the one that has been quiet for longest of them.
      room = (room + 1) % 20;
      receive(liveMessage(room));
      liveEvents.applyWaiting();
      misplaced += shown.first === `room-${room}` ? 0 : 1;
    }
  });
  expect(misplaced).toBe(0);
  return time;
}

/** Yields the time that it takes, and that of parsing the same messages. */
function receiveBursts(): [number, number] {
  const { receive, shown } = startStore(50);
  const burst = () => JSON.stringify(Array.from({ length: 1000 }, (_, number) => liveMessage(number % 50)));
  // The measuring function calls its argument 18 times, 3 of them as warm-up, so each run gets a
  // text of its own.
  const texts: string[] = Array.from({ length: 18 }, burst);
  const bursts: LiveMessage[][] = [];
  const parsing = measure(() => {
    // The number of bursts parsed so far picks the next text. This timing also prepares the input
    // of the one below, so it has to come first.
    bursts.push(JSON.parse(texts[bursts.length]!));
  });
  shown.redraws = 0;
  const taking = measure(() => {
    for (const message of bursts.pop()!) {
      receive(message);
    }
    liveEvents.applyWaiting();
  });
  // At most 36 redraws for 18,000 messages: two a burst, not one a message.
  expect(shown.redraws).toBeLessThanOrEqual(18 * 2);
  return [taking, parsing];
}

/** The best of several rounds: they are so short that the engine's warming up outweighs the slower ones. */
function bestOf(measureBoth: () => [number, number]): [number, number] {
  const rounds = Array.from({ length: 8 }, measureBoth);
  // The two minimums are taken apart and may come from different rounds.
  return [Math.min(...rounds.map(([time]) => time)), Math.min(...rounds.map(([, reference]) => reference))];
}

test('messaging', () => {
  const [many, few] = bestOf(() => [receiveOneByOne(2000), receiveOneByOne(20)]);
  report('Taking in a live message among 2,000 conversations, to among 20', many, few, 1.5);
  const [taking, parsing] = bestOf(receiveBursts);
  report('Taking in 1,000 live messages of 50 conversations, to JSON.parse of them', taking, parsing, 6);
});
