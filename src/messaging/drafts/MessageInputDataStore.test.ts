import { restartApp, signIn, startApp } from '../../testing/app';
import { ANN } from '../../testing/people';
import { MessageReference } from '../messages/MessageReference';

test('a draft outlives its clearing, its conversation and the app, but not the session', async () => {
  const { messageInputDataStore: drafts } = await startApp();
  await signIn('agent@example.com');
  const draft = drafts.getMessageDataByConversationJid('c');
  Object.assign(draft, { text: '@Ann, hello', noteActive: true, textInputHeight: 40 });
  draft.references = [new MessageReference({ type: 'mention', begin: 0, end: 4, uri: ANN })];
  const copy = draft.copy();
  draft.text = '';
  draft.references[0]!.uri = '';
  expect(drafts.getMessageDataByConversationJid('c')).toBe(draft);
  drafts.setMessageDataForConversationByJid('c', copy);

  const { messageInputDataStore: restored, userStore } = await restartApp();
  const back = restored.getMessageDataByConversationJid('c');
  expect(back).toMatchObject({ text: '@Ann, hello', noteActive: true, textInputHeight: 40 });
  expect(back.references[0]).toMatchObject({ end: 4, uri: ANN });

  await userStore.logout();
  expect(restored.getMessageDataByConversationJid('c').text).toBe('');
  const { messageInputDataStore: next } = await restartApp();
  expect(next.getMessageDataByConversationJid('c').text).toBe('');
});
