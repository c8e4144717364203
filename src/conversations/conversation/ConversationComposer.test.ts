/*
 * Drives ConversationComposer from the outside, with real stores on top of the test service, and
 * looks at what ends up in the input, the conversation and the service. Each test starts the app
 * and signs in anew through signInToApp, then puts a text into messageInput and calls messageSend,
 * or hands a file to onFileSelected. Many steps finish after the awaited call, so the results are
 * awaited with when or waitFor. The race tests hold one step open by a promise that they resolve
 * themselves.
 */
import { waitFor } from '@testing-library/react-native';
import { runInAction, when } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { createCustomError } from '../../app/errors/apiErrors';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import { UserPhone } from '../../people/phones/UserPhone';
import { VirtualNumber } from '../../people/phones/VirtualNumber';
import { setNetwork } from '../../platform/device/__mocks__/network';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { files } from '../../platform/storage/__mocks__/files';
import { getService, signIn, startApp } from '../../testing/app';
import { ConversationComposer } from './ConversationComposer';

const AMARA = 'amara@chat.kalvora.example';

// Forgets the recorded calls, so that dialogs.alert.mock.lastCall and not.toHaveBeenCalled speak
// of the current test alone. Implementations set by spies are not undone by this.
beforeEach(() => {
  jest.clearAllMocks();
});

async function signInToApp() {
  const stores = await startApp();
  await signIn('agent@example.com');
  const { conversationsStore } = stores;
  // Before the list is loaded getConversationByJid may find nothing, and the "!" in the next line
  // would hide that.
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  const chat = conversationsStore.getConversationByJid(AMARA)!;
  const composer = new ConversationComposer(() => chat);
  // Reaches the input only; the typing indicator has its own entry, messageTextChange.
  const write = (text: string) => composer.messageInput.onTextChange(text);
  return { ...stores, chat, composer, write };
}

// The third column is what the input holds afterwards. A text that was not kept comes back in
// front of what was typed meanwhile, joined by a line break; one that was kept must not come back,
// or it would be sent twice.
test.each([
  ['fails', new Error('No'), 'First\nSecond'],
  ['is cancelled', createCustomError({ cancelled: true }), 'First\nSecond'],
  ['was sent all the same', createCustomError({ messageId: 'm' }), 'Second'],
])('a text whose sending %s', async (_case, error, left) => {
  const { composer, conversationsStore, write } = await signInToApp();
  jest.spyOn(conversationsStore, 'createMessage').mockImplementation(async (_chat, { onKept }) => {
    // Only the error with a messageId stands for a message that exists already, so only then is
    // the sender told that the text is kept.
    if ('messageId' in error) {
      onKept?.();
    }
    // Written while the sending is still under way, as by a user who goes on typing.
    write('Second');
    throw error;
  });
  write('First');
  await composer.messageSend();
  expect(composer.messageInput.text).toBe(left);
});

test('the others see the typing indicator until the text is sent', async () => {
  const { chat, composer, userStore, write } = await signInToApp();
  const isWriting = () => chat.typingParticipants.has(userStore.jid);
  write('Hello');
  // Called by hand, since write doesn't lead here. A text that is not empty turns the indicator
  // on.
  composer.messageTextChange('Hello');
  await when(isWriting);
  await composer.messageSend();
  await when(() => !isWriting());
});

test('race: a closed conversation is reopened once, and what is written meanwhile stays', async () => {
  const { chat, composer, write } = await signInToApp();
  runInAction(() => {
    chat.mergeViewId = 'view';
    chat.closed = true;
  });
  // The spy has to sit on the client that the app itself uses, hence it is fetched from the
  // session and not created.
  const client = await getChatClient();
  let open = () => {};
  // The executor runs at once, so open is the real resolver by the time the promise is handed to
  // the mock.
  const reopening = new Promise<void>((resolve) => {
    open = resolve;
  });
  const reopen = jest.spyOn(client, 'reopenMergeView').mockReturnValue(reopening);
  write('Are you there?');
  // Both calls start before either is awaited, like a double tap on the send button.
  const sending = [composer.messageSend(), composer.messageSend()];
  // Only once the reopening has begun is the next text written; it is thus typed while the first
  // one is still waiting.
  await waitFor(() => expect(reopen).toHaveBeenCalled());
  write('Hello?');
  open();
  await Promise.all(sending);
  expect(reopen).toHaveBeenCalledTimes(1);
  // The last message is the first text, so "Hello?" was not swept along when the sending
  // continued.
  expect(chat.messages.slice(-1).map(({ body }) => body)).toEqual(['Are you there?']);
  expect(chat.closed).toBe(false);
  expect(composer.messageInput.text).toBe('Hello?');
});

test('a text in a closed conversation stands there at once, also without a connection', async () => {
  const { chat, composer, write } = await signInToApp();
  runInAction(() => {
    chat.mergeViewId = 'view';
    chat.closed = true;
  });
  setNetwork('none');
  // The network change takes effect with a delay. Sending before the connection is down would test
  // the ordinary case.
  await when(() => !ConnectionStore.connectedOverXMPP);
  write('Are you there?');
  await composer.messageSend();
  expect(chat.lastMessage).toMatchObject({ body: 'Are you there?', isPending: true });
});

test('fallback: a new chat can be started although looking for an earlier one has failed', async () => {
  const { conversationsStore, peopleStore } = await signInToApp();
  const stranger = peopleStore.people.find(({ jid }) => !conversationsStore.getConversationByJid(jid))!;
  const conversation = conversationsStore.initOutgoingOneToOneConversation(stranger);
  // Set by hand in place of a failed request. messageSend returns silently where canWriteIn
  // refuses, so the check on lastMessage also proves that this status doesn't block writing.
  conversation.loadingStatus = 'ERROR';
  const composer = new ConversationComposer(() => conversation);
  composer.messageInput.onTextChange('Hello');
  await composer.messageSend();
  expect(conversation.lastMessage).toMatchObject({ body: 'Hello' });
});

test('a file that fails to upload shows an alert and stays in the conversation', async () => {
  const { chat, composer } = await signInToApp();
  const shown = chat.messages.length;
  // File uploads fail in unit tests.
  await composer.onFileSelected('file://menu', 'Menu.pdf', 'application/pdf');
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalled());
  // One message more than before: the file is added although its upload fails, and counts as
  // unsent.
  expect(chat.messages).toHaveLength(shown + 1);
  expect(chat.hasUnsentMessage).toBe(true);
});

test('a full phone is named as the reason why a file can’t be sent', async () => {
  const { composer } = await signInToApp();
  const full = new Error('File.copy: ENOSPC (No space left on device)');
  // Rejects once only, so the failure doesn't reach later calls of keep.
  jest.spyOn(files, 'keep').mockRejectedValueOnce(full);
  await composer.onFileSelected('file://menu', 'Menu.pdf', 'application/pdf');
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalled());
  // The arguments of the alert are joined, so the match doesn't depend on which of them holds the
  // reason.
  expect(dialogs.alert.mock.lastCall!.join()).toMatch(/out of storage/);
});

test('race: a file that is still being read at the sign-out is not sent by the next user', async () => {
  const { composer, userStore } = await signInToApp();
  const { Conversations } = await getCoreClient();
  const upload = jest.spyOn(Conversations, 'uploadFile');
  let isRead = () => {};
  // Keeps the file in the reading step until isRead is called, which leaves time to change the
  // user in between.
  jest.spyOn(files, 'keep').mockImplementationOnce(async (file) => {
    await new Promise<void>((resolve) => {
      isRead = resolve;
    });
    return file;
  });
  // Not awaited yet. The check of the session at the start of onFileSelected passes here, since
  // the first user is still signed in; the change of user must therefore be noticed after the
  // reading as well.
  const isOver = composer.onFileSelected('file://menu', 'Menu.pdf', 'application/pdf');
  await userStore.logout();
  await signIn('admin@example.com');
  isRead();
  await isOver;
  expect(upload).not.toHaveBeenCalled();
  // The new user is not told either of a failure that belongs to someone else's file.
  expect(dialogs.alert).not.toHaveBeenCalled();
});

test('a text to a colleague’s phone number goes to the chat with them', async () => {
  const { chat, conversationsStore, peopleStore } = await signInToApp();
  const { number } = peopleStore.getPersonByJid(AMARA).phones[0]!;
  // An SMS from the colleague's own number creates a conversation of its own, apart from the chat
  // with them.
  const { conversation: id } = getService().control.smsArrives({
    from: number,
    to: 'agent',
    text: 'At the door',
  });
  await when(() => !!conversationsStore.getConversationById(id)?.lastMessage);
  const phone = conversationsStore.getConversationById(id)!;
  // The conversation first counts as SMS only. Sending has to wait until it is recognised as
  // belonging to a colleague, as the text is written without selecting SMS.
  await when(() => !phone.isSmsOnly);
  const composer = new ConversationComposer(() => phone);
  composer.getSenderAndRecipientNumbers();
  expect(composer.smsSettings.defaultRecipientNumber).toBe(number);
  composer.messageInput.onTextChange('Coming');
  await composer.messageSend();
  expect(chat.lastMessage).toMatchObject({ body: 'Coming' });
  expect(phone.mergeViewId).toBeTruthy();
  // The shared mergeViewId is what ties the phone's conversation and the chat together.
  expect(chat.mergeViewId).toBe(phone.mergeViewId);
});

test('a text is sent as SMS only while SMS is selected', async () => {
  const { composer, peopleStore, write } = await signInToApp();
  const { number } = peopleStore.getPersonByJid(AMARA).phones[0]!;
  composer.getSenderAndRecipientNumbers();
  for (const text of ['By chat', 'By SMS', 'By chat again']) {
    write(text);
    await composer.messageSend();
    // Each click toggles the choice: off for the first text, on for the second, off again for the
    // third. The match on the array also checks its length, so one letter too many fails the test.
    composer.messageInput.onSmsClick();
  }
  await waitFor(() =>
    expect(getService().control.letters({ recipient: number })).toMatchObject([{ body: 'By SMS' }]),
  );
});

test('an SMS is sent to the number in the service’s format', async () => {
  const { composer, write } = await signInToApp();
  // A national number with spaces and a dash; the leading 0 becomes +46 on the way to the service.
  composer.smsSettings.defaultRecipientNumber = '070-174 06 99';
  composer.messageInput.onSmsClick();
  write('On my way');
  await composer.messageSend();
  await waitFor(() =>
    expect(getService().control.letters({ recipient: '+46701740699' })).toMatchObject([
      { body: 'On my way' },
    ]),
  );
});

test('by default SMS are sent from a number of the user’s country, and not to an office phone', async () => {
  const { composer, peopleStore, userStore } = await signInToApp();
  const virtualNumber = (phoneNumber: string, country: string, smsEnabled = true) =>
    Object.assign(new VirtualNumber(), { phoneNumber, country, smsEnabled });
  const phone = (number: string, type: string) => Object.assign(new UserPhone(), { number, type });
  // Four rules at once: "+461" drops out because it can't send SMS, "+462" moves ahead of "+1" for
  // its country, the first sender left becomes the default, and "100" is skipped as an office
  // phone.
  runInAction(() => {
    userStore.virtualNumbers = [
      virtualNumber('+1', 'USA'),
      virtualNumber('+461', 'SWE', false),
      virtualNumber('+462', 'SWE'),
    ];
    userStore.location.country = 'SWE';
    peopleStore.getPersonByJid(AMARA).phones = [phone('100', 'sip'), phone('+4670', 'regular')];
  });
  composer.getSenderAndRecipientNumbers();
  expect(composer.smsSettings.senderNumbers.map(({ phoneNumber }) => phoneNumber)).toEqual(['+462', '+1']);
  expect(composer.smsSettings).toMatchObject({
    defaultSenderNumber: '+462',
    defaultRecipientNumber: '+4670',
  });
});

test('optimistic update: a text to the phone of a colleague without a chat is shown before the service answers', async () => {
  const { conversationsStore, peopleStore } = await signInToApp();
  // Needs a colleague who has a phone but no chat yet, so that no existing conversation can take
  // the text.
  const colleague = peopleStore.people.find(
    ({ jid, phones }) => phones[0] && !conversationsStore.getConversationByJid(jid),
  )!;
  const { conversation: id } = getService().control.smsArrives({
    from: colleague.phones[0]!.number,
    to: 'agent',
    text: 'At the door',
  });
  await when(() => !!conversationsStore.getConversationById(id)?.lastMessage);
  const phone = conversationsStore.getConversationById(id)!;
  await when(() => !phone.isSmsOnly);
  const composer = new ConversationComposer(() => phone);
  setNetwork('none');
  composer.messageInput.onTextChange('Coming');
  // Deliberately not awaited: the text has to appear while the network is off, whether or not the
  // sending has finished.
  composer.messageSend();
  const shown = () => phone.mergedMessages.filter(({ body }) => body === 'Coming');
  // Exactly one, so the text must not show up twice in the merged view. The timeout makes a
  // failure reject instead of waiting for ever.
  await when(() => shown().length === 1, { timeout: 3000 });
  setNetwork('wifi');
  await when(() => shown().every(({ isPending }) => !isPending), { timeout: 3000 });
});
