/*
 * Takes one draft through writing, take(), more writing, an app restart and a logout. The
 * restarted store must hold both texts joined in one draft. After the logout, neither the running
 * store nor the next start may bring them back.
 */
import { restartApp, signIn, startApp } from '../../testing/app';
import { ANN } from '../../testing/people';
import { MessageReference } from '../messages/MessageReference';

test('a draft outlives its conversation and the app, with what was being sent, but not the session', async () => {
  const { messageInputDataStore: drafts } = await startApp();
  await signIn('agent@example.com');
  const draft = drafts.getMessageDataByConversationJid('c');
  const write = (text: string) => {
    draft.text = text;
    draft.references = [new MessageReference({ type: 'mention', begin: 0, end: 4, uri: ANN })];
  };
  write('@Ann, hello');
  draft.noteActive = true;
  draft.take();
  write('@Ann?');
  // The restored draft must have the value from before take(), not this one.
  draft.noteActive = false;
  // A chat that was only opened leaves none behind.
  drafts.getMessageDataByConversationJid('opened');

  const { messageInputDataStore: restored, userStore } = await restartApp();
  expect([...restored.data.keys()]).toEqual(['c']);
  const back = restored.getMessageDataByConversationJid('c');
  expect(back).toMatchObject({ text: '@Ann, hello\n@Ann?', noteActive: true, isLeaving: false });
  // The first text has 11 characters and the line break adds one, so the second mention moves from
  // 0–4 to 12–16.
  expect(back.references.map(({ begin, end }) => back.text.slice(begin, end))).toEqual(['@Ann', '@Ann']);
  expect(back.references[1]).toMatchObject({ uri: ANN });

  await userStore.logout();
  expect(restored.getMessageDataByConversationJid('c').text).toBe('');
  const { messageInputDataStore: next } = await restartApp();
  expect(next.getMessageDataByConversationJid('c').text).toBe('');
});
