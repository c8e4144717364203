/*
 * Checks that an answer which was read before a change, but arrives after it, does not undo that
 * change in the app. Each entry of `changes` says how to bring a change about and how to see it;
 * each entry of `loads` is a way of loading records during which `answerLate` holds back an old
 * answer until the changes have been noticed. Afterwards each change must still be visible, and
 * the whole list must match what the service gives to a second device. The last test covers the
 * opposite case, in which a newer record must be taken over field by field.
 */
import { isDeepStrictEqual } from 'node:util';
import type { ChatClient, ConversationItem, Id, RoomInfo } from 'core-client';
import { when } from 'mobx';
import { getChatClient, getCoreClient } from '../app/session/coreClient';
import type { StoreRegistry } from '../start/storeRegistry';
import { getService, signIn, signInElsewhere, startApp } from '../testing/app';
import type { ConversationsStore } from './ConversationsStore';
import type { Conversation } from './conversations/Conversation';

const ME = 'admin@chat.kalvora.example';
const ANNA = 'anna-berg@chat.kalvora.example';

let stores: StoreRegistry;
let store: ConversationsStore;
let chat: ChatClient;
/** Its operations as they are. */
let ask: ChatClient;
/** The same user on another device. */
let twin: ChatClient;
let colleague: ChatClient;

beforeEach(async () => {
  stores = await startApp();
  store = stores.conversationsStore;
  await signIn('admin@example.com');
  await when(() => store.conversationsRefreshState === 'LOADED');
  // One of the changes takes this label away, which would show nothing if the label had not
  // arrived yet.
  await when(() => held('launch')!.isLabelTypeSelected('label-urgent'));
  chat = await getChatClient();
  // A shallow copy taken before anything is spied on: replacing an operation on `chat` leaves the
  // one in `ask` as it was, so the mocks can call the real one without calling themselves.
  ask = { ...chat };
  twin = await (await signInElsewhere('admin@example.com')).XMPP.getClient();
  colleague = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
});

const held = (id: Id) => store.getConversationById(id);
const listed = (id: Id) => store.renderedConversations.find((one) => one.id === id);
const roomOf = (id: Id) => `${id}@rooms.kalvora.example`;
const write = (by: ChatClient, id: Id, to: string) =>
  by.sendMessage({
    id: `${id}-new`,
    conv_id: id,
    to,
    type: to === roomOf(id) ? 'groupchat' : 'chat',
    body: 'Hello',
    references: [],
    acknowledgedStatus: 'SENT',
  });
const changeMember = (id: Id, jid: string, affiliation: 'member' | 'none') =>
  twin.changeOccupants([{ jid, affiliation }], { to: roomOf(id), from: ME });

interface Change {
  /** Each change has a conversation of its own. */
  id: Id;
  make: (id: Id, one: Conversation) => unknown;
  look: (id: Id) => unknown;
  /** What `look` yields from then on. */
  result: unknown;
  /** The list was read while the user was not in it. */
  isLacking?: true;
}

const changes: Record<string, Change> = {
  'is labelled': {
    id: 'care-team',
    make: (_, one) => one.addLabel(one, 'label-delivery'),
    look: (id) => held(id)?.isLabelTypeSelected('label-delivery'),
    result: true,
  },
  'loses a label': {
    id: 'launch',
    make: (_, one) => one.removeLabel(one, 'label-urgent'),
    look: (id) => held(id)?.selectedLabelIds,
    result: [],
  },
  'is muted': {
    id: 'admin-anders',
    make: (_, one) => store.toggleMuteConversation(one),
    look: (id) => held(id)?.isMuted,
    result: true,
  },
  'is read': {
    id: 'roast-log',
    make: (id) => store.markAsRead(id),
    look: (id) => held(id)?.isUnread,
    result: false,
  },
  'is renamed': {
    id: 'festival',
    make: (_, one) => one.renameGroup('Boats'),
    look: (id) => held(id)?.name,
    result: 'Boats',
  },
  'is written in': {
    id: 'admin-anna-berg',
    make: (_, one) => store.createMessage(one, { from: ME, body: 'Mine' }),
    look: (id) => held(id)?.lastMessage?.body,
    result: 'Mine',
  },
  'is archived': {
    id: 'admin-aya',
    make: (_, one) => store.archiveConversation(one),
    look: (id) => !!listed(id),
    result: false,
  },
  'is left': {
    id: 'lunch',
    make: (_, one) => one.removePerson({ jid: ME }),
    look: (id) => !!listed(id),
    result: false,
  },
  'is read on another device': {
    id: 'admin-amara',
    // The other device needs the id of the latest message to confirm it, so it reads the record
    // first.
    make: async (id) => {
      const record = await twin.getConversationById(id);
      await twin.confirmMessageDisplayed(record!.jid.bare, record!.message!.id, 'chat');
    },
    look: (id) => held(id)?.isUnread,
    result: false,
  },
  'is archived on another device': {
    id: 'admin-camille',
    make: (id) => twin.closeConversation(id),
    look: (id) => !!listed(id),
    result: false,
  },
  'loses the user': {
    id: 'round',
    make: (id) => changeMember(id, ME, 'none'),
    look: (id) => !!listed(id),
    result: false,
  },
  // They were taken out without a connection, so that nobody has told.
  'has the user again': {
    id: 'harbour-street',
    isLacking: true,
    // Only the news of the affiliation is sent to the user's connections. Waiting for "owner"
    // makes sure that the app has taken it in before the old list, which lacks this conversation,
    // is delivered.
    make: async (_, one) => {
      const service = getService();
      const { connections } = service.site;
      const users = [{ jid: ME, affiliation: 'owner' as const }];
      service.act(() =>
        connections.tell(connections.of([ME]), 'kv:groupchat:affiliations', {
          from: one.jid!,
          affiliations: { users },
        }),
      );
      await when(() => one.getPersonByJid(ME)?.affiliation === 'owner');
    },
    look: (id) => !!listed(id),
    result: true,
  },
  'is renamed by somebody else': {
    id: 'it-help',
    make: (id) => twin.changeRoomName({ id: roomOf(id), name: 'Help' }),
    look: (id) => held(id)?.name,
    result: 'Help',
  },
  'gets a new member': {
    id: 'export',
    make: (id) => changeMember(id, ANNA, 'member'),
    look: (id) => !!held(id)?.getPersonByJid(ANNA),
    result: true,
  },
  'gets a message': {
    id: 'admin-agent',
    make: (id) => write(colleague, id, ME),
    // Both are compared at once: the new message must be the last one, and it must be counted as
    // unread exactly once, although the late record was read before it.
    look: (id) => [held(id)?.lastMessage?.messageId, held(id)?.unreadMessagesCount],
    result: ['admin-agent-new', 1],
  },
  'comes back from the archive': {
    id: 'admin-zoe',
    make: (id) => write(twin, id, 'zoe@chat.kalvora.example'),
    look: (id) => listed(id)?.lastMessage?.messageId,
    result: 'admin-zoe-new',
  },
};

async function make(change: Change): Promise<void> {
  const { id, look, result } = change;
  await change.make(id, held(id)!);
  // Waits until the app itself shows the result. Otherwise the late answer could overtake the
  // change, and the test would pass without having tried anything. The comparison is a deep one
  // because some results are arrays.
  await when(() => isDeepStrictEqual(look(id), result));
}

/** The service reads the next answer of that kind before the changes, and delivers it after they were heard of. */
function answerLate(kind: 'getMergeViews' | 'getConversationById', made: readonly Change[]): void {
  const read = ask[kind] as (query: unknown) => Promise<{ items: ConversationItem[] } | ConversationItem>;
  jest.spyOn(chat, kind).mockImplementationOnce(async (query: unknown) => {
    const answer = await read(query);
    if ('items' in answer) {
      // Changes marked `isLacking` need an old answer in which their conversation is missing, so
      // it is taken out of the list here.
      const lacking = made.filter(({ isLacking }) => isLacking).map(({ id }) => id);
      answer.items = answer.items.filter(({ id }) => !lacking.includes(id));
    }
    const records = 'items' in answer ? answer.items : [answer];
    // The details of the rooms and the notification settings belong to the same old state, so they
    // too are read before the changes are made. Newer ones beside an old record would hide a
    // mistake.
    const rooms = new Map<string, RoomInfo>();
    for (const { type, with: address } of records) {
      if (type === 'group') {
        rooms.set(address, await ask.getRoomInfo(address));
      }
    }
    const { Conversations } = await getCoreClient();
    const settings = await Conversations.getNotificationsSettings(records.map(({ id }) => id));
    // Else the store would take the failure for one of the list.
    await Promise.all(made.map(make)).catch(console.error);
    jest.spyOn(Conversations, 'getNotificationsSettings').mockResolvedValueOnce(settings);
    // Each old room is handed out once and then forgotten. A later request for the same address
    // gets the current state, as it would from the service.
    jest.spyOn(chat, 'getRoomInfo').mockImplementation(async (address) => {
      const room = rooms.get(address);
      rooms.delete(address);
      return room ?? ask.getRoomInfo(address);
    });
    return answer as never;
  });
}

/** What yields the results that have to be there now. */
type Load = () => AsyncGenerator<readonly Change[]>;

const loads: Record<string, Load> = {
  // The simplest case: all changes happen while a single answer for the list is on its way.
  async *'the list is'() {
    const made = Object.values(changes);
    answerLate('getMergeViews', made);
    await store.getConversations();
    yield made;
  },
  async *'a further page of it is'() {
    const made = Object.values(changes);
    // The user has scrolled, so that all of it is loaded anew.
    store.pages.views.add({ lowestRow: store.renderedConversations.at(-1) });
    // The first page is cut down to one conversation. Only then is the late answer set up, so that
    // it is the request for the next page that gets it and brings the other conversations in their
    // old state.
    jest.spyOn(chat, 'getMergeViews').mockImplementationOnce(async (...asked) => {
      const { items, rsm } = await ask.getMergeViews(...asked);
      answerLate('getMergeViews', made);
      return { items: items.slice(0, 1), rsm };
    });
    await store.getConversations();
    await store.pages.loadNext();
    yield made;
  },
  async *'the record of an open one is'() {
    for (const change of Object.values(changes)) {
      // One change at a time, as only one conversation is the active one. The list comes without
      // it, so that its record has to be asked for separately, and that answer is the late one.
      store.refreshingActiveConversationId = change.id;
      jest.spyOn(chat, 'getMergeViews').mockImplementationOnce(async (...asked) => {
        const { items, rsm } = await ask.getMergeViews(...asked);
        return { items: items.filter((item) => item?.id !== change.id), rsm };
      });
      answerLate('getConversationById', [change]);
      await store.getConversations();
      // Handing over after each round lets the test look at this conversation before the next
      // round loads the list again.
      yield [change];
    }
  },
};

/** All that the service lists. */
async function readList(): Promise<Id[]> {
  // Pages through the list, each time from the `updated_at_raw` of the last item. An empty page
  // has no last item, which leaves `after` undefined and ends the loop. The twin is asked because
  // its client has no mocks.
  const ids: Id[] = [];
  let after: string | undefined;
  do {
    const { items } = await twin.getMergeViews({ after });
    ids.push(...items.map(({ id }) => id));
    after = items.at(-1)?.updated_at_raw;
  } while (after);
  return ids.sort();
}

test.each(Object.entries(loads))(
  'stale response: what changes while %s on the way stays',
  async (_, load) => {
    const seen: Record<string, unknown> = {};
    for await (const made of load()) {
      // Gives the app time to work through the late answer; looking at once could find the right
      // state just before it is overwritten.
      await new Promise((resolve) => setTimeout(resolve, 100));
      // Only the changes of this round are looked at. The results gather under their names, so the
      // comparison below also fails if a way of loading has left one out.
      for (const [name, change] of Object.entries(changes)) {
        if (made.includes(change)) {
          seen[name] = change.look(change.id);
        }
      }
    }
    expect(seen).toEqual(
      Object.fromEntries(Object.entries(changes).map(([name, { result }]) => [name, result])),
    );
    // What is still to come is loaded as well, so that the comparison covers the whole list: a
    // conversation that was lost, or one that has wrongly come back, shows up here. Both sides are
    // sorted, as order is not the point.
    while (!store.pages.isComplete) {
      await store.pages.loadNext();
    }
    expect(store.renderedConversations.map(({ id }) => id).sort()).toEqual(await readList());
  },
);

/** What a newer record says, and what its conversation then has. Each field has its line, so that none is forgotten. */
const news: {
  /**
   * Mapping over the required fields of the record makes a missing line a type error. A field that
   * is not compared has to say so with undefined, and the test then leaves it out.
   */
  [Field in keyof Required<ConversationItem>]:
    | [told: ConversationItem[Field], look: (one: Conversation) => unknown, result: unknown]
    | undefined;
} = {
  labels: ['label-delivery', (one) => one.selectedLabelIds, ['label-delivery']],
  pinned: [true, (one) => one.isPinned, true],
  updated_at: [new Date(7), (one) => one.updatedAt, new Date(7)],
  // They name the conversation, or its place in the list.
  id: undefined,
  jid: undefined,
  type: undefined,
  with: undefined,
  merge_view_id: undefined,
  updated_at_raw: undefined,
  closed_at: undefined,
  // Live messages count on top of them.
  message: undefined,
  sub_convs: undefined,
  total_messages: undefined,
  unread_count: undefined,
};

test('what has changed without a connection comes with the next list', async () => {
  const told = Object.entries(news).flatMap(([field, entry]) => (entry ? [{ field, entry }] : []));
  const page = await ask.getMergeViews({});
  const record = page.items.find(({ id }) => id === 'launch')!;
  // The record is changed in place within the page that was just read, so the mocked answer below
  // carries the new values and is otherwise a real one.
  Object.assign(record, Object.fromEntries(told.map(({ field, entry }) => [field, entry[0]])));
  jest.spyOn(chat, 'getMergeViews').mockResolvedValueOnce(page);
  await store.getConversations();
  // `look` runs after the load and reads from the conversation, not from the record. For `labels`
  // the record says "label-delivery", and `selectedLabelIds` has to hold just that, without the
  // earlier "label-urgent".
  const seen = told.map(({ field, entry: [, look] }) => [field, look(held('launch')!)]);
  expect(seen).toEqual(told.map(({ field, entry: [, , result] }) => [field, result]));
});
