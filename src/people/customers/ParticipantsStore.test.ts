import type { Customer } from 'core-client';
import { emptyMap } from '../../app/state/model';
import { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { Message } from '../../messaging/messages/Message';
import { setStores } from '../../testing/stores';
import { Participant } from './Participant';
import { ParticipantsStore } from './ParticipantsStore';

const csgService = { getParticipantDetails: jest.fn(), getParticipantDetailsByJid: jest.fn() };
const CSG = { conversationsByParticipant: jest.fn(), getMessages: jest.fn() };
const client = { Csg: csgService, XMPP: { getClient: async () => ({ CSG }) } };
const userStore = { ask: jest.fn() };

let store: ParticipantsStore;
let customer: Participant;
const inbox = {
  changeWatch: { hasChanged: () => false },
  conversations: emptyMap<CsgConversation>(),
  getConversationById: (id: string) => inbox.conversations.get(id),
  createConversation: CsgConversation.deserialize,
  setSuggestedPersonToConversation() {},
  loadConversationsData: jest.fn(),
  mapConversationMessages: (page: object) => page,
};

beforeEach(() => {
  jest.resetAllMocks();
  inbox.conversations.clear();
  inbox.loadConversationsData.mockImplementation(async (items: { id: string; created_at: number }[]) =>
    items.map(({ id, created_at }) => conversation(id, created_at)),
  );
  csgService.getParticipantDetails.mockImplementation(async (id: string) => record(id));
  csgService.getParticipantDetailsByJid.mockImplementation(async (jid: string) => record(jid.split('@')[0]!));
  userStore.ask.mockImplementation((request: (service: typeof client) => unknown) => request(client));
  store = new ParticipantsStore();
  setStores({
    participantsStore: store,
    conversationPeopleStore: { loadAuthors() {} },
    csgConversationsStore: inbox,
    accountStore: { teamJid: 'team@x' },
    userStore,
    imagesStore: { makeAvatar() {} },
  });
  customer = Participant.deserialize(record('1') as Customer);
});

function record(id: string): Partial<Customer> {
  if (id === 'down') {
    throw new Error('down');
  }
  return id === 'empty' ? {} : { participant_id: id, participant_jid: `${id}@x` };
}

function conversation(id: string, createdAt: number): CsgConversation {
  return CsgConversation.deserialize({ id, createdAt, createdAtRaw: `raw ${createdAt}`, participantId: '1' });
}

test('customers are asked for once, and who fails keeps nobody back', async () => {
  await store.getParticipantsDetails(['1', 'down', 'empty', '2']);
  await store.getParticipantsDetailsByJid(['2@x', '3@x']);
  expect(store.existingParticipantIds).toEqual(['1', '2', '3']);
  expect(store.existingParticipantJids).toEqual(['1@x', '2@x', '3@x']);

  const known = store.getParticipantById('1');
  await store.getParticipantsDetails(['1', '2']);
  expect(csgService.getParticipantDetails).toHaveBeenCalledTimes(4);
  await store.getParticpantDetails('1');
  const [anew, unknown] = store.getParticipantsByIds(['1', 'x']);
  expect(anew).not.toBe(known);
  expect(store.getParticipantByJid('1@x')).toBe(anew);
  expect(unknown).toBeUndefined();
});

test("a customer's conversations come page by page and are the same objects as the inbox's", async () => {
  const held = conversation('b', 2);
  inbox.conversations.set('b', held);
  const page = (...items: [string, number][]) => ({
    items: items.map(([id, created_at]) => ({ id, created_at })),
    rsm: { count: 12 },
  });

  CSG.conversationsByParticipant.mockRejectedValueOnce(new Error('down'));
  await expect(store.getParticipantConversations(customer)).rejects.toThrow('down');
  expect(customer.conversationsLoadState).toBe('ERROR');
  await expect(store.expandConversations(customer)).resolves.toEqual([]);
  expect(CSG.conversationsByParticipant).toHaveBeenCalledTimes(1);

  CSG.conversationsByParticipant.mockResolvedValueOnce(page(['a', 1], ['b', 2]));
  await store.getParticipantConversations(customer);
  expect(customer).toMatchObject({ conversationsLoadState: 'LOADED', conversationsNumber: 12 });
  expect(customer.conversations.get('b')).toBe(held);

  CSG.conversationsByParticipant.mockResolvedValueOnce(page(['c', 3]));
  await store.expandConversations(customer);
  expect(CSG.conversationsByParticipant).toHaveBeenLastCalledWith(
    expect.objectContaining({ after: 'raw 2' }),
  );

  const reloaded = conversation('c', 3);
  inbox.conversations.set('c', reloaded);
  inbox.conversations.set('not looked through', conversation('d', 4));
  // Closed, or taken by a colleague.
  inbox.conversations.delete('b');
  expect([...customer.conversations.keys()]).toEqual(['a', 'b', 'c']);
  expect(customer.conversations.get('c')).toBe(reloaded);
});

test('a page of conversations that comes after a sign-out is dropped', async () => {
  userStore.ask.mockRejectedValueOnce(new Error('signed out'));
  await expect(store.getParticipantConversations(customer)).rejects.toThrow('signed out');
  expect(inbox.loadConversationsData).not.toHaveBeenCalled();
});

test('merged messages are loaded until there are enough, and then shown together', async () => {
  const page = (times: number[], resultsExploited: boolean) => ({
    messages: times.map((time) =>
      Message.deserialize({ messageId: `${time}`, archiveId: `${time}`, timestampRaw: time }),
    ),
    markers: [],
    resultsExploited,
  });
  CSG.getMessages
    .mockResolvedValueOnce(page([7, 8, 9], false))
    .mockResolvedValueOnce(page([4, 5, 6], false))
    .mockResolvedValueOnce(page([1, 2, 3], true));

  const merged = (await customer.getMergedMessages(true, 5))!;
  expect(CSG.getMessages.mock.calls.map(([{ before }]) => before)).toEqual([undefined, '7']);
  expect(merged.messages).toHaveLength(6);

  await customer.getMergedMessages(false);
  await customer.getMergedMessages(false);
  expect(CSG.getMessages).toHaveBeenCalledTimes(3);
  expect(merged.messages).toHaveLength(9);
  expect(customer.isMergedMessagesLoaded).toBe(true);
});
