import { when } from 'mobx';
import { getChatClient } from '../app/session/coreClient';
import { signIn, signInElsewhere, startApp } from '../testing/app';

test('messages and internal notes of a customer’s conversation arrive there, whoever writes them', async () => {
  const { accountStore, conversationsStore, csgConversationsStore, userStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => csgConversationsStore.conversationsRefreshState === 'LOADED');
  const colleague = await (await signInElsewhere('anna-berg@example.com')).XMPP.getClient();
  const otherDevice = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  const conversation = csgConversationsStore.renderedMyConversations.find(
    ({ isAssignedToMe }) => isAssignedToMe,
  )!;
  const { id, jid, internalNotesNumber } = conversation;

  const message = { body: 'Be kind to her', references: [], acknowledgedStatus: 'SENT' as const };
  const note = await colleague.CSG.createInternalNote({
    parent_conv: id,
    to: accountStore.teamJid!,
    message,
  });
  await when(() => conversationsStore.getConversationById(note.conv_id)?.messages.length === 1);
  expect(conversation.internalNotesNumber).toBe(internalNotesNumber + 1);
  expect(conversation.isUnread).toBe(true);

  const own = await conversationsStore.createSubConversation(conversation, undefined, { body: 'I am' });
  await when(() => own.subConversation!.messages[0]!.acknowledged === 'ACKNOWLEDGED');
  expect(conversation.internalNotesNumber).toBe(internalNotesNumber + 2);

  const answer = await csgConversationsStore.createMessage(conversation, {
    from: userStore.jid,
    body: 'Dear Elsa',
  });
  await when(() => conversation.getMessageById(answer)!.acknowledged === 'ACKNOWLEDGED');
  otherDevice.sendMessage({ ...message, id: 'carbon', conv_id: id, to: jid!.bare, type: 'chat' });
  await when(() => !!conversation.getMessageById('carbon'));
});

test('a conversation that can’t be read keeps the others of the inbox', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  const { csgConversationsStore } = await startApp();
  const { CSG } = await getChatClient();
  const { conversationsInMyInbox } = CSG;
  CSG.conversationsInMyInbox = async (...query) => {
    const page = await conversationsInMyInbox(...query);
    return { ...page, items: [{ id: 'unreadable' } as (typeof page.items)[number], ...page.items] };
  };
  await signIn('agent@example.com');
  await when(() => csgConversationsStore.renderedMyConversations.length > 0);
});
