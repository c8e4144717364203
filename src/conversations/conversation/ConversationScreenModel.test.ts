/*
 * Drives ConversationScreenModel without rendering anything: the real stores are started, a member
 * signs in, and conversations are opened through the navigation store. Other people act through
 * sessions of their own, so their messages and changes reach the app by way of the service. The
 * tests then change the network, the app state or the clock and wait with when for an observable
 * to reach the expected value. As no component unmounts, a test that needs a screen to end has to
 * call its close function. Tests that hold time have to move it on with pass before delayed work
 * can happen.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { Platform } from 'react-native';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { Message } from '../../messaging/messages/Message';
import { sendText } from '../../messaging/sending/sendText';
import { setNetwork } from '../../platform/device/__mocks__/network';
import { readOut } from '../../platform/device/__mocks__/readOut';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { setAppState } from '../../platform/lifecycle/__mocks__/appState';
import { backAction, navigateAction } from '../../shell/navigation/navigationActions';
import type { GivenParams } from '../../shell/navigation/RouteParams';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import {
  cutLinks,
  finish,
  getService,
  holdTime,
  pass,
  restartApp,
  signIn,
  signInElsewhere,
  startApp,
} from '../../testing/app';
import { ConversationScreenModel } from './ConversationScreenModel';
import { getMessageRows } from './messageRows';

// Takes back the spies and also the replaced Platform.OS, which would otherwise stay 'android' for
// the tests that follow.
afterEach(() => jest.restoreAllMocks());

/**
 * Waits until the conversations are loaded, because the tests look them up synchronously right
 * afterwards. The result holds all stores and open, which can be called repeatedly to stack
 * screens.
 */
async function signInToApp(member: string) {
  const stores = await startApp();
  await signIn(`${member}@example.com`);
  const { conversationsStore, navigationStore } = stores;
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  // The active route has to be read straight after the dispatch, while it is the one just opened.
  // The conversation is spread last, so it wins over one in params. The returned close only runs
  // the model's clean-up and leaves the route in place; tests of leaving call goBack first.
  const open = (conversation: Conversation, params?: GivenParams) => {
    navigationStore.dispatch(navigateAction('Conversation', { ...params, conversation }));
    const navigation = new ScreenNavigation<'conversation'>(navigationStore.getActiveRoute());
    const screen = new ConversationScreenModel(navigation);
    return { screen, navigation, close: screen.show() };
  };
  return { ...stores, open };
}

/** Somebody else writes "News". */
async function write(
  email: string,
  { id, jid, XMPPMessageType: type }: Conversation,
  to = jid!.bare,
): Promise<void> {
  // By default the message goes to the conversation's own address, which suits groups. In a
  // one-to-one chat that address is the writer's, so the caller has to pass the user's address
  // instead.
  const chat = await (await signInElsewhere(email)).XMPP.getClient();
  // The id is derived from the conversation, for example news-roast-log, so a second call for the
  // same conversation would repeat it.
  const message = { id: `news-${id}`, conv_id: id, to, type, body: 'News', references: [] };
  chat.sendMessage({ ...message, acknowledgedStatus: 'SENT' });
}

test.each([
  ['is shown among its neighbours, until the user comes to the newest one', true],
  ['that is gone gives way to the newest messages', false],
])('a searched message %s', async (_case, isThere) => {
  const { conversationsStore, globalSearchStore, open } = await signInToApp('admin');
  const group = conversationsStore.getConversationById('roast-log')!;
  // This screen stays open underneath at the newest messages. The search above it must not replace
  // them, which the later identity check of lower.messages proves.
  const lower = open(group).screen;
  await when(() => group.loadingStatus === 'LOADED' && !group.isUnread);
  const newest = group.messages;
  const { archiveId = '' } = newest[5]!;
  // For the missing message only the last digit is changed: an id ending in 7 then ends in 8, and
  // one ending in 9 ends in 0. The id keeps its length and form but belongs to another place.
  const found = isThere ? archiveId : archiveId.replace(/.$/, (digit) => String((Number(digit) + 1) % 10));
  globalSearchStore.searchedMessageSelectedByUserMessage = Message.deserialize({
    convId: group.id,
    convJid: group.jid!.bare,
    convType: 'GROUP',
    archiveId: found,
  });
  const { screen } = open(group, { messageParams: { archiveId: found } });
  expect(screen.view).toBe('loading');
  await when(() => screen.view === 'messages');
  expect(screen.messages.some((message) => message.archiveId === found)).toBe(isThere);
  // A found message is shown in a window that ends before the newest one, so the screen is not up
  // to date. The fallback shows the newest page and is up to date from the start.
  expect(screen.isUpToDate).toBe(!isThere);
  expect(lower.messages).toBe(newest);

  await write('agent@example.com', group);
  await when(() => group.messages.length > newest.length);
  // Nobody has read it yet.
  await when(() => group.isUnread === isThere);
  // The start of the list is its newer side and the end its older side, while the messages array
  // runs from old to new. Each round loads one more newer page until the window meets the newest
  // messages.
  while (!screen.isUpToDate) {
    await screen.onListStartReached();
  }
  expect(screen.messages.at(-1)!.body).toBe('News');
  // The list still stands at the old one.
  expect(group.isUnread).toBe(isThere);
  // Having loaded the newest message does not make it read. That takes the report that the list
  // really stands at its end.
  screen.onAtEnd(true);
  await when(() => !group.isUnread);
});

test('a guest who has entered a name is called by it as soon as the chat is opened', async () => {
  const { conversationsStore, open } = await signInToApp('agent');
  const guest = conversationsStore.getConversationById('agent-okonkwo')!;
  const rename = (first_name: string) => {
    const { site } = getService();
    getService().act(() => site.db.update('customers', 'c-okonkwo', { first_name, last_name: '' }));
  };
  // Without a first name the guest is called by the phone number, hence the wait for a leading
  // plus sign. The links are cut so that the app fetches this state before the real name is
  // entered.
  rename('');
  cutLinks();
  await when(() => guest.name.startsWith('+'));
  rename('Walter');
  // No link is cut after the second renaming, so opening the chat is the step that has to bring
  // the new name.
  open(guest);
  await when(() => guest.name === 'Walter');
});

test('the scroll position stays when the user reads on from an old message up to the newest one', async () => {
  const { conversationsStore, globalSearchStore, open } = await signInToApp('agent');
  const chat = (await conversationsStore.downloadConversationById('agent-klara'))!;
  expect(chat.conversationsInMergeView).toHaveLength(2);
  const elsewhere = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  const { messages } = await elsewhere.getMessages(chat.jid!.bare, false, 100);
  // Both ids are needed: the archive id to search for the message, and the message id to recognise
  // it in the screen's list at the end.
  const { archiveId, id } = messages[0]!;
  globalSearchStore.searchedMessageSelectedByUserMessage = Message.deserialize({
    convId: chat.id,
    convJid: chat.jid!.bare,
    convType: 'ONE_2_ONE',
    archiveId,
  });
  const { screen } = open(chat, { messageParams: { archiveId } });
  await when(() => screen.view === 'messages' && !screen.isUpToDate);
  while (!screen.isUpToDate) {
    await screen.onListStartReached();
  }
  expect(chat.loadingStatus).toBe('LOADED');
  // The message the user started from has to remain in the list when the newest page is reached.
  // If the list were replaced by that page, the position would be lost.
  expect(screen.messages.some(({ messageId }) => messageId === id)).toBe(true);
});

/** The group with the most messages, after the user has scrolled far back. */
async function readFarBack() {
  // Uses the stores of the running app, so signInToApp must have come first.
  const { conversationsStore } = StoreAwareModel.stores;
  const group = conversationsStore.getConversationById('roast-log')!;
  await conversationsStore.getMessagesForConversation({ conversation: group });
  // Every round adds a page of older messages. The group must have at least 200, or the loop would
  // not end.
  while (group.messages.length < 200) {
    await conversationsStore.expandConversationByBuffer({ conversation: group });
  }
  return group;
}

test('a search opens a chat at what it has found, also when the user has read back to there', async () => {
  const { globalSearchStore, open } = await signInToApp('admin');
  const group = await readFarBack();
  // This message is already in memory, at the newer end of what has been read, so the search has
  // nothing to wait for from the service but must still start at it.
  const lastOfPage = group.messages.at(-1)!;
  globalSearchStore.searchedMessageSelectedByUserMessage = lastOfPage;
  const { screen } = open(group, { messageParams: { archiveId: lastOfPage.archiveId! } });
  await when(() => screen.view === 'messages');
  expect(screen.initialElementArchiveId).toBe(lastOfPage.archiveId);
});

test('an answer that is written far back shows there, and the next text at the end', async () => {
  const { conversationsStore, globalSearchStore, open, userStore } = await signInToApp('admin');
  const group = await readFarBack();
  // Taken before the group is loaded anew in the next step, since it is the oldest message of the
  // long list. Afterwards the search has to open a window away from the newest messages.
  const old = group.firstLoadedMessage!;
  await conversationsStore.getMessagesForConversation({ conversation: group });
  globalSearchStore.searchedMessageSelectedByUserMessage = old;
  const { screen } = open(group, { messageParams: { archiveId: old.archiveId! } });
  await when(() => screen.view === 'messages' && !screen.isUpToDate);

  // The reply belongs to a subtopic of the old message. It must show up as a count of 1 on that
  // message's row within the old window.
  await sendText(conversationsStore.initSubtopic(group, old), { text: 'Still true', references: [] });
  const row = getMessageRows(screen.window, screen.messages).find(
    ({ message }) => message.messageId === old.messageId,
  );
  expect(row?.subConversation?.subConversationRepliesNumber).toBe(1);

  await conversationsStore.createMessage(group, { from: userStore.jid, body: 'By the way' });
  // An ordinary message of the user's own brings the window to the newest messages, so that the
  // user sees what has just been sent.
  expect(screen.isUpToDate).toBe(true);
  expect(screen.messages.at(-1)!.body).toBe('By the way');
});

test('a loaded message shows the labels that others have added and removed', async () => {
  const { open } = await signInToApp('admin');
  const group = await readFarBack();
  const message = group.firstLoadedMessage!;
  const { LabelService, XMPP } = await signInElsewhere('admin@example.com');
  const chat = await XMPP.getClient();
  const { id: labelId } = await LabelService.createLabel('label-urgent');
  await chat.addLabelToMessage(group.id, message.messageId!, labelId);
  // Collects the label arrays of all messages but the changed one. They are compared by identity
  // later, so an equal copy would fail the test. The snapshot is taken before the chat is opened,
  // which may load the messages again.
  const others = () => group.messages.flatMap((one) => (one === message ? [] : [one.selectedLabelIds]));
  const before = others();
  open(group);
  cutLinks();
  await when(() => message.selectedLabelIds.includes(labelId));
  // Those without changes keep their array, so that they aren't redrawn.
  expect(others().every((labels, place) => labels === before[place])).toBe(true);

  await chat.removeLabelFromMessage(group.id, message.messageId!, labelId);
  cutLinks();
  await when(() => !message.selectedLabelIds.includes(labelId));
  // The message is updated in place: it is still the same object after labels were added and
  // removed.
  expect(group.firstLoadedMessage).toBe(message);
});

test('messages are loaded again for their labels only once in each connection', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  const group = conversationsStore.getConversationById('launch')!;
  holdTime();
  // Cutting the links leads to a new connection, and ten seconds are given for it. The spy is set
  // only afterwards, so loading during the reconnection isn't counted.
  cutLinks();
  await pass(10_000);
  const load = jest.spyOn(conversationsStore, 'getConversationMessages');
  for (let opening = 0; opening < 3; opening++) {
    const { close } = open(group);
    await pass(1000);
    close();
  }
  // Three openings in the same connection share one load. Loading at every opening would give 3.
  expect(load).toHaveBeenCalledTimes(1);
});

test('whoever reads back in a busy group stays there', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  const group = conversationsStore.getConversationById('roast-log')!;
  const { screen } = open(group);
  await when(() => group.loadingStatus === 'LOADED');
  const { length } = screen.messages;
  // Loads older messages, so that the user has more than the first page before the group gets
  // busy.
  screen.onListEndReached();
  await when(() => screen.messages.length > length);
  const before = screen.messages;
  const chat = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  const message = { to: group.jid!.bare, type: 'groupchat' as const, body: 'News', references: [] };
  for (let number = 0; number < 100; number++) {
    chat.sendMessage({ ...message, id: `m${number}`, acknowledgedStatus: 'SENT' });
  }
  await when(() => group.lastMessage?.messageId === 'm99');
  // The hundred new messages, m0 to m99, may only be added at the end. If the list were cut down
  // to the newest ones, its beginning would differ from before.
  expect(screen.messages.slice(0, before.length)).toEqual(before);
});

test('saved messages can be read offline, and are reloaded with the connection', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  const group = conversationsStore.getConversationById('roast-log')!;
  await conversationsStore.getMessagesForConversation({ conversation: group });
  setNetwork('none');
  await when(() => !ConnectionStore.connectedOverXMPP);
  // Set by hand to get a conversation that has messages but counts as not loaded. The screen must
  // show them at once instead of waiting for a connection that isn't there.
  group.loadingStatus = 'NOT_LOADED';
  const { screen } = open(group);
  expect(screen.view).toBe('messages');
  setNetwork('wifi');
  await when(() => group.loadingStatus === 'LOADED');
});

test('messages that come while the app is in the background are read when the user is back', async () => {
  // On Android the chat stays connected there for a while.
  jest.replaceProperty(Platform, 'OS', 'android');
  const { conversationsStore, open } = await signInToApp('admin');
  const group = conversationsStore.getConversationById('roast-log')!;
  open(group);
  await when(() => group.loadingStatus === 'LOADED' && !group.isUnread);
  setAppState('background');
  await write('agent@example.com', group);
  await when(() => group.messages.at(-1)!.body === 'News');
  // The chat is on top and its newest message has arrived, yet it stays unread because nobody is
  // looking. Coming back marks it as read in the same step, without waiting.
  expect(group.isUnread).toBe(true);
  setAppState('active');
  expect(group.isUnread).toBe(false);
});

test('messages count as read only in the conversation that is on screen', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  const group = conversationsStore.getConversationById('launch')!;
  open(group);
  await when(() => group.loadingStatus === 'LOADED' && !group.isUnread);
  const chat = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  const parent = { parent_conv: group.id, parent_msg: group.lastLoadedMessage!.messageId! };
  // The answers below go to a thread of the group and not to the group itself. The thread isn't on
  // screen, so they leave the group unread although its chat is open.
  const begun = await chat.createThread({ ...parent, to: group.jid!.bare, private: true });
  const answer = (id: string, data = {}) =>
    chat.sendMessage({
      id,
      conv_id: begun.conv_id,
      to: begun.conv_jid.bare,
      type: 'groupchat',
      body: 'Why?',
      references: [],
      acknowledgedStatus: 'SENT',
      data,
    });
  answer('question', { parent_message_from: 'admin@chat.kalvora.example' });
  answer('answer');
  await when(() => group.isUnread);

  await write('agent@example.com', group);
  await when(() => group.messages.at(-1)!.body === 'News');
  // The count covers the group's own messages, and the one just written was read on arrival. The
  // unread thread doesn't add to it.
  expect(group.unreadMessagesCount).toBe(0);
});

test('a screen reader reads new messages in the open chat: the first at once, many as one, none in the background', async () => {
  jest.replaceProperty(Platform, 'OS', 'android');
  // The mock is shared by the module, so calls from earlier tests are dropped before the texts are
  // compared.
  readOut.mockClear();
  const texts = () => readOut.mock.calls.map(([text]) => text);
  const { conversationsStore, open } = await signInToApp('agent');
  const group = conversationsStore.getConversationById('launch')!;
  open(group);
  await when(() => group.loadingStatus === 'LOADED');
  const chat = await (await signInElsewhere('admin@example.com')).XMPP.getClient();
  // Sends the texts one after the other and then lets one second pass, which is enough for a text
  // that is read at once but not for one that is held back.
  const hear = async (...bodies: string[]) => {
    for (const body of bodies) {
      chat.sendMessage({
        id: body,
        to: group.jid!.bare,
        type: 'groupchat',
        body,
        references: [],
        acknowledgedStatus: 'SENT',
      });
    }
    await pass(1000);
  };
  holdTime();
  await conversationsStore.createMessage(group, { from: 'agent@chat.kalvora.example', body: 'Mine' });
  // The user's own message is not read out.
  expect(texts()).toEqual([]);
  await hear('One');
  const first = ['Ingrid Dahl, One'];
  expect(texts()).toEqual(first);
  // These come within seconds of the first one and are held back. Five seconds later they are read
  // as a single text with their number, the sender and the last body: "3 new" and "Four".
  await hear('Two', 'Three', 'Four');
  expect(texts()).toEqual(first);
  await pass(5000);
  const all = [...first, '3 new, Ingrid Dahl, Four'];
  expect(texts()).toEqual(all);
  // A further quiet stretch, so that the next message would be read at once if the app were in
  // front. Its silence is then due to the background alone.
  await pass(5000);
  setAppState('background');
  await hear('Five');
  setAppState('active');
  await pass(5000);
  expect(group.messages.at(-1)!.body).toBe('Five');
  expect(texts()).toEqual(all);
});

test('leaving with an unfinished text ends the typing indicator', async () => {
  const { conversationsStore, userStore, open } = await signInToApp('admin');
  const [chat] = conversationsStore.renderedConversations;
  const isWriting = () => chat!.typingParticipants.has(userStore.jid);
  const { screen, close } = open(chat!);
  // The text is never sent, so only closing the screen can end the indicator.
  screen.composer.messageTextChange('Hel');
  await when(isWriting);
  close();
  await when(() => !isWriting());
});

test('retry: older messages that failed to load are loaded once there is a connection', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  const group = conversationsStore.getConversationById('roast-log')!;
  const { screen } = open(group);
  await when(() => group.loadingStatus === 'LOADED');
  const { length } = group.messages;
  // While the status is LOADING, the request for older messages achieves nothing. When the status
  // is set back to LOADED, the list grows without a second call, so the model has to remember that
  // older messages were asked for.
  group.loadingStatus = 'LOADING';
  await screen.onListEndReached();
  expect(group.messages).toHaveLength(length);
  group.loadingStatus = 'LOADED';
  await when(() => group.messages.length > length);
});

test('a conversation under another one is kept up to date', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  const lower = conversationsStore.renderedConversations.filter(({ isOneToOne }) => isOneToOne)[9]!;
  open(lower);
  await when(() => lower.loadingStatus === 'LOADED');
  open(conversationsStore.renderedConversations[0]!);
  setNetwork('none');
  await when(() => !ConnectionStore.connectedOverXMPP);
  // Written while the app is offline, so the message can't arrive live. The covered screen has to
  // have its conversation loaded again once there is a connection.
  await write(`${lower.jid!.local}@example.com`, lower, 'admin@chat.kalvora.example');
  setNetwork('wifi');
  await when(() => lower.messages.at(-1)!.body === 'News' && lower.loadingStatus === 'LOADED');
});

test('whoever reads back stays there when the connection comes back while an older page is awaited', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  const group = conversationsStore.getConversationById('roast-log')!;
  const { screen } = open(group);
  await when(() => group.loadingStatus === 'LOADED' && group.olderMessagesBuffer.loadingStatus === 'LOADED');
  for (let page = 0; page < 3; page++) {
    await screen.onListEndReached();
  }
  // The first element is the oldest message after three pages of reading back. It would be missing
  // if the reconnection replaced the list with the newest page.
  const [read] = screen.messages;
  setNetwork('none');
  await when(() => !ConnectionStore.connectedOverXMPP);
  // With the buffer empty, the next page has to come from the service, which can't be reached. The
  // request is therefore not awaited, and the connection returns while the status is LOADING_MORE.
  group.olderMessagesBuffer.clear();
  screen.onListEndReached();
  await when(() => group.loadingStatus === 'LOADING_MORE');
  setNetwork('wifi');
  // The refresh must be seen to start before its end is awaited. Otherwise the next condition
  // could already hold before anything has been refreshed.
  await when(() => conversationsStore.refreshingInitialData);
  await when(() => !conversationsStore.refreshingInitialData && group.loadingStatus === 'LOADED');
  expect(screen.messages).toContain(read);
});

test('whoever reads back stays there though the next connection, too, is lost before it has brought what is new', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  const group = conversationsStore.getConversationById('roast-log')!;
  holdTime();
  const { screen } = open(group);
  await pass(1000);
  for (let page = 0; page < 3; page++) {
    await finish(screen.onListEndReached());
  }
  screen.onAtEnd(false);
  const [read] = screen.messages;
  // Only the next load fails, which falls to the first of the two reconnections. The second one
  // has to catch up without forgetting that the user had read back.
  jest.spyOn(conversationsStore, 'getConversationMessages').mockRejectedValueOnce(new Error('lost'));
  for (let connection = 0; connection < 2; connection++) {
    cutLinks();
    await pass(10_000);
  }
  expect(group.loadingStatus).toBe('LOADED');
  expect(screen.messages).toContain(read);
});

test('retry: older messages that failed to load are loaded even if new ones have come meanwhile', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  const group = conversationsStore.getConversationById('roast-log')!;
  const { screen } = open(group);
  await when(() => group.loadingStatus === 'LOADED' && group.olderMessagesBuffer.loadingStatus === 'LOADED');
  group.olderMessagesBuffer.clear();
  holdTime();
  const load = jest.spyOn(conversationsStore, 'getConversationMessages').mockRejectedValue(new Error('No'));
  const { length } = group.messages;
  // Not awaited yet, so that a new message can come while the failing request for older ones is
  // under way. It makes the list exactly one longer.
  const isAsked = screen.onListEndReached();
  await write('agent@example.com', group);
  await isAsked;
  await pass(100);
  expect(group.messages).toHaveLength(length + 1);
  // From here on loading works again. Nobody asks a second time, so any growth beyond length + 1
  // comes from the retry.
  load.mockRestore();
  await pass(5000);
  expect(group.messages.length).toBeGreaterThan(length + 1);
});

test('race: a new chat goes on in the conversation that the other person has started meanwhile', async () => {
  const { conversationsStore, peopleStore, userStore, open } = await signInToApp('yusuf');
  const dagny = peopleStore.people.find(({ firstName }) => firstName === 'Dagny')!;
  // The conversation exists only in the app so far. It is new and empty, and the other person's
  // message creates the one on the service.
  const { screen } = open(conversationsStore.initOutgoingOneToOneConversation(dagny));
  expect(screen.conversation.isNew).toBe(true);
  expect(screen.view).toBe('empty');
  const other = await (await signInElsewhere('dagny@example.com')).XMPP.getClient();
  other.sendMessage({
    id: 'first',
    to: userStore.jid,
    type: 'chat',
    body: 'Hello Yusuf',
    references: [],
    acknowledgedStatus: 'SENT',
  });
  await when(() => screen.view === 'messages');
  expect(screen.conversation.isNew).toBe(false);
  // The screen must have switched to the store's conversation for that address, or the user would
  // go on writing in the discarded new one.
  expect(screen.conversation).toBe(conversationsStore.getConversationByJid(dagny.jid));
});

test('a new chat that was open when the app ended goes on as the one that the service has created meanwhile', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  setNetwork('none');
  const jid = 'zoe@chat.kalvora.example';
  const { screen } = open(conversationsStore.initOutgoingOneToOneConversation({ jid }));
  // There is no connection, so a failure to send is ignored here. What matters is that the
  // conversation is in the store before the app is restarted.
  sendText(screen.conversation, { text: 'Hello', references: [] }).catch(() => {});
  await when(() => !!conversationsStore.getConversationByJid(jid));

  const stores = await restartApp();
  // The route comes from the restarted app's own navigation store and still leads to the chat as
  // it was when new. A fresh model is built on it, as nothing of the old one survives.
  const navigation = new ScreenNavigation<'conversation'>(stores.navigationStore.getActiveRoute());
  const restored = new ConversationScreenModel(navigation);
  restored.show();
  setNetwork('wifi');
  await when(() => restored.messages.some(({ isArchived }) => isArchived));
  expect(restored.conversation).toBe(stores.conversationsStore.getConversationByJid(jid));
});

test('the conversation on top is the active one, and the screen of an archived one closes', async () => {
  const { conversationsStore, navigationStore, open } = await signInToApp('admin');
  const [first, second] = conversationsStore.renderedConversations;
  const lower = open(first!);
  const upper = open(second!);
  expect(conversationsStore.activeConversationId).toBe(second!.id);
  // Going back comes before closing. The lower screen is then on top and has made its conversation
  // active, so the clean-up of the upper one finds another id and leaves it alone.
  upper.navigation.goBack();
  upper.close();
  expect(conversationsStore.activeConversationId).toBe(first!.id);
  await conversationsStore.archiveConversation(first!);
  await when(() => navigationStore.getActiveRouteName() !== 'Conversation');
  // No conversation screen is open any more while the id is still set, so this clean-up clears it.
  lower.close();
  expect(conversationsStore.activeConversationId).toBeNull();
});

test.each(['another conversation', 'a form'])(
  'the screen of a conversation that ends below %s closes when the user comes back to it, and says why',
  async (above) => {
    const { conversationsStore, navigationStore, notificationsStore, open } = await signInToApp('admin');
    const [first, second] = conversationsStore.renderedConversations;
    open(first!);
    // The form carries the same conversation but is not one of the group's detail screens, so it
    // holds back the closing just as another chat does.
    if (above === 'a form') {
      navigationStore.dispatch(navigateAction('AddPeople', { conversation: first! }));
    } else {
      open(second!);
    }
    const { key } = navigationStore.getActiveRoute();
    await conversationsStore.archiveConversation(first!);
    await when(() => !conversationsStore.getConversationById(first!.id));
    // The archived conversation's screen must not go back yet, because that would also close what
    // lies above it. It closes, with its notification, once the route with this key is gone.
    expect(navigationStore.getActiveRoute().key).toBe(key);
    navigationStore.dispatch(backAction(key));
    expect(navigationStore.getActiveRouteName()).not.toBe('Conversation');
    expect(notificationsStore.pendingNotifications.map(({ title }) => title)).toContain(
      'Conversation archived',
    );
  },
);

test('a conversation that is open on two screens stays active when one of them is closed', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  const [conversation] = conversationsStore.renderedConversations;
  open(conversation!);
  const upper = open(conversation!, { messageParams: { archiveId: '1' } });
  upper.navigation.goBack();
  upper.close();
  // The lower route still shows the same id, so the clean-up of the upper screen must not clear
  // it.
  expect(conversationsStore.activeConversationId).toBe(conversation!.id);
});

test('the list scrolls to the user’s own new message, also in a merge view', async () => {
  const { conversationsStore, userStore, open } = await signInToApp('admin');
  const [shown, joined] = conversationsStore.renderedConversations.filter(({ isOneToOne }) => isOneToOne);
  shown!.setTempMergeViewId('view');
  joined!.setTempMergeViewId('view');
  const { screen } = open(shown!);
  const scrollToEnd = jest.fn();
  // Nothing is rendered, so the list is an object with the one method that the model is expected
  // to call.
  screen.list.current = { scrollToEnd } as unknown as typeof screen.list.current;
  // The message goes to the conversation that was merged in, not to the one that was opened. The
  // list must still scroll, and just once.
  await conversationsStore.createMessage(joined!, { from: userStore.jid, body: 'Here' });
  await waitFor(() => expect(scrollToEnd).toHaveBeenCalledTimes(1));
});

test('a colleague’s first SMS is shown in the open chat after a lost connection', async () => {
  const { conversationsStore, peopleStore, open } = await signInToApp('admin');
  const phones = (jid: string) => peopleStore.getPersonByJid(jid).phones;
  // Looks for a one-to-one chat outside any merge view whose person has a phone number, so that
  // the SMS is what first joins the two.
  const chat = conversationsStore.renderedConversations.find(
    ({ isOneToOne, jid, mergeViewId }) => isOneToOne && !mergeViewId && phones(jid!.bare)[0],
  )!;
  const { screen } = open(chat);
  await when(() => chat.loadingStatus === 'LOADED');
  setNetwork('none');
  const { number } = phones(chat.jid!.bare)[0]!;
  getService().control.smsArrives({ from: number, to: 'admin', text: 'The door code is 4711' });
  await write(`${chat.jid!.local}@example.com`, chat, 'admin@chat.kalvora.example');
  setNetwork('wifi');
  const texts = () => screen.messages.slice(-2).map(({ body }) => body);
  // Both came while the app was offline. They have to appear in the open chat in the order of
  // arrival, the SMS before the message.
  await waitFor(() => expect(texts()).toEqual(['The door code is 4711', 'News']));
});

test('an SMS can be answered although the company hides SMS conversations', async () => {
  const { appViewSettingsStore, conversationsStore, open } = await signInToApp('agent');
  appViewSettingsStore.conversationsSmsHidden = true;
  getService().control.smsArrives({ from: '+46701740691', to: 'agent', text: 'Are you open?' });
  await when(() => conversationsStore.renderedConversations[0]!.isSmsOnly);
  const { composer } = open(conversationsStore.renderedConversations[0]!).screen;
  // Hiding SMS conversations must not take away the number to answer to, which is the one that the
  // SMS came from.
  expect(composer.smsSettings.defaultRecipientNumber).toBe('+46701740691');
});

test('a group without a name asks for one', async () => {
  const { conversationsStore, open } = await signInToApp('admin');
  const group = conversationsStore.renderedConversations.find((one) => one.isGroup && one.isNameEmpty)!;
  const { screen } = open(group);
  // Only the first call fails; later ones reach the real method. The blank name must not get that
  // far, or it would use up the failure meant for the next attempt.
  const rename = jest.spyOn(group, 'renameGroup').mockRejectedValueOnce(new Error('Not now'));
  await screen.handleGroupInputSetName(' ');
  expect(rename).not.toHaveBeenCalled();
  await screen.handleGroupInputSetName('Archive');
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalledWith('Error', 'Not now'));
  // After the failure the prompt stays, so the user can try again. It closes only when the second
  // attempt has renamed the group.
  expect(screen.isGroupNameAskedFor).toBe(true);
  await screen.handleGroupInputSetName('Archive');
  expect(screen.isGroupNameAskedFor).toBe(false);
  expect(group.name).toBe('Archive');
});
