/*
 * Checks what becomes of unsent writing when a session expires, somebody else signs in or the user
 * signs out. Each test begins with a text, a file and a draft made while the service is stopped.
 * Most then call `expire`, which starts the service again and ends the agent's sessions there. All
 * helpers read the shared `stores`, so a test that restarts the app has to assign it anew.
 */
import { when } from 'mobx';
import { userAddress } from '../../../service/src/messaging/addresses';
import { endSessions } from '../../../service/src/sessions/sessions';
import { LoginStatus } from '../../app/session/LoginStatus';
import { flushDocuments } from '../../app/stores/savedDocuments';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { files } from '../../platform/storage/__mocks__/files';
import { storedEntries, storedTexts } from '../../platform/storage/__mocks__/storage';
import { SettingsScreenModel } from '../../settings/menu/SettingsScreenModel';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { StoreRegistry } from '../../start/storeRegistry';
import { restartApp, signIn, signInElsewhere, startApp, startService, stopService } from '../../testing/app';
import { sendFile } from '../sending/sendFile';
import { sendText } from '../sending/sendText';

const AGENT = 'agent@example.com';
const AMARA = userAddress('amara');

let stores: StoreRegistry;

/**
 * Looks the conversation up at each call, so it also works on the stores of a restarted app. The
 * list must be loaded by then, or the result is undefined in spite of the `!`.
 */
const chatWithAmara = () => stores.conversationsStore.getConversationByJid(AMARA)!;

/** Without a connection a text, a file and half a text are written. */
beforeEach(async () => {
  // The tests check exact and last calls of shared mocks, so calls from an earlier test must not
  // count.
  jest.clearAllMocks();
  stores = await startApp();
  await signIn(AGENT);
  // The conversation must be there before the service stops, since the sends below look it up.
  await when(() => stores.conversationsStore.conversationsRefreshState === 'LOADED');
  stopService();
  await sendText(chatWithAmara(), { text: 'On my way', references: [] });
  const plan = { uri: 'file:///plan.pdf', name: 'plan.pdf', type: 'application/pdf' };
  await sendFile(chatWithAmara(), plan).catch(() => {});
  stores.messageInputDataStore.getMessageDataByConversationJid(AMARA).text = 'And then';
});

/** The password was changed on another device, for instance. */
async function expire(): Promise<void> {
  const { jid } = stores.userStore;
  const service = startService();
  service.act(() => void endSessions(service.site, jid));
  // The titled notification is the sign that the app has noticed the end of its session.
  await when(() => stores.notificationsStore.pendingNotifications.some(({ title }) => title));
}

async function textsOnPhone(): Promise<string> {
  // Writes may still be pending; without the flush the texts read could be out of date.
  await flushDocuments();
  // JSON would turn a Map into an empty object, so the entries are spread into arrays first.
  return JSON.stringify([[...storedTexts], Array.from(storedEntries.values(), (held) => [...held])]);
}

test('what waits when a session expires goes out once the same user has signed in again', async () => {
  await expire();
  expect(files.clearKept).toHaveBeenLastCalledWith(['file:///plan.pdf']);
  stores = await restartApp();
  expect(files.clearKept).toHaveBeenLastCalledWith(['file:///plan.pdf']);

  const onMessage = jest.fn();
  const amara = await (await signInElsewhere('amara@example.com')).XMPP.getClient();
  // Amara listens before the agent signs in, because the waiting text goes out on that sign-in and
  // would otherwise be missed.
  amara.on('kv:chat:message', onMessage);
  await signIn(AGENT);
  await when(() => stores.conversationsStore.conversationsRefreshState === 'LOADED');
  await when(() => !!chatWithAmara().messages.find(({ body }) => body === 'On my way')?.isArchived);
  // The arrays must match in length, so a text delivered twice would fail here.
  expect(onMessage.mock.calls).toMatchObject([[{ body: 'On my way' }]]);
  expect(chatWithAmara().pendingMessages).toMatchObject([{ body: 'plan.pdf' }]);
  expect(stores.messageInputDataStore.getMessageDataByConversationJid(AMARA).text).toBe('And then');
  expect(files.remove).not.toHaveBeenCalled();
});

test('what is older than an hour is there again, and goes out only when the user says so', async () => {
  const [text] = chatWithAmara().pendingMessages;
  // Puts the text 100 seconds past the limit of 3,600,000 ms. It is done before the session ends,
  // so that the kept copy carries the older time.
  text!.timestampRaw! -= 3_700_000;
  await expire();
  await signIn(AGENT);
  await when(() => stores.conversationsStore.conversationsRefreshState === 'LOADED');
  expect(chatWithAmara().getMessageById(text!.messageId!)!.acknowledged).toBe('ACKNOWLEDGE_TIME_OUT');
  expect(chatWithAmara().hasUnsentMessage).toBe(true);
});

test('somebody else who signs in never has it, nor does it stay on the phone', async () => {
  await expire();
  // Shows that the text really was stored, without which its absence further down would prove
  // nothing.
  expect(await textsOnPhone()).toContain('On my way');
  await signIn('admin@example.com');
  expect(files.remove.mock.calls).toEqual([['file:///plan.pdf']]);
  expect(await textsOnPhone()).not.toMatch(/On my way|And then|plan\.pdf/);
  await stores.userStore.logout();
  await signIn(AGENT);
  expect(stores.unsentStore.isAnythingWaiting).toBe(false);
  // A sign-out would lose half a text as well.
  stores.messageInputDataStore.getMessageDataByConversationJid(AMARA).text = 'And';
  expect(stores.unsentStore.isAnythingWaiting).toBe(true);
});

test('who signs out is asked before it is lost', async () => {
  const settings = new SettingsScreenModel(new ScreenNavigation(stores.navigationStore.getActiveRoute()));
  settings.onOptionLogoutPress();
  expect(stores.userStore.loginStatus).toBe(LoginStatus.LOGGED_IN);
  const [, text, buttons] = dialogs.alert.mock.lastCall!;
  expect(text).toMatch(/have not been sent yet/);
  // The destructive button is the one that goes on with the sign-out; until it is pressed the user
  // stays logged in.
  buttons!.find(({ style }) => style === 'destructive')!.onPress!();
  expect(stores.userStore.loginStatus).toBe(LoginStatus.LOGGED_OUT);
});
