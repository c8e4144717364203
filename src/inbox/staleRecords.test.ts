/*
 * Checks that an answer read before a change can't undo that change in the store, and that a later
 * inbox brings what no event has told. Each test starts the app afresh with three clients: the
 * user's, the same user's on another device, and a colleague's. The first test gives each entry of
 * `changes` its own conversation, holds back an answer of the service until the changes are seen
 * in the store, and then looks again. The second alters a record by `news` and compares what the
 * conversation has after the next download.
 */
import { isDeepStrictEqual } from 'node:util';
import type { ChatClient, CsgConv, Id } from 'core-client';
import { when } from 'mobx';
import { getChatClient } from '../app/session/coreClient';
import type { CsgConversation } from '../messaging/conversations/CsgConversation';
import type { StoreRegistry } from '../start/storeRegistry';
import { getService, signIn, signInElsewhere, startApp } from '../testing/app';

/**
 * Assigned before each test, while the tables below are built once when the module loads. Hence
 * the tables hold functions that read `stores` and `store` only when called.
 */
let stores: StoreRegistry;
let store: StoreRegistry['csgConversationsStore'];
/** The same user on another device. */
let twin: ChatClient;
let colleague: ChatClient;

beforeEach(async () => {
  stores = await startApp();
  store = stores.csgConversationsStore;
  await signIn('agent@example.com');
  // The first download must be over, or it could use up a one-time mock that a test sets.
  await when(() => store.conversationsRefreshState === 'LOADED');
  twin = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  colleague = await (await signInElsewhere('anna-berg@example.com')).XMPP.getClient();
});

const held = (id: Id) => store.getConversationById(id);
const isMine = (id: Id) => store.renderedMyConversations.some((one) => one.id === id);
const isWaiting = (id: Id) => store.renderedUnassignedConversations.some((one) => one.id === id);

interface Change {
  /** Who has the conversation before the change. Each change has its own conversation. */
  of: 'the user' | 'nobody';
  make: (one: CsgConversation) => unknown;
  /**
   * Takes the id and not the conversation, which may have left the store by then. It is also
   * polled by `when`, so it must read observable state.
   */
  look: (id: Id) => unknown;
  /** The value of `look` after the change. */
  result: unknown;
}

const changes: Record<string, Change> = {
  'is labelled': {
    of: 'the user',
    make: (one) => one.addLabel(one, 'label-delivery'),
    look: (id) => held(id)?.isLabelTypeSelected('label-delivery'),
    result: true,
  },
  'is pinned': {
    of: 'the user',
    make: (one) => one.togglePin(),
    look: (id) => held(id)?.isPinned,
    result: true,
  },
  'is read': {
    of: 'the user',
    make: ({ id }) => store.markAsRead(id),
    look: (id) => held(id)?.isUnread,
    result: false,
  },
  'is closed': {
    of: 'the user',
    make: (conversation) => store.archiveConversation({ conversation }),
    look: isMine,
    result: false,
  },
  'is closed on another device': {
    of: 'the user',
    make: ({ id }) => twin.CSG.closeConversation('orders', id),
    look: isMine,
    result: false,
  },
  'is offered to a colleague': {
    of: 'the user',
    make: (one) =>
      store.suggestConversation(one, stores.peopleStore.getPersonByJid('hanna@chat.kalvora.example')),
    look: isMine,
    result: false,
  },
  'is taken': {
    of: 'nobody',
    make: (one) => store.assignConversation(one),
    // Both lists are read, so that a conversation that stands in both, or in neither, fails.
    look: (id) => [isMine(id), isWaiting(id)],
    result: [true, false],
  },
  'is taken by a colleague': {
    of: 'nobody',
    make: ({ id }) => colleague.CSG.assignConversation('orders', id),
    look: (id) => [isMine(id), isWaiting(id)],
    result: [false, false],
  },
  'is offered to the user': {
    of: 'nobody',
    make: ({ id }) =>
      getService().control.conversationIsSuggested({ conversation: id, to: 'agent', seconds: 900 }),
    // The first two values are the same as for a conversation that is taken; `isPreviewMode` tells
    // the offer from it.
    look: (id) => [isMine(id), isWaiting(id), held(id)?.isPreviewMode],
    result: [true, false, true],
  },
};

test.each(['the inboxes are', 'its record is'])(
  'stale response: what changes while %s on the way stays',
  async (way) => {
    // Keeps the order of `changes`, on which the pairing of names and values by `place` at the end
    // relies.
    const ids = new Map<Change, Id>();
    for (const change of Object.values(changes)) {
      const { conversation } = getService().control.customerWrites({ text: 'Hello?', csg: 'orders' });
      ids.set(change, conversation);
      if (change.of === 'the user') {
        // The twin is the same user, so this puts the conversation into the user's own inbox.
        await twin.CSG.assignConversation('orders', conversation);
      }
    }
    // Every conversation must stand where its change starts from before an answer is read, or that
    // answer wouldn't show the state before the change.
    await when(() => [...ids].every(([{ of }, id]) => (of === 'nobody' ? isWaiting(id) : isMine(id))));

    const make = async (change: Change) => {
      const id = ids.get(change)!;
      await change.make(held(id)!);
      // Waits until the store shows the change. Only then may the old answer go out, as it has to
      // arrive last.
      await when(() => isDeepStrictEqual(change.look(id), change.result));
    };
    // The service reads its answer before the changes, and delivers it after their events.
    const { CSG } = await getChatClient();
    // Taken before the spies replace them, so that the mocks ask the real service. They are called
    // without `CSG`, and so can't rely on `this`.
    const { conversationsInMyInbox, getConversation } = CSG;
    if (way === 'the inboxes are') {
      // One answer is older than all the changes, which are made together. Only the first call is
      // held back; later ones get the service's answer at once.
      jest.spyOn(CSG, 'conversationsInMyInbox').mockImplementationOnce(async (...asked) => {
        const answer = await conversationsInMyInbox(...asked);
        await Promise.all(Object.values(changes).map(make));
        return answer;
      });
      await store.getConversations();
    } else {
      // One after the other: each mock serves a single call, and so each answer is held back for
      // the change of its own conversation.
      for (const [change, id] of ids) {
        jest.spyOn(CSG, 'getConversation').mockImplementationOnce(async (...asked) => {
          const answer = await getConversation(...asked);
          await make(change);
          return answer;
        });
        await store.initIncomingConversation({ jid: held(id)!.jid! });
      }
    }
    // Nothing is expected to change any more, so there is no condition to wait for. The pause
    // gives late work time to show its effect.
    await new Promise((resolve) => setTimeout(resolve, 300));
    const seen = [...ids].map(([change, id]) => change.look(id));
    expect(Object.fromEntries(Object.keys(changes).map((name, place) => [name, seen[place]]))).toEqual(
      Object.fromEntries(Object.entries(changes).map(([name, { result }]) => [name, result])),
    );
  },
);

/** What a newer record says, and what its conversation then has. Each field has its line, so that none is forgotten. */
const news: {
  /**
   * `result` is apart from `told` because a conversation may hold a value in another form: `new
   * Date(7)` is read back as 7, and 'csg.support' as 'support'.
   */
  [Field in keyof Required<CsgConv>]:
    | [told: CsgConv[Field], look: (one: CsgConversation) => unknown, result: unknown]
    | undefined;
} = {
  channel: ['twitter', (one) => one.channel, 'twitter'],
  closed_at: [new Date(7), (one) => one.closedAt, 7],
  csg_id: ['csg.support', (one) => one.csgId, 'support'],
  labels: ['label-delivery', (one) => one.selectedLabelIds, ['label-delivery']],
  pinned: [true, (one) => one.isPinned, true],
  type: ['one-to-one', (one) => one.type, 'one-to-one'],
  // They name the conversation, or its place in the list.
  id: undefined,
  host: undefined,
  with: undefined,
  created_at: undefined,
  created_at_raw: undefined,
  // They decide in which inbox it stands.
  assigned: undefined,
  suggested: undefined,
  suggest_ttl: undefined,
  // Live messages count on top of them.
  first_message: undefined,
  message: undefined,
  sub_convs: undefined,
  total_messages: undefined,
  unread_count: undefined,
};

test('what has changed without a connection comes with the next inboxes', async () => {
  const { id } = store.renderedMyConversations[0]!;
  // Fields with `undefined` drop out here, which leaves six to compare.
  const told = Object.entries(news).flatMap(([field, entry]) => (entry ? [{ field, entry }] : []));
  const { CSG } = await getChatClient();
  const inbox = await CSG.conversationsInMyInbox(
    stores.accountStore.teamJid!,
    { closed: false },
    'mentioned',
  );
  const record = inbox.items.find((item) => item.id === id)!;
  // Alters the record inside `inbox.items`, so the mock below returns it with the news. No event
  // tells of it.
  Object.assign(record, Object.fromEntries(told.map(({ field, entry }) => [field, entry[0]])));
  jest.spyOn(CSG, 'conversationsInMyInbox').mockResolvedValueOnce(inbox);
  await store.getConversations();
  // Looked up by id and not in the rendered list, as the new `closed_at` makes it a closed one.
  const seen = told.map(({ field, entry: [, look] }) => [field, look(held(id)!)]);
  expect(seen).toEqual(told.map(({ field, entry: [, , result] }) => [field, result]));
});
