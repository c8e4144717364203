/*
 * Drives a ConversationsStore in a running app against a service that the test can steer, and
 * checks that the store ends up agreeing with what colleagues and the user's other devices have
 * done. Each test starts signed in with the list loaded; further clients then act on the same
 * service, and `when` waits until the effect has reached the store. Lost connections are played
 * with setNetwork and the passing of time with holdTime and pass. Races are forced by replacing a
 * client method, so that something happens between a request and its answer.
 */
import type {
  ChatClient,
  ChatEvents,
  CoreClient,
  LiveMessage,
  OutgoingMessage,
  Reference,
} from 'core-client';
import { connectionLost } from 'core-client/failure';
import { reaction, runInAction, when } from 'mobx';
import { parseJid } from '../app/addresses/persistedJid';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import { appEventNames, EventBus } from '../app/events/eventBus';
import { getChatClient, getCoreClient } from '../app/session/coreClient';
import { flushDocuments } from '../app/stores/savedDocuments';
import { setNetwork } from '../platform/device/__mocks__/network';
import { files } from '../platform/storage/__mocks__/files';
import { storedEntries } from '../platform/storage/__mocks__/storage';
import type { StoreRegistry } from '../start/storeRegistry';
import {
  finish,
  getService,
  holdTime,
  pass,
  restartApp,
  signIn,
  signInElsewhere,
  startApp,
} from '../testing/app';
import type { ConversationsStore } from './ConversationsStore';
import { Conversation } from './conversations/Conversation';
import { createNewOneToOneConversationWithInvite } from './conversations/createNewOneToOneConversationWithInvite';
import { sendFile } from './sending/sendFile';
import { sendText } from './sending/sendText';
import { liveEvents } from './stores/liveEvents';

const ME = 'admin@chat.kalvora.example';
const MATEO = 'agent@chat.kalvora.example';
const ANNA = 'anna-berg@chat.kalvora.example';
/** Nobody has it. */
const NUMBER = '+46701740690';

/**
 * Shared by all tests and set again before each one. A test that calls restartApp has to assign
 * `store` itself, and `service` too if it replaces methods on it, because the earlier objects
 * belong to the app before the restart.
 */
let stores: StoreRegistry;
let store: ConversationsStore;
let chat: ChatClient;
let service: CoreClient;

// The wait for LOADED matters because the tests look up conversations at once and assert with `!`
// that they are there. The two clients are fetched after the sign-in, and the tests replace
// methods on these very objects to reach the calls that the store makes.
beforeEach(async () => {
  stores = await startApp();
  store = stores.conversationsStore;
  await signIn('admin@example.com');
  await when(() => store.conversationsRefreshState === 'LOADED');
  [chat, service] = [await getChatClient(), await getCoreClient()];
});

/**
 * Signs in beside the app under test and keeps just the chat client. What it does comes to the
 * store by way of the service, not by a direct call.
 */
const signInChat = async (email: string) => (await signInElsewhere(email)).XMPP.getClient();

/** Yields the guest's address, and how somebody comes by the link in the invitation with an account. */
async function inviteGuest({ InviteService }: CoreClient) {
  const [invited] = await InviteService.sendConversationInvite({
    invitee_list: [{ first_name: 'Gus', last_name: '', invitee_email: 'gus@example.org' }],
  });
  const [letter] = getService().control.letters({ recipient: 'gus@example.org' });
  // The code is cut out of the letter as the guest would receive it, so the tests go through the
  // link itself and not through the answer to the invitation.
  const link = /conversation_invitation\/(\S+)/.exec(letter!.body)![1]!;
  // Handed back instead of run here, because the callers differ in what has to happen before the
  // guest has an account. The link is first exchanged for a token, and the token is what joins the
  // account to the conversation.
  const come = async ({ InviteService: own }: CoreClient) => {
    const { invite_token } = await own.getConversationInviteInfo(link);
    await own.joinToConversationFromInviteLink(invite_token);
  };
  return { guest: invited!.invitee_jid!, come };
}

/**
 * One counter for both builders, not reset between tests, so no two messages share an id: if the
 * first one built is elsewhere-1, the next is live-2 or elsewhere-2.
 */
let lastId = 0;
/**
 * The given fields are spread last and so win over the defaults: { type: 'chat' } replaces
 * 'groupchat', and { references } replaces the empty list.
 */
const outgoing = (to: string, conv_id: string, fields: Partial<OutgoingMessage> = {}): OutgoingMessage => ({
  id: `elsewhere-${++lastId}`,
  conv_id,
  to,
  body: 'Hello',
  type: 'groupchat',
  references: [],
  acknowledgedStatus: 'SENT',
  ...fields,
});

/**
 * Builds a message in the form in which it arrives, with parsed addresses where `outgoing` has
 * plain strings. Tests pass it straight to the receiver and so decide themselves when it comes,
 * without the service knowing of it.
 */
const incoming = (fields: Partial<LiveMessage>): LiveMessage => ({
  id: `live-${++lastId}`,
  conv_id: '',
  from: parseJid(`${MATEO}/device`),
  to: parseJid(ME),
  body: 'Hello',
  references: [],
  channel: 'chat',
  labels: '',
  stanza_id: { id: '1b2c3d4e5f6g' },
  ...fields,
});

test('a group that is renamed without a connection keeps a newer name', async () => {
  const group = store.getConversationById('lunch')!;
  const colleague = await signInChat('agent@example.com');
  setNetwork('none');
  // Left unawaited, since it can't finish without a connection. Meanwhile the colleague's name
  // reaches the service first, so this older wish has to be rejected once the network is back, and
  // not overwrite 'Ramen'.
  const renaming = group.renameGroup('Lunch');
  await colleague.changeRoomName({ id: group.jid!.bare, name: 'Ramen' });
  setNetwork('wifi');
  await expect(renaming).rejects.toMatchObject({ detail: expect.stringContaining('renamed') });
  await when(() => group.name === 'Ramen');
});

test('a message that was lost while the connection came back is there soon after', async () => {
  const colleague = await signInChat('agent@example.com');
  const held = store.getConversationByJid(MATEO)!;
  await store.getMessagesForConversation({ conversation: held });
  // From here on time moves by `pass`, which lets the test place its two checks exactly: about 2
  // seconds after the connection returns the message is still missing, and about 7 seconds after
  // it the message must be there.
  holdTime();
  setNetwork('none');
  await pass(100);
  setNetwork('wifi');
  await pass(1000);
  const lost = outgoing(ME, held.id);
  // Swallows one delivery. The service has passed the message on and sees nothing wrong, so the
  // store can get it only by asking again on its own.
  jest.spyOn(store.receiver, 'pushNewMessage').mockResolvedValueOnce();
  colleague.sendMessage(lost);
  await pass(1000);
  expect(held.getMessageById(lost.id)).toBeUndefined();
  await pass(5000);
  expect(held.getMessageById(lost.id)).toBeDefined();
});

test('what fails once is retried without a new connection', async () => {
  const [colleague, otherDevice] = [
    await signInChat('agent@example.com'),
    await signInChat('admin@example.com'),
  ];
  const failure = new Error('Out of order');
  const held = store.getConversationByJid(MATEO)!;
  // The default argument is evaluated at each call, so every call sends a message with a new id.
  // The unread count must be 0 beforehand, because the wait is for exactly 1; that is why each use
  // is followed by a step that reads the message.
  const receive = async (message = outgoing(ME, held.id)) => {
    colleague.sendMessage(message);
    await when(() => held.unreadMessagesCount === 1);
    return message.id;
  };

  const id = await receive();
  // Just the first confirmation fails. The checks look at the last call and at the count that the
  // service gives the other device, so clearing the count locally would not be enough to pass.
  const confirm = jest.spyOn(chat, 'confirmMessageDisplayed').mockRejectedValueOnce(failure);
  await store.markAsRead(held.id);
  expect(confirm).toHaveBeenLastCalledWith(MATEO, id, 'chat');
  expect((await otherDevice.getConversationById(held.id))!.unread_count).toBe(0);

  const next = await receive();
  // Here the reading happens on the other device. The next lookup of a record fails, and the local
  // count still has to come down to 0 without the network having changed.
  jest.spyOn(chat, 'getConversationById').mockRejectedValueOnce(failure);
  await otherDevice.confirmMessageDisplayed(MATEO, next, 'chat');
  await when(() => held.unreadMessagesCount === 0);

  const group = store.getConversationById('launch')!;
  const begun = await colleague.createThread({
    parent_conv: group.id,
    parent_msg: group.lastMessage!.messageId!,
    to: group.jid!.bare,
    private: true,
  });
  // The store doesn't know this thread yet, so it has to be fetched for the message that arrives
  // in it. With the first room lookup failing, a second one must bring the thread together with
  // its message.
  jest.spyOn(chat, 'getRoomInfo').mockRejectedValueOnce(failure);
  const answer = outgoing(begun.conv_jid.bare, begun.conv_id);
  colleague.sendMessage(answer);
  await when(() => store.getConversationById(begun.conv_id)?.lastMessage?.messageId === answer.id);

  const [subtopic] = store.subTopics;
  // Marked stale by hand, so that there is a setting to be fetched. The awaited call may finish
  // only after the failed request has been repeated, since the mark is checked right after it.
  subtopic!.isMuteSettingStale = true;
  jest.spyOn(service.Conversations, 'getSubTopicsNotificationsSettings').mockRejectedValueOnce(failure);
  await store.threads.initializeMuteSettingsOfSubTopics();
  expect(subtopic!.isMuteSettingStale).toBe(false);

  // Has to be in place before the SMS arrives, which is what makes the store look for the sender.
  // The name at the top of the list shows that the search was made again.
  jest.spyOn(service.User, 'findUser').mockRejectedValueOnce(failure);
  const { number } = getService().site.db.one<{ number: string }>(
    "SELECT number FROM phones WHERE user_id = 'petra'",
  )!;
  getService().control.smsArrives({ from: number, to: 'admin', text: 'Are you there?' });
  await when(() => store.renderedConversations[0]!.name === 'Petra Hellström');
});

test('events that wait in their batch when the user signs out are dropped', async () => {
  const colleague = await signInChat('agent@example.com');
  const { id } = store.getConversationByJid(MATEO)!;
  // The first one is taken in at once, the second one with all that comes soon after.
  const messages = [outgoing(ME, id), outgoing(ME, id)];
  for (const message of messages) {
    colleague.sendMessage(message);
  }
  // An answer to a later request is awaited so that the service has dealt with both messages
  // before the user signs out, while the second one is still in its batch here.
  await colleague.getMessages(ME, false, 1);
  await stores.userStore.logout();
  // Gives a leftover batch time to be applied. Without this pause the store could be found empty
  // merely because the check came too early.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(store.conversations.size).toBe(0);
});

describe('side by side with a colleague, everything arrives where it belongs', () => {
  test('in a chat, also what the user does on another device', async () => {
    const [colleague, otherDevice] = [
      await signInChat('agent@example.com'),
      await signInChat('admin@example.com'),
    ];
    const held = store.getConversationByJid(MATEO)!;

    colleague.setComposing(ME, { isGroup: false });
    await when(() => held.typingParticipants.has(MATEO));
    colleague.setInactive(ME, { isGroup: false });
    await when(() => !held.typingParticipants.has(MATEO));

    const questions = [outgoing(ME, held.id), outgoing(ME, held.id)];
    for (const question of questions) {
      colleague.sendMessage(question);
    }
    await when(() => held.unreadMessagesCount === 2);
    expect(store.renderedConversations[0]).toBe(held);
    // Reads one message at a time. For place 0 the wait ends below 2 and the count must be 1; for
    // place 1 it ends below 1 and must be 0. The exact check after each wait catches a first
    // marker that clears both.
    for (const [place, { id }] of questions.entries()) {
      await otherDevice.confirmMessageDisplayed(MATEO, id, 'chat');
      await when(() => held.unreadMessagesCount < 2 - place);
      expect(held.unreadMessagesCount).toBe(1 - place);
    }

    // Written by the user on the other device, it must show up here as the last message and leave
    // the unread count at 0, since one's own words are not news.
    const carbon = outgoing(MATEO, held.id);
    otherDevice.sendMessage(carbon);
    await when(() => !!held.getMessageById(carbon.id));
    expect(held).toMatchObject({ unreadMessagesCount: 0, lastMessage: { from: ME } });

    const answer = await store.createMessage(held, { from: ME, body: 'Hi' });
    await when(() => held.getMessageById(answer)!.acknowledged === 'ACKNOWLEDGED');
    await colleague.confirmMessageDisplayed(ME, answer, 'chat');
    await when(() => held.getPeopleWhoReadMessage(answer).length === 1);
  });

  test('in a group and its subtopic, from its beginning until the user is removed', async () => {
    const colleague = await signInChat('agent@example.com');
    // The parts of the room's address have two uses below: the local part is the id of the
    // conversation, the bare address is where messages and changes are sent.
    const { from: room } = await colleague.createRoom('', [{ jid: ME, affiliation: 'member' }]);
    const opening = outgoing(room.bare, room.local);
    colleague.sendMessage(opening);
    await when(() => !!store.getConversationById(room.local));
    const group = store.getConversationById(room.local)!;
    // The group can be found before its details have come, so its people and messages are compared
    // only after this second wait.
    await when(() => group.loadingStatus === 'LOADED');
    expect(group).toMatchObject({ unreadMessagesCount: 1, people: [{ jid: MATEO }, { jid: ME }] });
    expect(group.messages).toHaveLength(1);

    await colleague.changeRoomName({ id: room.bare, name: 'Boats' });
    await when(() => group.name === 'Boats');
    const addresses = { to: room.bare, from: MATEO };
    await colleague.changeOccupants([{ jid: ANNA, affiliation: 'member' }], addresses);
    await when(() => group.people.length === 3);
    // Set directly on the group, as nobody is signed in as this member. Removing somebody who is
    // typing must clear that too, or the group would go on showing a person who is no longer in
    // it.
    group.showUserTyping({ isTyping: true, userId: ANNA });
    await colleague.changeOccupants([{ jid: ANNA, affiliation: 'none' }], addresses);
    await when(() => group.people.length === 2);
    expect(group.typingParticipants.size).toBe(0);

    const { conv_id, conv_jid } = await colleague.createThread({
      parent_conv: group.id,
      parent_msg: opening.id,
      to: room.bare,
      private: true,
    });
    const loadSettings = jest.spyOn(service.Conversations, 'getNotificationSettings');
    // Runs while the store asks for the settings of the new subtopic. It sends a second message,
    // waits for a later answer so that the service has handled it, and makes the waiting events
    // apply at once. Both messages must survive this, although the subtopic isn't complete yet.
    loadSettings.mockImplementationOnce(async () => {
      // The answer comes while the subtopic is still being made for the message with which it begins.
      colleague.sendMessage(outgoing(conv_jid.bare, conv_id));
      await colleague.getMessages(conv_jid.bare, true, 1);
      liveEvents.applyWaiting();
      return { push_notifications: false };
    });
    colleague.sendMessage(outgoing(conv_jid.bare, conv_id, { data: { parent_message_from: MATEO } }));
    await when(() => store.getConversationById(conv_id)?.messages.length === 2);
    // Of the two messages one counts as unread, and push_notifications: false has become muted:
    // true. The message that came during the request has not cost the subtopic its setting.
    expect(group.renderedSubConversations).toMatchObject([
      { id: conv_id, unreadMessagesCount: 1, muted: true },
    ]);

    const amount = store.conversationsAmount;
    await colleague.changeOccupants([{ jid: ME, affiliation: 'none' }], addresses);
    await when(() => !store.getConversationById(group.id));
    expect(store.getConversationById(conv_id)).toBeUndefined();
    // The subtopic disappears along with its group, but the amount falls by just 1, because
    // subtopics are not entries of their own in the list.
    expect(store.conversationsAmount).toBe(amount - 1);
  });
});

test('a group to which the user is added, or that another device begins, is there at once', async () => {
  const [colleague, otherDevice] = [
    await signInChat('agent@example.com'),
    await signInChat('admin@example.com'),
  ];
  const { from: added } = await colleague.createRoom('', [{ jid: ME, affiliation: 'member' }]);
  const { from: begun } = await otherDevice.createRoom('', [{ jid: ANNA, affiliation: 'member' }]);
  const isListed = (id: string) => store.renderedConversations.some((one) => one.id === id);
  await when(() => isListed(added.local) && isListed(begun.local));
  // Two empty patterns match any two people, so this checks how many there are and not who they
  // are.
  expect(store.getConversationById(added.local)).toMatchObject({ people: [{}, {}] });
});

test('a group that only an unsent text has kept is up to date once the user is added to it again', async () => {
  const colleague = await signInChat('agent@example.com');
  const { from } = await colleague.createRoom('', [{ jid: ME, affiliation: 'member' }]);
  const change = (affiliation: 'member' | 'none') =>
    colleague.changeOccupants([{ jid: ME, affiliation }], { to: from.bare, from: MATEO });
  await when(() => !!store.getConversationById(from.local));
  const group = store.getConversationById(from.local)!;
  await change('none');
  await when(() => !store.getConversationById(group.id));
  // The store has dropped the group, but the test still holds the object and writes through it.
  // The unsent text ties this object to the conversation again, although the user is no member at
  // this moment.
  await store.createMessage(group, { from: ME, body: 'Wait!' });
  // Falls between the removal and the return, so the name has to be brought up to date when the
  // user is added again. The wait is on the same `group`, which must be renewed in place with its
  // pending text intact.
  await colleague.changeRoomName({ id: from.bare, name: 'Boats' });
  await change('member');
  await when(() => group.name === 'Boats' && group.isUserParticipant);
  expect(group.pendingMessages).toHaveLength(1);
});

test.each(['', ', also without a connection meanwhile'])(
  'the chat with somebody who was invited goes on with the account that they come with%s',
  async (isOffline) => {
    const { guest, come } = await inviteGuest(service);
    const begun = store.initOutgoingOneToOneConversation({ jid: guest });
    store.appendConversations([begun]);
    await sendText(begun, { text: 'Welcome', references: [] });
    await when(() => !begun.isNew);

    const drafts = stores.messageInputDataStore;
    // Drafts are found by address, and this address is about to change from the guest's to that of
    // the account. The text must move along, or the user would lose what they had half written.
    drafts.getMessageDataByConversationJid(begun.jid!.bare).text = 'Half a';
    const zoe = await signInElsewhere('zoe@example.com');
    if (isOffline) {
      setNetwork('none');
      // Without this wait the next text might still leave over the old connection, and nothing
      // would be pending when the guest changes to an account.
      await when(() => !ConnectionStore.connectedOverXMPP);
      await sendText(begun, { text: 'At ten?', references: [] });
    }
    await come(zoe);
    setNetwork('wifi');
    // Both conditions are needed: the address shows that the conversation has moved to the
    // account, and the empty pending list shows that what was written offline has followed it
    // there.
    await when(() => begun.jid?.bare === 'zoe@chat.kalvora.example' && !begun.pendingMessages.length);
    expect(store.getConversationById(begun.id)).toBe(begun);
    expect(begun.name).toMatch(/^Zo/);
    expect(drafts.getMessageDataByConversationJid(begun.jid!.bare).text).toBe('Half a');
    await store.getMessagesForConversation({ conversation: begun });
    // Also after what the two had written to each other before.
    const texts = begun.messages.map(({ body }) => body).join();
    // The end of the text is anchored, so the new messages must come last, in the order of
    // writing, right after what was there before. Offline, 'At ten?' is one more at the end.
    expect(texts).toMatch(isOffline ? /Merci !,Welcome,At ten\?$/ : /Merci !,Welcome$/);
  },
);

test.each([
  ['a colleague', 'agent@example.com'],
  ['the user', 'admin@example.com'],
])(
  'who was invited by %s and uses an account is written to there, also if chosen among the customers',
  async (_, inviter) => {
    const { guest, come } = await inviteGuest(await signInElsewhere(inviter));
    const saga = await signInElsewhere('saga@example.com');
    await come(saga);

    const { local: id } = parseJid(guest);
    // Loaded first because getParticipantById answers at once from what the store already holds.
    // The person is found under the guest's id, although the guest has an account by now.
    await stores.participantsStore.getParticpantDetails(id);
    const person = stores.participantsStore.getParticipantById(id)!;
    const begun = await createNewOneToOneConversationWithInvite({ person });
    await sendText(begun, { text: 'Welcome', references: [] });
    await when(() => begun.jid?.bare === 'saga@chat.kalvora.example' && !begun.isNew);
    // Asked from the account's side, so this proves where the message arrived and not only which
    // address the conversation shows here.
    const { messages } = await (await saga.XMPP.getClient()).getMessages(ME, false, 50);
    expect(messages[0]!.body).toBe('Welcome');
    // Exactly one entry, and the same object: no second conversation may be left over for the
    // guest's former address.
    expect(store.renderedConversations.filter(({ id }) => id === begun.id)).toEqual([begun]);
  },
);

test('race: a group from which the user is taken while it is still being loaded is not there', async () => {
  const colleague = await signInChat('agent@example.com');
  const { from } = await colleague.createRoom('', []);
  const change = (affiliation: 'member' | 'none') =>
    colleague.changeOccupants([{ jid: ME, affiliation }], { to: from.bare, from: MATEO });
  // Taken before the spy replaces it, so that the replacement can still put the real question;
  // `call` gives it back the client it belongs to.
  const { getRoomInfo } = chat;
  const isAsked = new Promise<void>((resolve) => {
    jest.spyOn(chat, 'getRoomInfo').mockImplementationOnce(async (jid) => {
      await change('none');
      // It is told before the group is here.
      await new Promise((told) => setTimeout(told, 100));
      resolve();
      return getRoomInfo.call(chat, jid);
    });
  });
  await change('member');
  await isAsked;
  // That something does not appear can't be waited for with `when`. This pause lets the delayed
  // load finish, so that a group wrongly put into the store would be seen.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(store.getConversationById(from.local)).toBeUndefined();
});

test('an open group closes from which the user was taken without a connection', async () => {
  const otherDevice = await signInChat('admin@example.com');
  const { id, jid } = store.getConversationById('lunch')!;
  // Marks the group as the open one. The removal happens while this device is offline, so the
  // store must find it out after reconnecting, and being open must not keep the group.
  store.activeConversationId = id;
  setNetwork('none');
  await otherDevice.changeOccupants([{ jid: ME, affiliation: 'none' }], { to: jid!.bare, from: ME });
  setNetwork('wifi');
  await when(() => !store.getConversationById(id));
});

test.each([
  ['', () => {}],
  [
    ', though the user was writing',
    async (group: Conversation) => {
      // Swallows what the user writes, so that their own message stays on its way while the
      // colleague's is already with the service.
      jest.spyOn(chat, 'sendMessage').mockImplementation(() => {});
      await store.createMessage(group, { from: ME, body: 'On its way' });
    },
  ],
])('a message that only the list has brought is read with its conversation%s', async (_, write) => {
  const group = store.getConversationById('launch')!;
  await store.getMessagesForConversation({ conversation: group });
  await store.markAsRead(group.id);
  setNetwork('none');
  (await signInChat('agent@example.com')).sendMessage(outgoing(group.jid!.bare, group.id));
  await write(group);
  // The history never comes. The unread count of 1 can then stem only from the record in the list,
  // and the message it belongs to is not among the loaded ones.
  jest.spyOn(chat, 'getMessages').mockReturnValue(new Promise(() => {}));
  setNetwork('wifi');
  await when(() => group.unreadMessagesCount === 1);
  await store.markAsRead(group.id);
  // Asks the service itself, because the local count could be 0 without a confirmation having been
  // sent for the message that only the list knew.
  expect(await chat.getConversationById(group.id)).toMatchObject({ unread_count: 0 });
});

describe('a colleague who also writes SMS', () => {
  const number = '+46701740606';

  test('is read on both channels where both are shown', async () => {
    const held = store.getConversationByJid(MATEO)!;
    getService().control.smsArrives({ from: number, to: 'admin', text: 'On my way' });
    // The chat and the SMS conversation are two conversations shown as one entry, hence the length
    // of 2. The tests below wait for this before they begin with what they check.
    await when(() => held.conversationsInMergeView.length === 2 && held.isUnread);
    await store.getMessagesForConversation({ conversation: held });
    await store.markAsRead(held.id);
    expect(held.isUnread).toBe(false);
    const { items } = await chat.getMergeViews({ jid: MATEO, include_closed: true });
    expect(items.map(({ unread_count }) => unread_count)).toEqual([0, 0]);
  });

  test('race: leaves the list on both when archived while an SMS is still being joined with the chat', async () => {
    const held = store.getConversationByJid(MATEO)!;
    const { getMergeViews } = chat;
    // Fetches the records while both are open, archives them on the service, and hands the records
    // back only after the store has let the chat go. What the caller gets is thus out of date and
    // must not bring either of them back.
    jest.spyOn(chat, 'getMergeViews').mockImplementationOnce(async (...asked) => {
      const records = await getMergeViews(...asked);
      await chat.closeMergeView(records.items[0]!.merge_view_id!);
      await when(() => !store.getConversationById(held.id));
      return records;
    });
    const { conversation } = getService().control.smsArrives({ from: number, to: 'admin', text: 'Hi' });
    await when(() => !store.getConversationById(held.id));
    // What comes of it, and then what its end puts away.
    await store.receiver.findArriving(conversation);
    await store.receiver.findArriving(conversation);
    const isHeld = (id: string) => !!store.getConversationById(id);
    expect([held.id, conversation].map(isHeld)).toEqual([false, false]);
  });

  test('leaves the list on both when archived elsewhere without a connection, though the chat is open', async () => {
    const held = store.getConversationByJid(MATEO)!;
    getService().control.smsArrives({ from: number, to: 'admin', text: 'On my way' });
    // A temporary view is not enough here, since closeMergeView needs the id that the service
    // knows. Several tests below wait in the same way before they archive.
    await when(() => held.conversationsInMergeView.length === 2 && !held.isTempMergeView);
    const twin = await signInChat('admin@example.com');
    store.activeConversationId = held.id;
    setNetwork('none');
    await twin.closeMergeView(held.mergeViewId!);
    setNetwork('wifi');
    await when(
      () => !store.renderedConversations.some(({ mergeViewId }) => mergeViewId === held.mergeViewId),
    );
    // Being archived takes the chat off the list, but the object has to stay in the store because
    // it is still open.
    expect(store.getConversationById(held.id)).toBe(held);
  });

  test('keeps the archived SMS when they can’t be had while the list is loaded anew', async () => {
    const held = store.getConversationByJid(MATEO)!;
    const { conversation } = getService().control.smsArrives({ from: number, to: 'admin', text: 'Hi' });
    await when(() => held.conversationsInMergeView.length === 2 && !held.isTempMergeView);
    await chat.closeConversation(conversation);
    await when(() => !!store.getConversationById(conversation)?.closed);
    const { getMergeViews } = chat;
    jest.spyOn(chat, 'getMergeViews').mockImplementation(async (filter) => {
      // Lets the list itself load and fails only the questions about one person. The archived SMS
      // is then missing from the answer without being known to be gone, so the store must keep
      // what it has.
      if ('jid' in filter) {
        throw connectionLost();
      }
      return getMergeViews(filter);
    });
    await store.getConversations();
    expect(held.conversationsInMergeView.map(({ id }) => id)).toContain(conversation);
  });

  test('race: is archived on both though the service has just parted them', async () => {
    const held = store.getConversationByJid(MATEO)!;
    getService().control.smsArrives({ from: number, to: 'admin', text: 'On my way' });
    await when(() => held.conversationsInMergeView.length === 2 && !held.isTempMergeView);
    const ids = held.conversationsInMergeView.map(({ id }) => id);
    // The service no longer knows the view. Archiving must then go through the conversations one
    // by one, whose ids were noted above; both records are checked on the service for a closing
    // time.
    jest.spyOn(chat, 'closeMergeView').mockRejectedValueOnce({ code: 404 });
    await store.archiveConversation(held);
    const records = await Promise.all(ids.map((id) => chat.getConversationById(id)));
    expect(records.map((record) => !!record!.closed_at)).toEqual([true, true]);
  });

  test('stays archived on both when only looked up for a new chat', async () => {
    const held = store.getConversationByJid(MATEO)!;
    getService().control.smsArrives({ from: number, to: 'admin', text: 'On my way' });
    await when(() => held.conversationsInMergeView.length === 2 && !held.isTempMergeView);
    const ids = held.conversationsInMergeView.map(({ id }) => id);
    await store.archiveConversation(held);
    // Both must have left the store before the lookup. Otherwise the last check would not tell a
    // chat that came back from one that had never gone.
    await when(() => !ids.some((id) => store.getConversationById(id)));
    const conversation = store.initOutgoingOneToOneConversation({ jid: MATEO });
    await store.getMessagesForConversation({ conversation });
    expect(conversation.messages.length).toBeGreaterThan(0);
    expect(store.renderedConversations.filter(({ id }) => ids.includes(id))).toEqual([]);
  });

  test('has all channels in one also when the user begins anew before the list has come to them', async () => {
    const held = store.getConversationByJid(MATEO)!;
    getService().control.smsArrives({ from: number, to: 'admin', text: 'On my way' });
    await when(() => held.conversationsInMergeView.length === 2 && !held.isTempMergeView);
    // Removed here without the service being told, which leaves the store as if the list had not
    // yet reached this person. Sending must then find the SMS channel again, so that the new
    // conversation has both.
    store.removeConversations(held.conversationsInMergeView.map(({ id }) => id));
    const conversation = store.initOutgoingOneToOneConversation({ jid: MATEO });
    await store.createMessage(conversation, { from: ME, body: 'Where are you?' });
    await when(() => conversation.conversationsInMergeView.length === 2);
  });

  test('has a history also in a new conversation with the number', async () => {
    const { bare: jid } = parseJid(chat.getPhoneNumberJid(number));
    // The number has to be known as the colleague's first. Only then can the new conversation with
    // the number show messages whose convId is that of the chat.
    await stores.conversationPeopleStore.getConversationPeopleDetailsByJid([jid]);
    const conversation = store.initOutgoingOneToOneConversation({ jid });
    await store.getMessagesForConversation({ conversation });
    expect(conversation.messages.map(({ convId }) => convId)).toContain('admin-agent');
  });
});

describe('the list', () => {
  test('loads without the records that can’t be read, and drops nothing when it can read none', async () => {
    const held = store.renderedConversations[1]!;
    const { items, rsm } = await chat.getMergeViews({});
    // The answer gets two kinds of damage: one record loses its address, and a null is put in
    // front of the rest. The list must keep its length all the same: the null adds no entry, and
    // the chat with the damaged record stays as the object it was.
    const damaged = items.map((item) => (item.id === held.id ? { ...item, jid: null } : item));
    const load = jest.spyOn(chat, 'getMergeViews');

    load.mockResolvedValueOnce({ items: [null, ...damaged], rsm } as never);
    await store.getConversations();
    expect(store.state).toBe('LOADED');
    expect(store.renderedConversations).toHaveLength(items.length);
    expect(store.getConversationById(held.id)).toBe(held);

    // Now no record has more than an id. An answer of which nothing can be read must not be taken
    // for an empty list, so the state becomes ERROR and all entries remain.
    load.mockResolvedValueOnce({ items: items.map(({ id }) => ({ id })), rsm } as never);
    await store.getConversations();
    expect(store.state).toBe('ERROR');
    expect(store.renderedConversations).toHaveLength(items.length);
  });

  test('brings subtopics together with their groups: without these they would be tidied away', async () => {
    runInAction(() => store.conversations.clear());
    const isAlone = ({ parentConversationId }: Conversation) =>
      !store.getConversationById(parentConversationId);
    const sights: number[] = [];
    // A reaction runs its effect when the number changes, not at the start. An empty `sights` thus
    // means that at no moment was a subtopic visible without its group; the check for more than 0
    // subtopics keeps this from holding merely because none came.
    const stop = reaction(
      () => store.subTopics.filter(isAlone).length,
      (alone) => sights.push(alone),
    );
    await store.getConversations();
    stop();
    expect(store.subTopics.length).toBeGreaterThan(0);
    expect(sights).toEqual([]);
  });

  test('keeps what is written, on screen or new when it is loaded anew, and drops the rest', async () => {
    const [written, joined, onScreen, other] = await Promise.all(
      ['admin-zoe', 'admin-petra', 'admin-yusuf', 'admin-viktor'].map((id) =>
        store.downloadConversationById(id, false),
      ),
    );
    // Joins these two under one temporary id. Only one of them will be on screen, and the other
    // has to be kept because it is shown together with it.
    for (const part of [onScreen!, joined!]) {
      part.setTempMergeViewId('shown as one');
    }
    setNetwork('none');
    await store.createMessage(written!, { from: ME, body: 'Not sent yet' });
    // Started without a connection, so it is still under way when the screen opens and the new
    // message arrives. Neither was known when the reload began, yet both must count when it
    // decides what to drop.
    const reload = store.getConversations();
    store.screens.add({ conversation: onScreen! });
    setNetwork('wifi');
    await store.receiver.pushNewMessage(
      incoming({ from: parseJid('saga@elsewhere.example/device'), conv_id: 'new' }),
    );
    await reload;
    await when(() => store.conversationsRefreshState === 'LOADED');
    const isHeld = (id: string) => !!store.getConversationById(id);
    const kept = [written!, joined!, onScreen!].map(({ id }) => id);
    // In order: with an unsent text, joined to the one on screen, on screen, new during the
    // reload, and nothing of the kind. Just the last one is dropped.
    expect([...kept, 'new', other!.id].map(isHeld)).toEqual([true, true, true, true, false]);
    expect(onScreen!.loadingStatus).toBe('LOADED');
  });

  test('race: lacks a chat that was archived without a connection, though it is opened while the list is loaded', async () => {
    const held = store.getConversationByJid(MATEO)!;
    // Nobody tells.
    getService().site.db.run(
      'UPDATE views SET closed_at = 1 WHERE jid = ? AND conversation_id = ?',
      ME,
      held.id,
    );
    const reload = store.getConversations();
    store.screens.add({ conversation: held });
    await reload;
    await when(() => !store.renderedConversations.includes(held));
    // Gone from the list, since the service says so, but still the same object in the store for
    // the screen that shows it.
    expect(store.getConversationById(held.id)).toBe(held);
  });

  test('is saved without what the user has only scrolled past', async () => {
    // Loads the list to its end, as scrolling down would. The last three chats then lie far enough
    // down to show what earns a chat its place in storage.
    while (!store.pages.isComplete) {
      await store.pages.loadNext();
    }
    const chats = store.renderedConversations.filter((one) => one.isOneToOne && !one.isConversationWithPhone);
    const [passed, opened, answered] = chats.slice(-3) as [Conversation, Conversation, Conversation];
    await store.getMessagesForConversation({ conversation: opened });
    const colleague = await signInChat(`${answered.jid!.local}@example.com`);
    colleague.sendMessage(outgoing(ME, answered.id, { type: 'chat' }));
    await when(() => answered.isUnread);
    // Writes out at once what is waiting to be saved, so that the stored entries can be read
    // without waiting. The first chat is saved for being at the top; at the bottom, only those
    // that were opened or have news are.
    await flushDocuments();
    const isSaved = ({ id }: Conversation) => storedEntries.get('conversations')!.has(`conversations:${id}`);
    expect([chats[0]!, passed, opened, answered].map(isSaved)).toEqual([true, false, true, true]);
  });

  test('race: has a label that is put on a chat while it is archived and written in again', async () => {
    const held = store.getConversationByJid(MATEO)!;
    // While the label is on its way the chat is removed and downloaded again, so the store now
    // holds another object under the same id. The label must be put on that one, which is why the
    // check looks it up anew instead of using `held`.
    jest.spyOn(stores.labelStore, 'addLabelToConversation').mockImplementationOnce(async () => {
      store.removeConversation(held.id);
      await store.downloadConversationById(held.id, false);
      return 'label';
    });
    await held.addLabel(held, 'label-delivery');
    expect(store.getConversationById(held.id)!.selectedLabelIds).toEqual(['label']);
  });

  test('keeps a chat in which somebody has written before it was archived, and one that the service refuses to archive', async () => {
    const held = store.getConversationByJid(MATEO)!;
    const colleague = await signInChat('agent@example.com');
    setNetwork('none');
    // Decided on while offline, so the message sent next reaches the service before the request
    // does. The user has not seen it when they archive, and the request must fail rather than hide
    // it.
    const archiving = store.archiveConversation(held);
    colleague.sendMessage(outgoing(ME, held.id, { type: 'chat' }));
    setNetwork('wifi');
    await expect(archiving).rejects.toMatchObject({ detail: expect.stringContaining('something new') });
    // The second attempt needs an up-to-date list and the new message already known here.
    // Otherwise it could fail for the first reason and never get to the refusal with code 409.
    await when(() => held.unreadMessagesCount === 1 && store.listDownload.isCurrent);
    jest.spyOn(chat, 'closeConversation').mockRejectedValueOnce({ code: 409 });
    await expect(store.archiveConversation(held)).rejects.toEqual({ code: 409 });
    expect(store.renderedConversations[0]).toBe(held);
  });

  test('tells of what somebody writes while the chat is being archived', async () => {
    const held = store.getConversationByJid(MATEO)!;
    const colleague = await signInChat('agent@example.com');
    const close = chat.closeConversation.bind(chat);
    // Puts a message exactly between the request and its execution. The chat is still archived, so
    // the notification is the one way for the user to learn of the message, and it must be the
    // last thing emitted.
    jest.spyOn(chat, 'closeConversation').mockImplementationOnce(async (id) => {
      colleague.sendMessage(outgoing(ME, id, { type: 'chat' }));
      await when(() => held.isUnread);
      return close(id);
    });
    const told = jest.spyOn(EventBus, 'emit');
    await store.archiveConversation(held);
    expect(store.renderedConversations).not.toContain(held);
    const news = { conversation: held, message: held.lastRegularMessage };
    expect(told).toHaveBeenLastCalledWith(appEventNames.INCOMING_MESSAGE_NOTIFICATION, news);
  });

  test('lets a chat go that was read and answered without a connection', async () => {
    const held = store.getConversationByJid(MATEO)!;
    const colleague = await signInChat('agent@example.com');
    colleague.sendMessage(outgoing(ME, held.id, { type: 'chat' }));
    await when(() => held.isUnread);
    setNetwork('none');
    jest.spyOn(chat, 'confirmMessageDisplayed').mockRejectedValueOnce(connectionLost());
    // Not awaited, as its confirmation fails for lack of a connection; the empty catch keeps that
    // from becoming an unhandled rejection.
    store.markAsRead(held.id).catch(() => {});
    await store.createMessage(held, { from: ME, body: 'Yes' });
    const archiving = store.archiveConversation(held);
    setNetwork('wifi');
    // The check is that this doesn't reject. The service still has the message as unread when the
    // connection returns, but the user has read and answered it here, so it is not something new.
    await archiving;
  });

  test('keeps a group in which somebody has answered in a subtopic that the user follows', async () => {
    const group = store.getConversationById('launch')!;
    const topic = store.getConversationById('launch-topic-1')!;
    // The subtopic starts out muted, and toggling makes the user follow it. That is what lets an
    // answer inside it count as news for the whole group.
    await store.toggleMuteConversation(topic);
    const colleague = await signInChat('agent@example.com');
    setNetwork('none');
    const archiving = store.archiveConversation(group);
    colleague.sendMessage(outgoing(topic.jid!.bare, topic.id));
    setNetwork('wifi');
    await expect(archiving).rejects.toMatchObject({ detail: expect.stringContaining('something new') });
  });

  test('gets a conversation that was only looked up as soon as somebody writes in it', async () => {
    const looked = await store.downloadConversationById('admin-zoe');
    expect(store.renderedConversations).not.toContain(looked);
    const { unreadConversationsCount } = store;
    const zoe = await signInChat('zoe@example.com');
    zoe.sendMessage(outgoing(ME, looked!.id));
    // The very object that was looked up must move to the top. It was outside the list and its
    // counts before, so the number of unread conversations rises by 1.
    await when(() => store.renderedConversations[0] === looked);
    expect(store.unreadConversationsCount).toBe(unreadConversationsCount + 1);
  });

  test('race: lacks a chat that was archived elsewhere before its latest message came here', async () => {
    // Catches the live message as it comes, so that it can be delivered a second time below, after
    // the chat has been archived. This late copy must not bring the chat back.
    const arrival = new Promise<LiveMessage>((resolve) => chat.on('kv:chat:message', resolve));
    const zoe = await signInChat('zoe@example.com');
    zoe.sendMessage(outgoing(ME, 'admin-zoe', { type: 'chat' }));
    const late = await arrival;
    const find = () => store.getConversationById('admin-zoe');
    await when(() => !!find());
    await store.archiveConversation(find()!);
    await when(() => !find());
    await store.receiver.pushNewMessage(late);
    expect(store.renderedConversations.map(({ id }) => id)).not.toContain('admin-zoe');
  });

  test('stale response: of a user who has signed out doesn’t come to the next one', async () => {
    let signOut = () => {};
    const isSignedOut = new Promise<void>((resolve) => {
      signOut = resolve;
    });
    // Each of the three methods gets its real answer but holds it until the sign-out is over. The
    // casts to `never` let one loop serve methods with different parameters.
    for (const name of ['getMergeViews', 'getConversationById', 'getRoomInfo'] as const) {
      const ask = chat[name] as (query: never) => Promise<never>;
      jest.spyOn(chat, name).mockImplementation(async (query: unknown) => {
        const answer = await ask(query as never);
        await isSignedOut;
        return answer;
      });
    }
    const { jid } = store.getConversationById('lunch')!;
    const downloads = [
      store.getConversations(),
      store.downloadConversationById('admin-zoe'),
      store.initIncomingConversation({ id: 'lunch', jid: jid!, isGroup: true }),
    ];
    await stores.userStore.logout();
    signOut();
    // Whether the downloads succeed or fail after the sign-out is left open; what counts is that
    // none of them puts anything into the emptied store.
    await Promise.allSettled(downloads);
    expect(store.conversations.size).toBe(0);
  });

  test('loses a conversation that is archived, until somebody writes in it again; muted it stays', async () => {
    const held = store.getConversationByJid(MATEO)!;
    await store.toggleMuteConversation(held);
    const { conversationsAmount } = store;
    await store.archiveConversation(held);
    await when(() => !store.getConversationById(held.id));
    expect(store.conversationsAmount).toBe(conversationsAmount - 1);

    const colleague = await signInChat('agent@example.com');
    colleague.sendMessage(outgoing(ME, held.id));
    // `held` is the object from before the archiving and keeps its old messages. The conversation
    // that comes back must have all of those and the new one, hence the length plus 1.
    await when(() => store.getConversationById(held.id)?.messages.length === held.messages.length + 1);
    expect(store.renderedConversations[0]).toMatchObject({
      id: held.id,
      isMuted: true,
      unreadMessagesCount: 1,
    });
    expect(store.conversationsAmount).toBe(conversationsAmount);
  });

  test('has an archived chat muted as before when the user begins it anew', async () => {
    const held = store.getConversationByJid(MATEO)!;
    const { id } = held;
    await store.toggleMuteConversation(held);
    await store.archiveConversation(held);
    await when(() => !store.getConversationById(id));
    const begun = store.initOutgoingOneToOneConversation({ jid: MATEO });
    await store.getMessagesForConversation({ conversation: begun });
    await store.createMessage(begun, { from: ME, body: 'Hello again' });
    expect(store.getConversationById(id)?.isMuted).toBe(true);
  });

  test.each([
    ['an archived chat', MATEO],
    ['a new chat that was archived', 'tuva@chat.kalvora.example'],
  ])('still has in %s what could not be sent there', async (_, jid) => {
    const held = store.initOutgoingOneToOneConversation({ jid });
    const file = { uri: 'file:///plan.pdf', name: 'plan.pdf', type: 'application/pdf' };
    // The failure itself is of no interest here. What remains of it, a file waiting in
    // pendingMessages, must outlast both the archiving and a fresh load of the list.
    await sendFile(held, file).catch(() => {});
    await store.archiveConversation(held);
    await when(() => !store.renderedConversations.includes(held));
    await store.getConversations();
    const opened = store.initOutgoingOneToOneConversation({ jid });
    expect(opened.pendingMessages).toMatchObject([{ body: 'plan.pdf' }]);
  });

  test.each<
    [
      string,
      (twin: ChatClient, id: string, message: string, colleague: ChatClient) => unknown,
      (chat?: Conversation) => boolean,
    ]
  >([
    ['archived', (twin, id) => twin.closeConversation(id), (held) => !held],
    [
      'archived and opened by another message',
      async (twin, id, _, colleague) => {
        await twin.closeConversation(id);
        colleague.sendMessage(outgoing(ME, id, { type: 'chat' }));
      },
      (held) => held?.unreadMessagesCount === 2,
    ],
    [
      'read',
      (twin, _, message) => twin.confirmMessageDisplayed(MATEO, message, 'chat'),
      (held) => held?.unreadMessagesCount === 0,
    ],
  ])(
    'race: has a chat %s that is so elsewhere while its first message brings it back',
    async (_, act, isDone) => {
      const held = store.getConversationByJid(MATEO)!;
      await store.archiveConversation(held);
      await when(() => !store.getConversationById(held.id));
      const colleague = await signInChat('agent@example.com');
      const twin = await signInChat('admin@example.com');
      const question = outgoing(ME, held.id, { type: 'chat' });
      const { getConversationById } = chat;
      // Takes the record first and then lets the other device act, so the store receives a state
      // that is already out of date. It must still arrive at what `isDone` describes, for example
      // 2 unread messages when the question is followed by another one after the archiving.
      jest.spyOn(chat, 'getConversationById').mockImplementationOnce(async (id) => {
        const record = await getConversationById(id);
        await act(twin, id, question.id, colleague);
        return record;
      });
      colleague.sendMessage(question);
      // The chat must have come back before its end state is checked. In the 'archived' row isDone
      // is true for a chat that isn't there, so without this wait the test could pass before
      // anything had happened.
      await when(() => !!store.getConversationById(held.id));
      await store.receiver.findArriving(held.id);
      // What has waited for its end as well.
      await new Promise((resolve) => setTimeout(resolve));
      await when(() => isDone(store.getConversationById(held.id)));
    },
  );

  test('has an archived group again with the unread answers that the user follows', async () => {
    const group = store.getConversationById('launch')!;
    const topic = store.getConversationById('launch-topic-1')!;
    const colleague = await signInChat('agent@example.com');
    // Begin 0 and end 5 span the default body 'Hello'. Being mentioned is what ends the mute of
    // the subtopic, as the wait below shows, and this must still hold after group and subtopic
    // have been archived and loaded again.
    const references = [{ type: 'mention' as const, begin: 0, end: 5, uri: ME, anchor: '', text: 'Hello' }];
    colleague.sendMessage(outgoing(topic.jid!.bare, topic.id, { references }));
    await when(() => topic.isUnread && !topic.muted);
    await store.archiveConversation(group);
    await when(() => !store.getConversationById(group.id));
    colleague.sendMessage(outgoing(group.jid!.bare, group.id));
    await when(() => store.getConversationById(topic.id)?.muted === false);
    expect(store.getConversationById(group.id)!.unreadUnmutedSubConversationMessagesCount).toBeGreaterThan(0);
  });

  test('loses a new chat that is archived while its first message is on its way, as all devices do', async () => {
    const begun = store.initOutgoingOneToOneConversation({ jid: 'tuva@chat.kalvora.example' });
    await Promise.all([
      store.createMessage(begun, { from: ME, body: 'Never mind' }),
      when(() => begun.messages.length > 0).then(() => store.archiveConversation(begun)),
    ]);
    await when(() => !store.renderedConversations.includes(begun));
    expect(await chat.getConversationById(begun.id)).toMatchObject({ closed_at: expect.anything() });
  });

  test('stale response: knows what another device reads and archives while the open conversation is still being loaded', async () => {
    const twin = await signInChat('admin@example.com');
    const { id, jid, lastMessage } = store.getConversationById('roast-log')!;
    store.removeConversation(id);
    // Not in the list.
    store.refreshingActiveConversationId = 'admin-zoe';
    const { getConversationById } = chat;
    // While this one record is being fetched, the other device reads it and archives 'lunch', and
    // the store has already dropped 'lunch' before the answer is returned. The end of the load
    // must neither bring that group back nor restore the old unread count.
    jest.spyOn(chat, 'getConversationById').mockImplementationOnce(async (openId) => {
      await twin.confirmMessageDisplayed(jid!.bare, lastMessage!.messageId!, 'groupchat');
      await twin.closeConversation('lunch');
      await when(() => !store.getConversationById('lunch'));
      return getConversationById(openId);
    });
    await store.getConversations();
    await when(() => store.getConversationById(id)?.unreadMessagesCount === 0);
    expect(store.getConversationById('lunch')).toBeUndefined();
  });

  test('stale response: doesn’t bring back what happened to a conversation while it was on its way', async () => {
    const { getMergeViews } = chat;
    const left = store.getConversationById('lunch')!;
    const muted = store.getConversationByJid(MATEO)!;
    const read = store.getConversationById('roast-log')!;
    await store.getMessagesForConversation({ conversation: read });
    // More than one was missed, of which the last one came live.
    read.totalMessagesCount -= 1;
    read.unreadMessagesCount = 1;
    // The page is fetched first, then the user reads one conversation and leaves another. When the
    // page is returned it still lists both in their old state, and the store has to prefer what
    // happened here since.
    jest.spyOn(chat, 'getMergeViews').mockImplementationOnce(async (...asked) => {
      const page = await getMergeViews(...asked);
      const record = page.items.find((item) => item?.id === read.id)!;
      expect(record.unread_count).toBeGreaterThan(0);
      // The user has answered elsewhere, and this device has missed it.
      record.message = { ...record.message!, id: 'answer' };
      await store.markAsRead(read.id);
      await left.removePerson({ jid: ME });
      await when(() => !store.getConversationById(left.id));
      return page;
    });
    // The same trap for settings: the chat is muted after the question was asked, and the answer
    // still says that notifications are on. The later choice of the user must win.
    jest.spyOn(service.Conversations, 'getNotificationsSettings').mockImplementationOnce(async () => {
      await store.toggleMuteConversation(muted);
      return { [muted.id]: { push_notifications: true } };
    });
    const other = store.getConversationById('launch')!;
    const { getConversationById } = chat;
    // And once more for the record of a single conversation, which was fetched before the user
    // toggled the mute.
    jest.spyOn(chat, 'getConversationById').mockImplementationOnce(async (id) => {
      const renewed = await getConversationById(id);
      await store.toggleMuteConversation(other);
      return renewed;
    });
    await store.getConversations();
    expect(store.getConversationById(left.id)).toBeUndefined();
    expect(muted.isMuted).toBe(true);
    expect(read.unreadMessagesCount).toBe(0);
    await when(() => store.getConversationById(other.id)?.isMuted === true);
  });

  test('counts what is joined as one entry, whichever of it comes or goes', () => {
    const { conversationsAmount } = store;
    const joined = ['chat', 'sms'].map((id) =>
      Conversation.deserialize({ id, jid: parseJid(`${id}@x.example`), type: 'chat', mergeViewId: 'view' }),
    );
    // Two conversations with the same mergeViewId make one entry, so the amount grows by 1 and not
    // by 2.
    store.appendConversations(joined);
    expect(store.conversationsAmount).toBe(conversationsAmount + 1);
    // Picks the one that the list doesn't show, as it stands behind the other. Archiving it must
    // take away the whole entry and bring the amount back to where it began.
    store.archiveConversationLocally(joined.find((one) => !store.renderedConversations.includes(one))!);
    expect(store.conversationsAmount).toBe(conversationsAmount);
  });

  test('leaves conversations muted whose settings can’t be had', async () => {
    const held = store.renderedConversations[0]!;
    await store.toggleMuteConversation(held);
    // Rejects every time, so asking again doesn't help either. Without an answer the store must
    // keep the mute it has and not fall back to a default.
    jest
      .spyOn(service.Conversations, 'getNotificationsSettings')
      .mockRejectedValue({ message: 'Out of order' });
    await store.getConversations();
    expect(held.isMuted).toBe(true);
  });
});

describe('a new conversation', () => {
  test('gets its id with the answer to its first message, however late that comes', async () => {
    const number = `${NUMBER}@${parseJid(chat.getPhoneNumberJid(NUMBER)).domain}`;
    const conversation = store.initOutgoingOneToOneConversation({ jid: number });
    const input = { from: ME, body: 'Hi', smsMode: true, recipientNumber: NUMBER };
    const { conversationsAmount } = store;
    holdTime();
    setNetwork('none');
    // Turns a failure into a value, so that both sends can be awaited together. The messageId is
    // then read from the result whether sending succeeded or failed.
    const send = () => store.createMessage(conversation, input).catch((error) => error);
    const sending = [send(), send()];
    await pass(10_000);
    const [{ messageId }, { messageId: nextId }] = await Promise.all(sending);
    expect(conversation.getMessageById(messageId)!.acknowledged).toBe('RESEND');

    setNetwork('wifi');
    await pass(1000);
    // Looked up anew by the number, because this is where the conversation with its real id must
    // be found. Both messages have gone out in the order of writing, and the amount has grown by 1
    // for the two of them.
    const held = store.getConversationByJid(number)!;
    expect(held.isNew).toBe(false);
    expect(store.renderedConversations[0]).toBe(held);
    expect(held.messages).toMatchObject(
      [messageId, nextId].map((id) => ({ messageId: id, acknowledged: 'ACKNOWLEDGED' })),
    );
    expect(store.conversationsAmount).toBe(conversationsAmount + 1);
  });

  test('begins with a message from somebody unknown, also without an id, and once for all that come', async () => {
    const from = parseJid('somebody@elsewhere.example/device');
    const load = jest.spyOn(store, 'initIncomingConversation');
    // Both arrive before the conversation exists. The second must join the load that the first has
    // begun; otherwise there would be two loads, and the count of 2 might be split between them.
    await Promise.all([
      store.receiver.pushNewMessage(incoming({ from })),
      store.receiver.pushNewMessage(incoming({ from })),
    ]);
    expect(load).toHaveBeenCalledTimes(1);
    expect(store.getConversationByJid(from.bare)).toMatchObject({ id: from.bare, unreadMessagesCount: 2 });
  });

  test('is a subtopic, whose first message may be answered before it is there', async () => {
    const group = store.getConversationById('lunch')!;
    const references: Reference[] = [];
    const create = jest.spyOn(chat, 'createThread');
    const { messageId, subConversation } = await store.createSubConversation(
      group,
      group.messages[0]!.messageId,
      {
        body: 'What about soup?',
      },
    );
    expect(create.mock.lastCall![0].message).toMatchObject({ body: 'What about soup?', references });
    // The id given to the message at the start stays valid, so the message can be found and
    // answered by it before the service has acknowledged it.
    await when(() => subConversation!.getMessageById(messageId!)!.acknowledged === 'ACKNOWLEDGED');
    // Text made of nothing but a space is not sent. The result is an empty object, so callers
    // can't rely on a messageId or a subtopic being there.
    expect(await store.createSubConversation(group, undefined, { body: ' ' })).toEqual({});
  });
});

describe('a file', () => {
  const file = { id: 'f', type: 'FILE', name: 'plan.pdf', size: '9B', extension: 'pdf' };
  const record = { ...file, resolutions: {}, original_resolution: '', url: 'https://files.example/f' };
  // Reads `store` when it is called, not when it is defined, so after a restart it works with the
  // new store.
  const send = () =>
    store.sendFileMessage({
      formData: new FormData(),
      fileName: 'plan.pdf',
      conversation: store.getConversationByJid(MATEO)!,
      file: { uri: 'file:///plan.pdf', name: 'plan.pdf', type: 'application/pdf' },
    });

  test('is shown while it is on its way, and its name follows once the message has arrived', async () => {
    const held = store.getConversationByJid(MATEO)!;
    const { totalMessagesCount } = held;
    // The check inside runs at the moment of the upload: the file must already be visible as the
    // last message before the service has answered. Later the total has grown by 1, so the
    // finished message takes the place of this one and isn't added to it.
    jest.spyOn(service.Conversations, 'uploadFile').mockImplementation(async () => {
      expect(held.lastMessage!.references).toMatchObject([{ name: 'plan.pdf', extension: 'pdf' }]);
      return record;
    });
    await send();
    await when(() => held.lastMessage!.metadata.name === 'plan.pdf');
    expect(held.totalMessagesCount).toBe(totalMessagesCount + 1);
  });

  test('has its name also when the app ends before it has arrived', async () => {
    jest.spyOn(service.Conversations, 'uploadFile').mockResolvedValue(record);
    // The upload is replaced and succeeds even so, but the message that should carry the file
    // can't leave. The app ends in this state, and the name has to be known after the restart.
    setNetwork('none');
    await send();
    store = (await restartApp()).conversationsStore;
    setNetwork('wifi');
    await when(() => store.getConversationByJid(MATEO)!.lastLoadedMessage!.metadata.name === 'plan.pdf');
  });

  test('that the service refuses stays until the user gives it up', async () => {
    const held = store.getConversationByJid(MATEO)!;
    const { messages, totalMessagesCount } = held;
    const failure = { message: 'Too big', code: 413 };
    jest.spyOn(service.Conversations, 'uploadFile').mockRejectedValue(failure);
    // `toBe` asks for the same object, so the caller gets the service's own failure, with its
    // code, and not a wrapped one.
    await expect(send()).rejects.toBe(failure);
    const refused = held.messages.at(-1)!;
    expect(refused).toMatchObject({ acknowledged: 'ACKNOWLEDGE_TIME_OUT', body: 'plan.pdf' });
    await expect(held.resendMessage(refused.messageId!)).rejects.toBe(failure);
    held.removeMessage(refused);
    // Giving the message up must undo everything: the list of messages and the total are as they
    // were before the file was chosen.
    expect(held).toMatchObject({ messages, totalMessagesCount });
  });

  test('that the service doesn’t take for a while is shown as unsent, and still goes out', async () => {
    const upload = Promise.withResolvers<typeof record>();
    jest.spyOn(service.Conversations, 'uploadFile').mockReturnValue(upload.promise);
    holdTime();
    const sending = send();
    const message = store.getConversationByJid(MATEO)!.messages.at(-1)!;
    // The states follow the connection while the upload is pending: after 30 seconds online still
    // SENT, after 10 seconds offline ACKNOWLEDGE_TIME_OUT, and after 10 more seconds online
    // RESEND. The message goes out once the upload is finally answered.
    await pass(30_000);
    expect(message.acknowledged).toBe('SENT');
    setNetwork('none');
    await pass(10_000);
    expect(message.acknowledged).toBe('ACKNOWLEDGE_TIME_OUT');
    setNetwork('wifi');
    await pass(10_000);
    expect(message.acknowledged).toBe('RESEND');
    upload.resolve(record);
    await finish(sending);
    expect(store.getConversationByJid(MATEO)!.lastMessage!.references).toMatchObject([{ id: 'f' }]);
  });

  test('that finds no connection stays over a restart, and is sent with a tap', async () => {
    jest.spyOn(service.Conversations, 'uploadFile').mockRejectedValue({ code: 'CONNECTION_LOST' });
    // Forgets calls from earlier tests, as both checks on `remove` below are about this file
    // alone.
    files.remove.mockClear();
    await expect(send()).rejects.toBeTruthy();
    store = (await restartApp()).conversationsStore;
    const held = store.getConversationByJid(MATEO)!;
    const unsent = held.messages.at(-1)!;
    expect(unsent).toMatchObject({ acknowledged: 'ACKNOWLEDGE_TIME_OUT', body: 'plan.pdf' });
    // The file must stay on the device as long as it is unsent, since sending it again needs its
    // content. It is removed once, after the message has gone out.
    expect(files.remove).not.toHaveBeenCalled();

    // The restart has brought a new client. A method replaced on the earlier one would not be
    // reached by the resend.
    service = await getCoreClient();
    const upload = jest.spyOn(service.Conversations, 'uploadFile').mockResolvedValue(record);
    // Two taps in quick succession must share one upload, or the file would be sent twice.
    await Promise.all([held.resendMessage(unsent.messageId!), held.resendMessage(unsent.messageId!)]);
    expect(upload).toHaveBeenCalledTimes(1);
    await when(() => !held.pendingMessages.length);
    expect(held.messages).not.toContain(unsent);
    expect(held.lastMessage!.references).toMatchObject([{ id: 'f' }]);
    expect(files.remove.mock.calls).toEqual([['file:///plan.pdf']]);
  });
});

test('who is spoken to hears again from a muted conversation', async () => {
  const group = store.getConversationById('lunch')!;
  await store.toggleMuteConversation(group);
  const colleague = await signInChat('agent@example.com');
  const mention: Reference = { type: 'mention', begin: 0, end: 6, uri: ME, anchor: '', text: 'Ingrid' };
  const change = jest.spyOn(service.Conversations, 'setNotificationSettings');
  colleague.sendMessage(outgoing(group.jid!.bare, group.id, { references: [mention] }));
  await when(() => !group.isMuted);
  // Compares the complete list of calls: notifications are switched on at the service exactly once
  // for this one mention, and not just locally.
  expect(change.mock.calls).toEqual([[group.id, { push_notifications: true }, false]]);
});

test('nobody speaks, reads or joins in another’s name', async () => {
  const held = store.getConversationByJid(MATEO)!;
  const { messages } = held;
  const { connections } = getService().site;
  // The message inside claims that the user wrote it to MATEO, but the carbon around it is sent
  // below from ANNA's device. Copies of one's own messages have to come from one's own account, so
  // this one must be ignored.
  const forwarded = { message: incoming({ conv_id: held.id, to: parseJid(MATEO), from: parseJid(ME) }) };
  getService().act(() => {
    const from = parseJid(`${ANNA}/device`);
    connections.tell(connections.of([ME]), 'kv:carbon:sent', { mtype: 'message', forwarded, from });
  });
  // Waits for a later answer and then applies what is waiting, so that the carbon has really been
  // looked at before the check.
  await chat.getMessages(MATEO, false, 1);
  liveEvents.applyWaiting();
  await store.receiver.pushNewMessage(incoming({ conv_id: held.id, data: { parent_message_from: ANNA } }));
  // Compares by identity: the list of messages must not even have been replaced. It covers the
  // carbon as well as the message from MATEO that names ANNA as the author of its parent.
  expect(held.messages).toBe(messages);

  const group = store.getConversationById('lunch')!;
  const { people } = group;
  // Somebody who is not in the group is reported as removed. That must leave the people as they
  // are.
  await store.changes.handleAffiliationChange({
    from: group.jid!,
    affiliations: { users: [{ jid: 'gone@chat.kalvora.example', affiliation: 'none' }] },
  });
  expect(group.people).toEqual(people);
});

test('race: a member who is removed while their name is still being loaded does not appear', async () => {
  const group = store.getConversationById('lunch')!;
  const change = (affiliation: 'member' | 'none') =>
    store.changes.handleAffiliationChange({
      from: group.jid!,
      affiliations: { users: [{ jid: 'new@customers.kalvora.example', affiliation }] },
    });
  const { people } = group;
  // The second change comes while the first is still loading the name. When the name arrives, the
  // removal must already count, so nobody is added.
  await Promise.all([change('member'), change('none')]);
  expect(group.people).toEqual(people);
  // The last change decides. The person is in the group in the end, and once only, although they
  // were added twice.
  await Promise.all([change('member'), change('none'), change('member')]);
  expect(group.people).toHaveLength(people.length + 1);
});

test('an event that lacks what it should tell harms nothing, and what can be read of it is taken in', async () => {
  const failures: unknown[] = [];
  // An event handler that fails without being awaited would show up here and nowhere else in the
  // test, so rejections are collected and must be none at the end.
  const onFailure = (error: unknown) => failures.push(error);
  process.on('unhandledRejection', onFailure);
  jest.spyOn(console, 'error').mockImplementation(() => {});
  // Hides the shared variable of the same name within this test: here it is the steerable service
  // and not the app's client.
  const service = getService();
  const raise = (name: keyof ChatEvents, payload: unknown) =>
    service.act(() => {
      const { connections } = service.site;
      connections.tell(connections.of([ME]), name, payload as never);
    });
  const from = parseJid('launch@rooms.kalvora.example');
  const group = store.getConversationById('launch')!;
  const names = store.renderedConversations.map(({ name }) => name);
  const events: (keyof ChatEvents)[] = [
    'kv:carbon:sent',
    'kv:chat:marker',
    'kv:chat:message',
    'kv:chat:state',
    'kv:closed',
    'kv:groupchat:affiliations',
    'kv:groupchat:configuration',
    'kv:groupchat:message',
    'kv:merge-view-modified',
    'kv:message:ack',
    'kv:metadata-changed',
  ];
  // Raises 11 events with 4 payloads each, 44 in all: nothing, an empty object, a sender alone,
  // and a list of broken entries.
  for (const name of events) {
    for (const payload of [null, {}, { from }, [null, {}]]) {
      raise(name, payload);
    }
  }
  // Two unusable entries stand before a good one, and the good one must still be taken in. As it
  // is raised last, waiting for it also gives the broken events before it their turn.
  raise('kv:groupchat:affiliations', {
    from,
    affiliations: { users: [null, {}, { jid: ANNA, affiliation: 'member' }] },
  });
  await when(() => group.getPersonByJid(ANNA) !== undefined);

  expect(store.renderedConversations.map(({ name }) => name)).toEqual(names);
  expect(failures).toEqual([]);
  // The listener is attached to the whole process, so it is taken off again and doesn't collect
  // what happens after this test.
  process.off('unhandledRejection', onFailure);
});
