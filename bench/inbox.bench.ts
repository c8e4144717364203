/*
 * Times a customer's message coming into an inbox of 2,000 conversations against one of 20, and a
 * full reload with 50 changes against JSON.parse of the records. Mocked clients answer from one
 * shared variable, which is filled right before the store fetches. Starting a store replaces the
 * shared StoreAwareModel.stores, so one measurement has to end before the next store is started.
 * MobX autoruns play the screen: they keep the lists observed, so recomputing them is part of the
 * measured time, and they show whether order and number of updates are right.
 */
import type { ChatClient, ChatEvents, CsgConv, ItemMessage, LiveMessage } from 'core-client';
import { autorun } from 'mobx';
import { StoreAwareModel } from '../src/app/stores/StoreAwareModel';
import { CallsStore } from '../src/calls/CallsStore';
import { CsgConversationsStore } from '../src/inbox/CsgConversationsStore';
import { ConversationsStore } from '../src/messaging/ConversationsStore';
import { liveEvents } from '../src/messaging/stores/liveEvents';
import { addressOf } from './addresses';
import { measure, measureLater, report } from './report';

const ME = 'me@chat.kalvora.example';
const START = Date.UTC(2027, 0, 1);

/** What the service answers next when it is asked for both inboxes. */
let answer: { unassigned: CsgConv[]; my: CsgConv[] };
/**
 * Jest lifts jest.mock above the imports and lets its factory name outside variables like these
 * only if they begin with mock, so renaming them would break it. They are read when the getters
 * are called, not when the factory runs.
 */
const mockChat = {
  CSG: {
    conversationsInTeam: async () => ({ items: answer.unassigned, rsm: { count: answer.unassigned.length } }),
    conversationsInMyInbox: async () => ({ items: answer.my }),
  },
};
const mockClient = { Conversations: { getNotificationsSettings: async () => ({}) } };
jest.mock('../src/app/session/coreClient', () => ({
  getChatClient: async () => mockChat,
  getCoreClient: async () => mockClient,
}));

const customer = (place: number) => addressOf(`customer-${place}`, 'customers.kalvora.example');
const conversation = (place: number) => addressOf(`case-${place}`, 'inbox.kalvora.example');

/**
 * One step of number is 10,000 seconds and one of place a single second, so a higher number is
 * later whatever the place here: place 1999 with number 1 lies 11,999 s after START, place 0 with
 * number 2 already 20,000 s.
 */
function itemMessage(place: number, number: number): ItemMessage {
  return {
    id: `m${place}-${number}`,
    timestamp: new Date(START + place * 1000 + number * 10_000_000),
    from: customer(place),
    to: conversation(place),
    body: `Question ${number}: when will the delivery of my twelve bags of espresso be here?`,
    references: [],
    channel: 'chat',
  };
}

/** Every second one is the user's own. */
function record(place: number, messages = 1): CsgConv {
  // The messages argument is at once the number of the last message, the unread count and the
  // total, so raising it changes all three.
  const created = new Date(START + place * 1000);
  return {
    id: `case-${place}`,
    host: 'inbox.kalvora.example',
    csg_id: 'csg.orders',
    with: customer(place).bare,
    type: 'one-to-many',
    channel: 'chat',
    first_message: { message: itemMessage(place, 1) },
    message: itemMessage(place, messages),
    assigned: place % 2 ? ME : '',
    suggested: '',
    suggest_ttl: 0,
    created_at: created,
    created_at_raw: created.toISOString(),
    closed_at: null,
    unread_count: messages,
    pinned: false,
    labels: '',
    total_messages: messages,
    sub_convs: [],
  };
}

async function load(store: CsgConversationsStore, records: readonly CsgConv[]): Promise<void> {
  const isMine = ({ assigned }: CsgConv) => assigned === ME;
  answer = { unassigned: records.filter((one) => !isMine(one)), my: records.filter(isMine) };
  await store.getConversations();
}

/** The store with as many conversations in the two inboxes, both lists on screen, and the way on which messages come. */
async function startStore(size: number) {
  const person = { jid: ME, isUnknown: false };
  const csgConversationsStore = new CsgConversationsStore();
  StoreAwareModel.stores = {
    csgConversationsStore,
    conversationsStore: new ConversationsStore(),
    callsStore: new CallsStore(),
    accountStore: { teamJid: 'team@teams.kalvora.example' },
    userStore: {
      jid: ME,
      uniqueLocalId: '1',
      throwIfOtherUser() {},
      person: { globalPresence: { isAnyCsgAvailable: true } },
    },
    conversationPeopleStore: { getConversationPersonByJid: () => person, lookAgain() {}, refresh() {} },
    peopleStore: { getPersonByJid: () => person, people: [] },
    participantsStore: {
      getParticipantsDetails: async () => {},
      getParticipantById: () => undefined,
      getParticipantsByIds: () => [],
    },
    navigationStore: { isRouteInStack: () => false, isRouteActive: () => false },
  } as never;
  // Does nothing until setupEvents hands over the handler for live customer messages; other events
  // are ignored.
  let receive: (message: LiveMessage) => void = () => {};
  csgConversationsStore.setupEvents({
    on(name: keyof ChatEvents, handler: never) {
      if (name === 'kv:csg:chat:message') {
        receive = handler;
      }
    },
  } as unknown as ChatClient);
  await load(
    csgConversationsStore,
    Array.from({ length: size }, (_, place) => record(place)),
  );
  const shown = { my: '' };
  autorun(() => {
    shown.my = csgConversationsStore.renderedMyConversations[0]!.id;
  });
  autorun(() => csgConversationsStore.renderedUnassignedConversations.length);
  autorun(() => csgConversationsStore.unreadConversationsCount);
  return { store: csgConversationsStore, shown, receive: (message: LiveMessage) => receive(message) };
}

/** Each in one of the user's conversations that stood last of the 10 that are talked in. */
async function receiveOneByOne(size: number): Promise<number> {
  const { receive, shown } = await startStore(size);
  let number = 1;
  let misplaced = 0;
  const time = measure(() => {
    for (let count = 0; count < 100; count++) {
      number += 1;
      // Gives the odd places 1 to 19, which are the user's own, in turn: number 2 goes to place 5,
      // number 10 to place 1. An inbox of 20 has exactly these ten.
      const place = 1 + 2 * (number % 10);
      // The time is left out of the message and goes only into its id. The product is around
      // 4.6e17, beyond what a plain number holds exactly, hence BigInt.
      const { timestamp, ...message } = itemMessage(place, number);
      const id = (BigInt(timestamp!.getTime()) * 256_000n).toString(32);
      receive({
        ...message,
        conv_id: `case-${place}`,
        from: { ...conversation(place), resource: customer(place).bare },
        labels: '',
        stanza_id: { id },
      });
      liveEvents.applyWaiting();
      misplaced += shown.my === `case-${place}` ? 0 : 1;
    }
  });
  // Checked after the clock has stopped, over all 1,800 messages, warm-up included.
  expect(misplaced).toBe(0);
  return time;
}

/** Yields the time that it takes to load all again of which few have changed, and that of parsing the answer. */
async function reload(): Promise<[number, number]> {
  const { store } = await startStore(2000);
  let redraws = 0;
  for (const one of store.conversations.values()) {
    autorun(() => {
      redraws += one.lastMessage && one.isPinned !== undefined && one.unreadMessagesCount ? 1 : 0;
    });
  }
  let messages = 1;
  const makeRecords = () => {
    // Rises with each call, so every load brings the first 50 conversations a new last message and
    // unread count.
    messages += 1;
    return Array.from({ length: 2000 }, (_, place) => record(place, place < 50 ? messages : 1));
  };
  const text = JSON.stringify(makeRecords());
  const parsing = measure(() => JSON.parse(text));
  // The first run of each autorun has counted too, so the count starts anew here.
  redraws = 0;
  const loading = await measureLater(makeRecords, (records) => load(store, records));
  // The variable is 2 after the text above and 20 after the 18 loads, 3 of them warm-up, so 900
  // redraws are expected: one a load for each changed conversation and none for the other 1,950.
  expect(redraws).toBe(50 * (messages - 2));
  return [loading, parsing];
}

test('inbox', async () => {
  const many: number[] = [];
  const few: number[] = [];
  // The best of several rounds: they are so short that whatever else the machine does outweighs them.
  for (let round = 0; round < 8; round++) {
    many.push(await receiveOneByOne(2000));
    few.push(await receiveOneByOne(20));
  }
  const [time, reference] = [Math.min(...many), Math.min(...few)];
  report('Taking in a customer’s message among 2,000 conversations, to among 20', time, reference, 2);
  const [loading, parsing] = await reload();
  report('Loading 2,000 conversations again with 50 changed, to JSON.parse of them', loading, parsing, 3);
});
