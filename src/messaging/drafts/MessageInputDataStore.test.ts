import { fill, toRecord } from '../../app/state/model';
import { MessageReference } from '../messages/MessageReference';
import { ANN } from '../testPeople';
import { MessageInputDataStore } from './MessageInputDataStore';

const mockHandlers: (() => void)[] = [];
jest.mock('../../app/session/coreClient', () => ({
  getCoreClient: async () => ({
    Events: { on: (_event: string, handler: () => void) => mockHandlers.push(handler) },
  }),
}));

test('a draft outlives the app, its clearing and its conversation, but not the session', async () => {
  const store = new MessageInputDataStore();
  const draft = store.getMessageDataByConversationJid('c');
  Object.assign(draft, { text: '@Ann, hello', noteActive: true, textInputHeight: 40 });
  draft.references = [new MessageReference({ type: 'mention', begin: 0, end: 4, uri: ANN })];
  const copy = draft.copy();
  draft.text = '';
  draft.references[0]!.uri = '';
  expect(store.getMessageDataByConversationJid('c')).toBe(draft);
  store.setMessageDataForConversationByJid('c', copy);

  const restarted = new MessageInputDataStore();
  fill(restarted, JSON.parse(JSON.stringify(toRecord(store))));
  const restored = restarted.getMessageDataByConversationJid('c');
  expect(restored).toMatchObject({ text: '@Ann, hello', noteActive: true, textInputHeight: 40 });
  expect(restored.references[0]).toMatchObject({ end: 4, uri: ANN });

  await restarted.init();
  mockHandlers[0]!();
  expect(restarted.getMessageDataByConversationJid('c').text).toBe('');
});
