/*
 * Checks that what a user sends still arrives when the app is left, suspended or ended in the
 * middle of it, and that the connection is closed once nothing holds it. Most tests open a chat
 * through openChat, replace the upload with one of a chosen length or outcome, and move the app
 * out of sight while held time is passed on. A second signed-in user counts the messages that
 * arrive, and the mocked background task shows whether the app still asks the system for time.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { userAddress } from '../../../service/src/messaging/addresses';
import { ConversationComposer } from '../../conversations/conversation/ConversationComposer';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { setAppState } from '../../platform/lifecycle/__mocks__/appState';
import { hasBackgroundTask } from '../../platform/lifecycle/__mocks__/backgroundTask';
import {
  holdTime,
  pass,
  signIn,
  signInElsewhere,
  silenceLinks,
  startApp,
  startService,
  stopApp,
  stopService,
} from '../../testing/app';
import { getCoreClient } from '../session/coreClient';
import { LoginStatus } from '../session/LoginStatus';
import { ConnectionStore } from './ConnectionStore';

/**
 * The id is found again in the references of the message that is sent at the end.
 */
const record = { id: 'photo', type: 'FILE', name: 'p.jpg', size: '9B', extension: 'jpg', resolutions: {} };
const UPLOADED = { ...record, original_resolution: '', url: 'https://files.example/p' };

// The spies sit on objects that outlast a test, such as the global fetch.
afterEach(() => jest.restoreAllMocks());

/** A chat with somebody who hears what is written in it. */
async function openChat() {
  const { conversationsStore } = await startApp();
  await signIn('agent@example.com');
  // Before the conversations are loaded the chat may not be found by its address.
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  const chat = conversationsStore.getConversationByJid(userAddress('amara'))!;
  const heard = jest.fn();
  (await (await signInElsewhere('amara@example.com')).XMPP.getClient()).on('kv:chat:message', heard);
  const upload = jest.spyOn((await getCoreClient()).Conversations, 'uploadFile');
  // Comes last, because the sign-ins and the loading above wait for things that no pass moves on.
  holdTime();
  return { chat, composer: new ConversationComposer(() => chat), heard, upload };
}

/**
 * Under held time this ends only when a test has passed that many milliseconds.
 */
const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

test('a file still arrives after the user has left, and then the app lets go of the connection', async () => {
  const { composer, heard, upload } = await openChat();
  upload.mockImplementation(() => wait(8000).then(() => UPLOADED));
  composer.onFileSelected('file:///p.jpg', 'p.jpg', 'image/jpeg');
  await pass(100);
  setAppState('background');
  // At 7.1 s the upload of 8 s is still running and keeps the background task. At 9.1 s it is
  // done, the message is out, and both the connection and the task are gone.
  await pass(7000);
  expect(hasBackgroundTask()).toBe(true);
  await pass(2000);
  expect(heard).toHaveBeenCalledTimes(1);
  expect(ConnectionStore.connectedOverXMPP).toBe(false);
  expect(hasBackgroundTask()).toBe(false);
});

test('who leaves with nothing to send still has the time to close the connection', async () => {
  await openChat();
  setAppState('background');
  await pass(100);
  expect(ConnectionStore.connectedOverXMPP).toBe(false);
  // Closing the connection counts as outgoing work too, so the task outlasts the disconnect for a
  // moment and the service can still learn of it.
  expect(hasBackgroundTask()).toBe(true);
  await pass(1000);
  expect(hasBackgroundTask()).toBe(false);
});

test('a text arrives that was written on a dead line right before the user left', async () => {
  const { chat, composer } = await openChat();
  silenceLinks();
  composer.messageInput.onTextChange('On my way');
  composer.messageSend();
  setAppState('background');
  // The silent link gives no answer, so the text is still pending after 9 s. It has to get through
  // by 14 s, well within the 25 s that sending may hold the connection.
  await pass(9000);
  expect(chat.pendingMessages).toHaveLength(1);
  await pass(5000);
  expect(chat.pendingMessages).toEqual([]);
  expect(ConnectionStore.connectedOverXMPP).toBe(false);
});

test('who leaves while signing in is signed in on return', async () => {
  const { userStore } = await startApp();
  const { XMPP } = await getCoreClient();
  // Bound before the spy takes its place, so that the replacement can leave the app first and then
  // really connect.
  const connect = XMPP.connect.bind(XMPP);
  jest.spyOn(XMPP, 'connect').mockImplementationOnce((...asked) => {
    setAppState('background');
    return connect(...asked);
  });
  await signIn('agent@example.com');
  expect(userStore.loginStatus).toBe(LoginStatus.LOGGED_IN);
});

test('a file that the system has cut off goes out by itself when the user is back', async () => {
  const { chat, composer, heard, upload } = await openChat();
  // The first upload fails after 60 s, long after the user has left; the next one succeeds at
  // once.
  upload.mockImplementationOnce(async () => {
    await wait(60_000);
    throw new Error('The network connection was lost');
  });
  upload.mockResolvedValue(UPLOADED);
  composer.onFileSelected('file:///p.jpg', 'p.jpg', 'image/jpeg');
  await pass(100);
  setAppState('background');
  // After 25 s the connection is closed although the upload is still under way.
  await pass(25_000);
  expect(ConnectionStore.connectedOverXMPP).toBe(false);
  // The upload has failed by now, but nothing is repeated out of sight. The return brings the
  // second try, and the user sees no alert about the first.
  await pass(60_000);
  expect(heard).not.toHaveBeenCalled();
  setAppState('active');
  await pass(1000);
  expect(heard).toHaveBeenCalledTimes(1);
  expect(chat.pendingMessages).toEqual([]);
  expect(dialogs.alert).not.toHaveBeenCalled();
});

test('a file on its way when the app ended goes out by itself, also if the next start has no connection yet', async () => {
  const { chat, composer, upload } = await openChat();
  // From here on the test waits for real progress across a restart, not for held time.
  jest.useRealTimers();
  // An upload that never ends stands for the one that is cut short when the app ends.
  upload.mockReturnValue(new Promise(() => {}));
  composer.onFileSelected('file:///p.jpg', 'p.jpg', 'image/jpeg');
  await when(() => chat.pendingMessages.length === 1);
  await stopApp();

  let isOnline = false;
  const send = jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async () => (isOnline ? Response.json(UPLOADED) : Promise.reject(new Error())));
  stopService();
  const { conversationsStore } = await startApp();
  // Going online only after this call makes sure that the new start has already tried once in
  // vain.
  await waitFor(() => expect(send).toHaveBeenCalled());
  isOnline = true;
  startService();
  const sameChat = conversationsStore.getConversationByJid(userAddress('amara'))!;
  await when(() => !sameChat.pendingMessages.length);
  // An empty list of pending messages alone would not show that the file was sent, so the last
  // message must refer to it.
  expect(sameChat.lastMessage!.references).toMatchObject([{ id: 'photo' }]);
});
