/*
 * Runs the subtopic screen's model against a started app, with a second client playing a
 * colleague. The tests concentrate on the first answer to a message, which has to create the
 * subtopic and copy the answered message into it, while failures, lost connections or somebody
 * else's answer interfere. Others cover drafts, read state, following and restarts. Each test
 * signs in afresh and opens threads through navigation, as the model takes its conversation from
 * the active route.
 */
import { waitFor } from '@testing-library/react-native';
import type { Id } from 'core-client';
import { when } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { idOfCopy } from '../../messaging/messages/answeredCopy';
import type { Message } from '../../messaging/messages/Message';
import { setNetwork } from '../../platform/device/__mocks__/network';
import { actionSheet } from '../../platform/dialogs/__mocks__/actionSheet';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { cutLinks, restartApp, signIn, signInElsewhere, startApp } from '../../testing/app';
import { SubConversationModel } from './SubConversationModel';

beforeEach(() => {
  // Clears the recorded calls, so that counts of alerts and the last action sheet belong to the
  // running test alone.
  jest.clearAllMocks();
});

async function signInToApp() {
  const stores = await startApp();
  await signIn('agent@example.com');
  const { conversationsStore, navigationStore } = stores;
  // Without this wait the lookups by id below could come before the conversations are there. A
  // when without a time limit fails by way of the test's own timeout.
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  // Navigation comes first, because the model is built from the route that is active at that
  // moment. The result of show is the function that closes the screen again; a test that never
  // calls it leaves the thread open.
  const open = (subConversation: Conversation) => {
    navigationStore.dispatch(navigateAction('SubConversation', { subConversation }));
    const thread = new SubConversationModel(new ScreenNavigation(navigationStore.getActiveRoute()));
    const close = thread.show();
    return { thread, close };
  };
  return { ...stores, open };
}

/**
 * Returns the promise of the submission, so a test can choose to wait for it or to do something
 * while it is pending.
 */
const write = (thread: SubConversationModel, text: string) => {
  thread.input.onTextChange(text);
  return thread.onSubmit();
};
/**
 * The rows include the answered message, so the first text is normally the parent's and the
 * replies follow.
 */
const textsOf = (thread: SubConversationModel) => thread.rows.map(({ message }) => message.content);

/** The user is about to give the first answer to a group's message. */
async function openNewSubtopic() {
  const { conversationsStore, open } = await signInToApp();
  const group = conversationsStore.getConversationById('launch')!;
  await conversationsStore.getMessagesForConversation({ conversation: group });
  // The latest message without references, so its copy is plain text that can be compared by body.
  const parent = group.messages.findLast(({ references }) => !references.length)!;
  const { thread } = open(conversationsStore.initSubtopic(group, parent));
  return { conversationsStore, group, parent, thread };
}

/** Somebody else begins the subtopic of a message. */
async function answerFirst(group: Conversation, { body = '', from, messageId }: Message): Promise<Id> {
  // A separate client with its own session: what it does reaches the app only through the service.
  const elif = await (await signInElsewhere('elif@example.com')).XMPP.getClient();
  const place = { parent_conv: group.id, parent_msg: messageId!, to: group.jid!.bare };
  const { conv_id, conv_jid } = await elif.createThread({ ...place, private: true });
  const answer = { conv_id, to: conv_jid.bare, type: 'groupchat' as const, references: [] };
  // The copy is sent by the colleague, so the author of the original has to travel in the data.
  const data = { parent_message_from: from! };
  // The order matters: the copy of the answered message opens the subtopic, and the actual answer
  // follows it.
  elif.sendMessage({ ...answer, id: 'copy', body: body!, data, acknowledgedStatus: 'SENT' });
  elif.sendMessage({ ...answer, id: 'first', body: 'First', acknowledgedStatus: 'SENT' });
  return conv_id;
}

test('retry: the first answer to a message creates its subtopic, whichever step has failed before', async () => {
  const { conversationsStore, open } = await signInToApp();
  const group = conversationsStore.getConversationById('launch')!;
  await conversationsStore.getMessagesForConversation({ conversation: group });
  // Picks a message of somebody else, so that the author recorded with the copy differs from the
  // user who sends it.
  const parent = group.messages.findLast(
    ({ from, references }) => from !== 'agent@chat.kalvora.example' && !references.length,
  )!;
  const { thread } = open(conversationsStore.initSubtopic(group, parent));
  expect(textsOf(thread)).toEqual([parent.body]);

  const createMessage = jest.spyOn(conversationsStore, 'createMessage');
  const create = jest.spyOn(conversationsStore, 'createSubConversation');
  // Only the next call fails; after that the spy calls the real method again. This is the first
  // attempt, which fails before any subtopic exists, and the text has to return to the input.
  create.mockRejectedValueOnce(new Error('Not now'));
  await write(thread, 'One');
  expect(thread.input.text).toBe('One');

  // The second attempt does create the subtopic, but fails at its first message. The submission is
  // not awaited at once, so that the user can type in the meantime; the unsent text is then put
  // before the new one, giving 'One' and 'Two' on separate lines.
  createMessage.mockRejectedValueOnce(new Error('Nor now'));
  const sending = thread.onSubmit();
  thread.input.onTextChange('Two');
  await sending;
  expect(thread.input.text).toBe('One\nTwo');
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalledTimes(2));

  // The third attempt is a double tap. Creation stays at two calls, the failed one and the
  // successful one, so the existing subtopic is reused, and the answer appears once.
  await Promise.all([thread.onSubmit(), thread.onSubmit()]);
  expect(create).toHaveBeenCalledTimes(2);
  expect(textsOf(thread)).toEqual([parent.body, 'One\nTwo']);
  // The last call sends the answer and the one before it the copy, which names the original
  // author.
  expect(createMessage.mock.calls.at(-2)![1].data).toEqual({ parent_message_from: parent.from });
  expect(thread.conversation).toMatchObject({ isNew: false, isUserParticipant: true, isExploited: true });
  expect(conversationsStore.activeSubConversationId).toBe(thread.conversation.id);
});

test('race: a user who is still writing when somebody else answers first goes on in the same subtopic', async () => {
  const { group, parent, thread } = await openNewSubtopic();
  thread.input.onTextChange('Second');

  const id = await answerFirst(group, parent);
  // The open thread moves from its provisional conversation to the one the colleague has created.
  // The draft must survive this change.
  await when(() => thread.conversation.id === id);
  expect(thread.input.text).toBe('Second');
  await thread.onSubmit();
  await waitFor(() => expect(textsOf(thread)).toEqual([parent.body, 'First', 'Second']));
});

test('race: all answers are counted, though the app hears of somebody else’s first one only after the user’s', async () => {
  const { conversationsStore: store, group, parent, thread } = await openNewSubtopic();
  // Bound before the spy replaces it, so that the real method can still be called with its store.
  const build = store.initIncomingConversation.bind(store);
  const wait = jest.spyOn(store, 'initIncomingConversation').mockImplementation(async (incoming) => {
    // Holds back the news of the colleague's subtopic until the conversation has three messages:
    // the copy, 'First' and 'Second'. By then the user's own answer has made it known to the
    // store.
    await when(() => store.getConversationById(incoming.id)?.messages.length === 3);
    return build(incoming);
  });
  const id = await answerFirst(group, parent);
  // Makes sure the announcement is already being held before the user writes.
  await waitFor(() => expect(wait).toHaveBeenCalled());
  await write(thread, 'Second');
  // Three messages, but two replies: the copy is not counted.
  await waitFor(() => expect(thread.conversation).toMatchObject({ id, subConversationRepliesNumber: 2 }));
});

test('race: two who answer the same message at the same time share one subtopic, and are notified of each other', async () => {
  const { conversationsStore, open } = await signInToApp();
  const group = conversationsStore.getConversationById('launch')!;
  await conversationsStore.getMessagesForConversation({ conversation: group });
  const parent = group.messages.findLast(({ references }) => !references.length)!;
  const { thread, close } = open(conversationsStore.initSubtopic(group, parent));

  const elif = await (await signInElsewhere('elif@example.com')).XMPP.getClient();
  const place = { parent_conv: group.id, parent_msg: parent.messageId!, to: group.jid!.bare };
  // Deliberately not awaited, so that both sides are creating the subtopic at once.
  const begun = elif.createThread({ ...place, private: true });
  thread.input.onTextChange('Mine');
  const sending = thread.onSubmit();
  // The screen is closed without waiting for the service.
  close();
  const { conv_id, conv_jid } = await begun;
  const answer = { conv_id, to: conv_jid.bare, type: 'groupchat' as const, references: [] };
  const copy = { body: parent.body!, data: { parent_message_from: parent.from! } };
  // The copy has the id derived from the parent, unlike the fixed one in the helper above.
  elif.sendMessage({ ...answer, ...copy, id: idOfCopy(parent), acknowledgedStatus: 'SENT' });
  elif.sendMessage({ ...answer, id: 'theirs', body: 'Theirs', acknowledgedStatus: 'SENT' });
  await sending;

  const topic = conversationsStore.getConversationById(conv_id)!;
  // One copy and two answers make three messages; a second copy would make four. Waiting for the
  // pending ones as well ensures that the user's answer was confirmed.
  await when(() => topic.messages.length === 3 && !topic.pendingMessages.length);
  // Sorted, because either answer may arrive first.
  expect(topic.messages.map(({ body }) => body).sort()).toEqual([parent.body, 'Mine', 'Theirs'].sort());
  await when(() => topic.subConversationRepliesNumber === 2);
  // The user is notified although the screen was closed before the subtopic existed: it is not
  // muted, and the colleague's answer is the one unread message.
  expect(topic).toMatchObject({ isMuted: false, unreadMessagesCount: 1 });
  expect(group.subConversations.filter((one) => one.parentConversationMsgId === parent.messageId)).toEqual([
    topic,
  ]);
});

test('race: the first answer of somebody else is there although it came while the user was not connected', async () => {
  const { group, parent, thread } = await openNewSubtopic();
  setNetwork('none');
  // The colleague must answer only after the app has really lost its connection, otherwise the
  // answer could still get through.
  await when(() => !ConnectionStore.connectedOverXMPP);
  await answerFirst(group, parent);
  // Awaited only once the network is back, since the submission begins without a connection.
  const sending = write(thread, 'Second');
  setNetwork('wifi');
  await sending;
  await waitFor(() => expect(textsOf(thread)).toEqual([parent.body, 'First', 'Second']));
});

test('what could not be sent can be sent again, also when the app was started anew on its subtopic', async () => {
  const { conversationsStore, open, userStore } = await signInToApp();
  setNetwork('none');
  const launch = conversationsStore.getConversationById('launch')!;
  const id = await conversationsStore.createMessage(launch, { from: userStore.jid, body: 'Not sent yet' });
  const unsent = launch.getMessageById(id)!;
  // Set by hand instead of waiting for the real timeout.
  unsent.acknowledged = 'ACKNOWLEDGE_TIME_OUT';
  // Leaves the subtopic of an unsent message as the active route, which the restarted app then
  // starts on.
  open(conversationsStore.initSubtopic(launch, unsent));

  const { conversationsStore: store, navigationStore } = await restartApp();
  // Shown before the conversations are loaded and while still offline, as happens when the app
  // starts on this screen.
  new SubConversationModel(new ScreenNavigation(navigationStore.getActiveRoute())).show();
  setNetwork('wifi');
  await when(() => store.conversationsRefreshState === 'LOADED');
  // Looked up again, because the restarted app has stores of its own. The data for resending is
  // reloaded before the message is sent again by its old id.
  const group = store.getConversationById('launch')!;
  await group.reloadCoreMessagesDataToResend();
  await group.resendMessage(id);
  await when(() => !group.pendingMessages.length);
});

test('an unfinished reply is kept for each subtopic', async () => {
  const { conversationsStore, open } = await signInToApp();
  const group = conversationsStore.getConversationById('launch')!;
  await conversationsStore.getMessagesForConversation({ conversation: group });
  // Messages with a conversationAction are passed over; the first two others each get a subtopic.
  const [one, other] = group.messages.filter(({ conversationAction }) => !conversationAction);
  // One subtopic that exists and two that do not yet. The new ones are told apart only by the
  // message they answer, which is what their drafts are stored under.
  const topics = [
    conversationsStore.getConversationById('launch-topic-1')!,
    conversationsStore.initSubtopic(group, one!),
    conversationsStore.initSubtopic(group, other!),
  ];
  topics.forEach((topic, place) => {
    const { thread, close } = open(topic);
    thread.input.onTextChange(`Reply ${place}`);
    close();
  });
  expect(topics.map((topic) => open(topic).thread.input.text)).toEqual(['Reply 0', 'Reply 1', 'Reply 2']);

  const { thread } = open(topics[1]!);
  await thread.onSubmit();
  thread.input.onTextChange('And');
  // After the first answer the subtopic is a real conversation, yet its draft is found both
  // through that conversation and through a newly initialised one for the same message, since both
  // lead to the same key.
  expect(open(thread.conversation).thread.input.text).toBe('And');
  expect(open(conversationsStore.initSubtopic(group, one!)).thread.input.text).toBe('And');
});

test('messages count as read only while the subtopic is on top', async () => {
  const { conversationsStore, navigationStore, open } = await signInToApp();
  const topic = conversationsStore.getConversationById('launch-topic-1')!;
  const elif = await (await signInElsewhere('elif@example.com')).XMPP.getClient();
  // Resolves once the app has received the message, so the unread count that follows is not
  // checked too early.
  const answer = async (id: string) => {
    elif.sendMessage({
      id,
      conv_id: topic.id,
      to: topic.jid!.bare,
      body: id,
      type: 'groupchat',
      references: [],
      acknowledgedStatus: 'SENT',
    });
    await when(() => topic.lastMessage?.messageId === id);
  };
  const { close } = open(topic);
  await when(() => topic.loadingStatus === 'LOADED' && topic.unreadMessagesCount === 0);
  await answer('first');
  expect(topic.unreadMessagesCount).toBe(0);

  // Covers the subtopic with another screen without closing it. The thread is still shown, so the
  // count of 1 proves that being on top is what matters.
  navigationStore.dispatch(navigateAction('Conversations'));
  await answer('second');
  expect(topic.unreadMessagesCount).toBe(1);
  close();
  expect(conversationsStore.activeSubConversationId).toBeNull();
});

test('a subtopic can be followed and unfollowed, and a note can only be left', async () => {
  const { conversationsStore, navigationStore, open } = await signInToApp();
  // Presses the first option of the latest action sheet, after checking its text.
  const choose = (text: string) => {
    const [{ options }, onChosen] = actionSheet.show.mock.lastCall!;
    expect(options[0]!.text).toBe(text);
    return onChosen(0);
  };
  const topic = conversationsStore.getConversationById('launch-topic-1')!;
  const { thread } = open(topic);
  topic.setMuted(true);
  thread.showOptions();
  choose('Follow Discussion');
  await when(() => !topic.muted);
  thread.showOptions();
  choose('Unfollow Discussion');
  await when(() => topic.muted);

  const note = conversationsStore.getConversationById('case-4-note')!;
  const opened = open(note);
  await when(() => note.isUserParticipant);
  // Muting makes no difference to a note: its option remains to unfollow, where a muted subtopic
  // offers to follow.
  note.setMuted(true);
  // The first attempt to leave is refused. The user sees the error and stays on the note; the
  // second attempt calls the real method.
  const remove = jest.spyOn(note, 'removePerson').mockRejectedValueOnce(new Error('Stay'));
  opened.thread.showOptions();
  choose('Unfollow Discussion');
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalledWith('Error', 'Stay'));
  expect(navigationStore.getActiveRoute().params).toEqual({ subConversation: note });
  opened.thread.showOptions();
  choose('Unfollow Discussion');
  // Leaving the note returns to the subtopic that was opened before it, which becomes the active
  // one again.
  await when(() => navigationStore.getActiveRoute().params?.subConversation === topic);
  expect(remove).toHaveBeenCalledTimes(2);
  expect(conversationsStore.activeSubConversationId).toBe(topic.id);
});

test('a user who is mentioned in a note about a colleague’s customer can still read it after a lost connection', async () => {
  const { accountStore, conversationsStore, csgConversationsStore, userStore, open } = await signInToApp();
  const nora = await (await signInElsewhere('nora@example.com')).XMPP.getClient();
  // Marks the characters from 0 up to 5 in 'Mateo?', which is the name without the question mark.
  const mention = {
    type: 'mention' as const,
    begin: 0,
    end: 5,
    uri: userStore.jid,
    anchor: '',
    text: 'Mateo',
  };
  const { conv_id, conv_jid } = await nora.CSG.createInternalNote({
    parent_conv: 'case-21',
    to: accountStore.teamJid!,
    message: { body: 'Mateo?', references: [mention], acknowledgedStatus: 'SENT' },
  });
  await when(() => !!conversationsStore.getConversationById(conv_id)?.messages.length);
  const { thread } = open(conversationsStore.getConversationById(conv_id)!);
  cutLinks();
  // Both waits are needed: the state is still LOADED right after the cut, so waiting for LOADED
  // alone could pass before the reconnection has begun.
  await when(() => csgConversationsStore.conversationsRefreshState !== 'LOADED');
  await when(() => csgConversationsStore.conversationsRefreshState === 'LOADED');

  const message = { id: 'more', conv_id, to: conv_jid.bare, type: 'groupchat' as const, references: [] };
  // Sent after the reconnection, so its arrival shows that the open note still receives messages.
  nora.sendMessage({ ...message, body: 'Please', acknowledgedStatus: 'SENT' });
  await waitFor(() => expect(textsOf(thread)).toEqual(['Mateo?', 'Please']));
});
