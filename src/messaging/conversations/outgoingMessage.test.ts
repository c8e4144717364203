/*
 * Checks the pair that `getMessageToSend` yields: the record for the service and the message shown
 * in the conversation. One case sends a file in a known conversation, the other custom data in a
 * new one.
 */
import { parseJid } from '../../app/addresses/persistedJid';
import { NEW_CONVERSATION_ID } from '../../app/appConstants';
import { ANN, BEN, ME, setPeople } from '../../testing/people';
import { FileReference } from '../files/FileReference';
import { AckStatus } from '../messages/ackStatus';
import { Conversation } from './Conversation';
import { getMessageToSend } from './outgoingMessage';

// The fixed id lets both results be checked for the same `m1`, as no input here brings its own.
jest.mock('../../app/session/coreClient', () => ({
  getChatClient: async () => ({ generateMessageId: () => 'm1' }),
  getCoreClient: async () => ({}),
}));

beforeEach(() => {
  jest.useFakeTimers();
  setPeople();
});

afterEach(() => jest.useRealTimers());

const chatWithAnn = (id: string) => Conversation.deserialize({ id, type: 'chat', jid: parseJid(ANN) });

test('a message goes out with its file, and shows as sent meanwhile', async () => {
  const references = [new FileReference({ id: 'f', name: 'a.png' })];
  const { messageData, newMessage } = await getMessageToSend(chatWithAnn('c1'), {
    from: ME,
    body: 'FILE',
    references,
  });
  expect(messageData).toEqual({
    id: 'm1',
    conv_id: 'c1',
    to: ANN,
    body: 'FILE',
    type: 'chat',
    references: [expect.objectContaining({ type: 'file', uri: expect.stringContaining('"name":"a.png"') })],
    acknowledgedStatus: 'SENT',
  });
  expect(newMessage).toMatchObject({
    messageId: 'm1',
    convId: 'c1',
    acknowledged: AckStatus.SENT,
    isArchived: false,
  });
  // The file left as a serialised reference and is read back from it, with its id and name intact.
  expect(newMessage.references).toMatchObject([{ id: 'f', name: 'a.png' }]);
});

test('a new conversation has no id to send, and of custom data goes out what the service knows', async () => {
  const data = { parent_message_from: BEN, secret: 1 };
  const { messageData, newMessage } = await getMessageToSend(chatWithAnn(NEW_CONVERSATION_ID), {
    from: ME,
    body: '',
    data,
  });
  // Checks that the key itself is absent, which `toEqual` would not tell from a key that is
  // undefined.
  expect(messageData).not.toHaveProperty('conv_id');
  expect(messageData.data).toEqual({ parent_message_from: BEN });
  // The author in the custom data takes precedence over `from`, which was `ME`.
  expect(newMessage).toMatchObject({ convId: NEW_CONVERSATION_ID, from: BEN });
});
