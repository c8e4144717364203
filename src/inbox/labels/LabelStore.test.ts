/*
 * Tests labels on conversations and messages with the whole app started and an agent signed in.
 * The same agent also signs in a second time as otherDevice, whose searches tell what the service
 * has stored, independently of the local stores. The first test adds and removes labels in both
 * kinds of conversation. The others make a single call fail, lose its answer or coincide with a
 * sign-out, and check what is left afterwards.
 */
import type { ChatClient, Id } from 'core-client';
import { connectionLost } from 'core-client/failure';
import { when } from 'mobx';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { Message } from '../../messaging/messages/Message';
import type { StoreRegistry } from '../../start/storeRegistry';
import { signIn, signInElsewhere, startApp } from '../../testing/app';

/**
 * The id of a label type, not of a label: adding it somewhere creates a label of this type with an
 * id of its own.
 */
const LABEL_TYPE = 'label-subscription';

let stores: StoreRegistry;
let otherDevice: ChatClient;

beforeEach(async () => {
  stores = await startApp();
  await signIn('agent@example.com');
  const { conversationsStore, csgConversationsStore } = stores;
  // Both lists have to be there first, since openGroup and openCase look up their conversation
  // with a non-null assertion.
  await when(() =>
    [conversationsStore, csgConversationsStore].every((one) => one.conversationsRefreshState === 'LOADED'),
  );
  otherDevice = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
});

/**
 * Loads the messages as well, because the tests label one of them.
 */
async function openGroup(): Promise<AnyConversation> {
  const conversation = stores.conversationsStore.getConversationById('launch')!;
  await stores.conversationsStore.getMessagesForConversation({ conversation });
  return conversation;
}

async function openCase(): Promise<AnyConversation> {
  const conversation = stores.csgConversationsStore.getConversationById('case-4')!;
  await stores.csgConversationsStore.getMessagesForConversation({ conversation });
  return conversation;
}

/** Ids of the conversations and messages with this label, as another device finds them. */
async function findLabelled(labelId: Id): Promise<(Id | undefined)[]> {
  const labelIds = [labelId];
  // Searches conversations and messages, of chats and of the inbox, at the same time. A test that
  // expects exactly one id thereby also proves that the label hangs on nothing else. Messages are
  // reported by their archive id, which is why the first test compares with archiveId.
  const [chats, cases, ofChats, ofCases] = await Promise.all([
    otherDevice.getConversationsWithLabels(labelIds),
    otherDevice.CSG.conversationsInTeam({ team_jid: stores.accountStore.teamJid!, filters: { labelIds } }),
    otherDevice.getMessagesByLabelIds(labelIds),
    otherDevice.CSG.getMessages({ labelIds }),
  ]);
  const messages = [...(ofChats.messages ?? []), ...(ofCases.messages ?? [])];
  return [
    ...[...(chats.items ?? []), ...cases.items].map(({ id }) => id),
    ...messages.map((hit) => hit.archive_id),
  ];
}

// Each row gives a name for the title, the function that opens the conversation, and the
// properties with which its label should be created.
test.each([
  ['chat', openGroup, { conversation_id: 'launch' }],
  ['inbox', openCase, { csg_conversation_id: 'case-4@inbox.kalvora.example' }],
])(
  'labels can be added to conversations and messages of the %s, and removed',
  async (_, open, properties) => {
    const conversation = await open();
    // Skips entries with a conversationAction, so that the label goes to an ordinary message.
    const message = conversation.messages.find(({ conversationAction }) => !conversationAction)!;
    const { LabelService } = await getCoreClient();
    // Without a mock implementation a spy only records: the calls still reach the service, so the
    // searches below find real labels.
    const create = jest.spyOn(LabelService, 'createLabel');
    const allowProperty = jest.spyOn(LabelService, 'setLabelTypeProperty');
    // Conversation first, message second: the expected calls at the end depend on this order.
    for (const [labelled, id] of [
      [conversation, conversation.id],
      [message, message.archiveId],
    ] as [AnyConversation | Message, Id][]) {
      await labelled.addLabel(conversation, LABEL_TYPE);
      expect(labelled.isLabelTypeSelected(LABEL_TYPE)).toBe(true);
      // Kept before the removal, since the id is needed afterwards to search for the label again.
      const labelId = labelled.selectedLabelIds.at(-1)!;
      expect(await findLabelled(labelId)).toEqual([id]);
      await labelled.removeLabel(conversation, LABEL_TYPE);
      expect(labelled.isLabelTypeSelected(LABEL_TYPE)).toBe(false);
      expect(await findLabelled(labelId)).toEqual([]);
    }
    // The development service ignores these properties.
    expect(allowProperty.mock.calls).toEqual([[LABEL_TYPE, Object.keys(properties)[0]]]);
    // Only a conversation's label gets properties; the message's label is created from the type
    // alone. For the chat, the first call carries conversation_id: 'launch'.
    expect(create.mock.calls).toEqual([[LABEL_TYPE, { properties }], [LABEL_TYPE]]);
  },
);

test('retry: a label that could not be removed from a message still exists, and can be removed later', async () => {
  const group = await openGroup();
  const message = group.lastLoadedMessage!;
  await message.addLabel(group, LABEL_TYPE);
  const [labelId] = message.selectedLabelIds as [Id];
  const chat = await getChatClient();
  // Rejects a single call, so the second removal below reaches the service.
  jest.spyOn(chat, 'removeLabelFromMessage').mockRejectedValueOnce(new Error('Out of order'));
  await expect(message.removeLabel(group, LABEL_TYPE)).rejects.toThrow('Out of order');
  const { LabelService } = await getCoreClient();
  // The message still carries the label, so the label itself must not have been deleted by the
  // failed attempt.
  await expect(LabelService.getLabelById(labelId)).resolves.toMatchObject({ id: labelId });
  await message.removeLabel(group, LABEL_TYPE);
  // After the successful removal the label is gone altogether, not merely detached from the
  // message.
  await expect(LabelService.getLabelById(labelId)).rejects.toMatchObject({ code: 404 });
});

test('retry: a label has its name also when the answer is lost with a connection that is back already', async () => {
  // Another session creates the label, so the app knows nothing of it and has to ask the service
  // for its type.
  const { LabelService } = await signInElsewhere('admin@example.com');
  const { id } = await LabelService.createLabel(LABEL_TYPE);
  const own = (await getCoreClient()).LabelService;
  // Only the answer is lost while the connection stays up, so the store cannot count on a
  // reconnect to prompt its second attempt.
  jest.spyOn(own, 'getLabelById').mockRejectedValueOnce(connectionLost());
  // This call starts the lookup and its result is ignored. The wait below ends once the type has
  // arrived; without another attempt the test would time out.
  stores.labelStore.getTypeOfLabel(id);
  await when(() => stores.labelStore.getTypeOfLabel(id)?.id === LABEL_TYPE);
});

test('retry: a label whose answer was lost hangs there once', async () => {
  const group = stores.conversationsStore.getConversationById('lunch')!;
  const chat = await getChatClient();
  // Taken before the spy replaces it, so that the mock can still perform the real call.
  const { addLabelToConversation } = chat;
  // The label does reach the service, but the caller sees a lost connection and cannot know that.
  jest.spyOn(chat, 'addLabelToConversation').mockImplementationOnce(async (...args) => {
    await addLabelToConversation(...args);
    throw connectionLost();
  });
  await expect(stores.labelStore.addLabelToConversation(group, LABEL_TYPE)).rejects.toBeDefined();
  const labelId = await stores.labelStore.addLabelToConversation(group, LABEL_TYPE);
  // The labels have to equal this one id, so a second label left by the first attempt would fail
  // the test.
  expect(await otherDevice.getConversationById(group.id)).toMatchObject({ labels: labelId });
});

test('stale response: a label that is added while the user signs out is not for the next one', async () => {
  const { labelStore, userStore } = stores;
  const group = await openGroup();
  const chat = await getChatClient();
  // Signs the user out in the middle of the request and then resolves, so the store gets a
  // successful answer for a user who is gone.
  jest.spyOn(chat, 'addLabelToMessage').mockImplementationOnce(() => userStore.logout());
  const { messageId } = group.lastLoadedMessage!;
  await expect(labelStore.addLabelToMessage(group, messageId!, LABEL_TYPE)).rejects.toMatchObject({
    cancelled: true,
  });
  // No label type of the previous user may remain for the next one.
  expect(labelStore.labelTypes.size).toBe(0);
});
