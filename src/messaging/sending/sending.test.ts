/*
 * Sends texts, files, SMS and notes through the real stores and the test service, and checks in
 * which conversation each of them ends up. Before each test the app is started, the agent signs in
 * and both lists are loaded. Helpers then bring about a starting point, such as an SMS from a
 * colleague or a waiting customer, and `placeOf` searches both stores for what was sent. What
 * counts is the place where the message has arrived, not the conversation it was written in.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import type { StoreRegistry } from '../../start/storeRegistry';
import { getService, signIn, startApp } from '../../testing/app';
import type { AnyConversation } from '../conversations/AnyConversation';
import type { Conversation } from '../conversations/Conversation';
import { sendFile } from './sendFile';
import { sendNote } from './sendNote';
import { sendText } from './sendText';

let stores: StoreRegistry;

beforeEach(async () => {
  stores = await startApp();
  await signIn('agent@example.com');
  const { conversationsStore, csgConversationsStore } = stores;
  // The helpers below look conversations up without a check for undefined, so both lists have to
  // be there first.
  await when(() =>
    [conversationsStore, csgConversationsStore].every(
      (store) => store.conversationsRefreshState === 'LOADED',
    ),
  );
});

const held = (id: string) => stores.conversationsStore.getConversationById(id)!;

/** A colleague has sent an SMS from a number of their own. */
async function smsOfColleague(hasChat: boolean) {
  const { conversationsStore, peopleStore } = stores;
  // The double negation turns the conversation found, or undefined, into a boolean, so that one
  // search serves both cases: with `hasChat` false it picks somebody with a phone number but no
  // conversation.
  const { jid, phones } = peopleStore.people.find(
    (one) => one.phones[0] && !!conversationsStore.getConversationByJid(one.jid) === hasChat,
  )!;
  const { number } = phones[0]!;
  const { conversation: id } = getService().control.smsArrives({ from: number, to: 'agent', text: 'Ring' });
  await when(() => !!held(id)?.lastMessage && !held(id).isSmsOnly);
  return { conversation: held(id), jid: jid!, number };
}

async function newSubtopic(): Promise<Conversation> {
  const { conversationsStore } = stores;
  const group = held('launch');
  // A subtopic begins from a message of the group, so these have to be loaded before the last one
  // with a text can be picked.
  await conversationsStore.getMessagesForConversation({ conversation: group });
  return conversationsStore.initSubtopic(group, group.messages.findLast(({ body }) => !!body)!);
}

async function waitingCustomer() {
  const { csgConversationsStore } = stores;
  const { conversation: id } = getService().control.customerWrites({ text: 'Hello?', csg: 'orders' });
  await when(() => !!csgConversationsStore.getConversationById(id)?.lastMessage);
  return csgConversationsStore.getConversationById(id)!;
}

/** The conversation in which the service has put a text, or a file with that id. */
async function placeOf(content: string): Promise<AnyConversation> {
  // Pending messages are passed over, since a message shown in the app before the service has it
  // would prove nothing. If nothing turns up within three seconds, `when` rejects and the test
  // fails.
  const { conversationsStore, csgConversationsStore } = stores;
  const find = () =>
    [conversationsStore, csgConversationsStore]
      .flatMap((store): AnyConversation[] => [...store.conversations.values()])
      .find(({ messages }) =>
        messages.some(
          ({ body, isPending, references }) =>
            !isPending &&
            (body === content || references.some((file) => 'id' in file && file.id === content)),
        ),
      );
  await when(() => !!find(), { timeout: 3000 });
  return find()!;
}

type Written = [conversation: AnyConversation, isReached: (place: AnyConversation) => boolean];

/**
 * These are functions because the stores and conversations they use exist only after `beforeEach`
 * has run.
 */
const kinds: Record<string, () => Promise<Written>> = {
  'a group': async () => [held('launch'), ({ id }) => id === 'launch'],
  'a subtopic': async () => [held('launch-topic-1'), ({ id }) => id === 'launch-topic-1'],
  'a message that nobody has answered': async () => [
    await newSubtopic(),
    // The copy of that message stands before the answer.
    ({ isNew, isSubtopic, messages }) => isSubtopic && !isNew && messages.length > 1,
  ],
  'a number of somebody with a chat': async () => {
    // The place expected is the chat with the number's owner, not the conversation with the number
    // in which the text is written.
    const { conversation, jid } = await smsOfColleague(true);
    return [conversation, (place) => place.jid!.bare === jid];
  },
  'a number of somebody without a chat': async () => {
    const { conversation, jid } = await smsOfColleague(false);
    return [conversation, (place) => place.jid!.bare === jid];
  },
  'a customer whom nobody has': async () => {
    // Writing must also have assigned the customer to the user, which is why the check asks for
    // more than the same conversation.
    const conversation = await waitingCustomer();
    return [conversation, (place) => place === conversation && conversation.isAssignedToMe];
  },
};

test.each(Object.keys(kinds))('texts and files to %s reach them in one place', async (kind) => {
  const { Conversations } = await getCoreClient();
  const record = { type: 'FILE', name: 'plan.pdf', size: '9B', extension: 'pdf', original_resolution: '' };
  // The upload is answered with the id "plan", by which `placeOf` finds the file among the
  // references of a message.
  jest
    .spyOn(Conversations, 'uploadFile')
    .mockResolvedValue({ ...record, id: 'plan', resolutions: {}, url: 'https://files.example/f' });
  const [conversation, isReached] = await kinds[kind]!();

  await sendFile(conversation, { uri: 'file:///plan.pdf', name: 'plan.pdf', type: 'application/pdf' });
  const place = await placeOf('plan');
  expect(isReached(place)).toBe(true);
  // Twice, because the first message may have to create the conversation or find its owner, and
  // the second must then land in the same object instead of creating another.
  for (const text of ['First', 'Second']) {
    await sendText(conversation, { text, references: [] });
    expect(await placeOf(text)).toBe(place);
  }
  expect(conversation.pendingMessages).toEqual([]);
});

test('every SMS goes to the number, also when its owner has no chat with the user', async () => {
  const { conversation, number } = await smsOfColleague(false);
  for (const text of ['First', 'Second']) {
    // The third argument makes it an SMS, for which `getRecipient` skips the search for the
    // number's owner.
    await sendText(conversation, { text, references: [] }, { recipientNumber: number });
    expect(await placeOf(text)).toBe(conversation);
  }
  // Both letters have to be there and no others, the newest first, as an array is matched by its
  // length and order too.
  await waitFor(() =>
    expect(getService().control.letters({ recipient: number })).toMatchObject([
      { body: 'Second' },
      { body: 'First' },
    ]),
  );
  expect(conversation.isConversationWithPhone).toBe(true);
});

test('an archived chat comes back with what is written in it, also one that only the app has joined', async () => {
  const chat = stores.conversationsStore.renderedConversations.find(
    (one) => one.isOneToOne && !one.mergeViewId,
  )!;
  // A temporary merge view is known to the app only, so `reopenMergeView` returns early and the
  // message itself has to bring the chat back.
  chat.setTempMergeViewId('view');
  await (await getChatClient()).closeConversation(chat.id);
  await when(() => !held(chat.id));
  chat.closed = true;
  await sendText(chat, { text: 'Hello again', references: [] });
  expect(await placeOf('Hello again')).toBe(chat);
});

test('a note about a customer takes nobody’s conversation', async () => {
  const conversation = await waitingCustomer();
  // `sendNote` does not go through `getRecipient`, where answering a customer would assign the
  // conversation.
  await sendNote(conversation, { text: 'Be kind', references: [] });
  expect(await placeOf('Be kind')).toMatchObject({ isInternalNote: true });
  expect(conversation.isAssigned).toBe(false);
});

test('a note that comes back because the answer got lost is posted once all the same', async () => {
  const conversation = await waitingCustomer();
  const { CSG } = await getChatClient();
  const { createInternalNote } = CSG;
  // The first call does post the note and fails only afterwards, so the service has it while the
  // app believes it has not.
  jest.spyOn(CSG, 'createInternalNote').mockImplementationOnce(async (note) => {
    await createInternalNote(note);
    throw new Error('The connection is lost');
  });
  const draft = stores.messageInputDataStore.getMessageDataByConversationJid(conversation.jid!.bare);
  draft.text = 'Be kind';
  await expect(sendNote(conversation, draft.take())).rejects.toThrow('lost');
  // The text returns to the draft and is taken a second time. One note on the service and a count
  // of 1 in the app show that the repeat was recognised as the same note.
  draft.takeBack();
  await sendNote(conversation, draft.take());
  const { sub_convs } = await CSG.getConversation(conversation.jid!.bare);
  expect(sub_convs.map(({ message }) => message?.body)).toEqual(['Be kind']);
  expect(conversation.internalNotesNumber).toBe(1);
});
