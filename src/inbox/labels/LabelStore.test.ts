import { Conversation } from '../../messaging/conversations/Conversation';
import { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { Message } from '../../messaging/messages/Message';
import { setStores } from '../../testing/stores';
import { LabelStore } from './LabelStore';

const calls: unknown[][] = [];
const mockRecorded =
  (name: string, answer?: unknown) =>
  async (...args: unknown[]) => {
    calls.push([name, ...args]);
    return answer;
  };
const label = { id: 'l1', label_type: { id: 't1' } };
const operations = (owner: string) =>
  Object.fromEntries(
    [
      'addLabelToConversation',
      'removeLabelFromConversation',
      'addLabelToMessage',
      'removeLabelFromMessage',
    ].map((name) => [name, mockRecorded(`${owner}.${name}`)]),
  );
const mockClient = {
  XMPP: { getClient: async () => mockChat },
  LabelService: {
    setLabelTypeProperty: mockRecorded('setLabelTypeProperty'),
    createLabel: mockRecorded('createLabel', label),
    deleteLabel: mockRecorded('deleteLabel'),
  },
};
const mockChat = { ...operations('chat'), CSG: operations('inbox') };
jest.mock('../../app/session/coreClient', () => ({
  getCoreClient: async () => mockClient,
  getChatClient: async () => mockChat,
}));

const regular = Object.assign(new Conversation(), { id: 'c', type: 'chat', jid: { bare: 'c@x' } });
const inbox = Object.assign(new CsgConversation(), { id: 'c', type: 'one-to-one', jid: { bare: 'c@x' } });

const userStore = {
  ask: jest.fn(async (request: (client: typeof mockClient) => unknown) => request(mockClient)),
};

test.each([
  ['chat', regular, 'c', { conversation_id: 'c' }],
  ['inbox', inbox, 'c@x', { csg_conversation_id: 'c@x' }],
])(
  'labels come and go on conversations and messages of the %s',
  async (owner, conversation, name, properties) => {
    const getPresent = (one: unknown) => one;
    setStores({
      conversationsStore: { getPresent },
      csgConversationsStore: { getPresent },
      labelStore: new LabelStore(),
      userStore,
    });
    const message = Message.deserialize({ messageId: 'm' });
    for (const labelled of [conversation, message]) {
      calls.length = 0;
      await labelled.addLabel(conversation, 't1');
      expect(labelled.isLabelTypeSelected('t1')).toBe(true);
      await labelled.removeLabel(conversation, 't1');
      expect(labelled.selectedLabelIds).toEqual([]);
      expect(calls).toEqual(
        labelled === message
          ? [
              ['createLabel', 't1'],
              [`${owner}.addLabelToMessage`, name, 'm', 'l1'],
              [`${owner}.removeLabelFromMessage`, name, 'm', 'l1'],
              ['deleteLabel', 'l1'],
            ]
          : [
              ['setLabelTypeProperty', 't1', Object.keys(properties)[0]],
              ['createLabel', 't1', { properties }],
              [`${owner}.addLabelToConversation`, name, 'l1'],
              [`${owner}.removeLabelFromConversation`, name, 'l1'],
            ],
      );
    }
  },
);

test('a label that is put on while its user signs out is not for the next one', async () => {
  const labelStore = new LabelStore();
  setStores({ labelStore, userStore });
  userStore.ask.mockRejectedValueOnce(new Error('signed out'));
  await expect(labelStore.addLabelToMessage(regular, 'm', 't1')).rejects.toThrow('signed out');
  expect(labelStore.labelTypes.size).toBe(0);
});
