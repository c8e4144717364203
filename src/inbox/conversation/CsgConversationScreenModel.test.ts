/*
 * Tests the model of the conversation screen against the test service, with other sessions playing
 * teammates or the same agent elsewhere. Each test signs in, waits for the conversations, and
 * navigates before it builds the model, because the model takes its conversation from the active
 * route. show() stands for the screen becoming visible and returns the function that hides it
 * again. Most checks wait for a state, as changes come back through the service.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { getChatClient } from '../../app/session/coreClient';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { addColleague, cutLinks, getService, signIn, signInElsewhere, startApp } from '../../testing/app';
import { CsgConversationScreenModel } from './CsgConversationScreenModel';

test('a note counts as read with the messages around it, and its answers only on their own screen', async () => {
  const { accountStore, csgConversationsStore: store, navigationStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => store.conversationsRefreshState === 'LOADED');
  const conversation = store.renderedMyConversations.find(({ isAssignedToMe }) => isAssignedToMe)!;
  const colleague = await (await signInElsewhere('anna-berg@example.com')).XMPP.getClient();
  // The note becomes a sub-conversation with its own id and address. Both are needed later: the id
  // to find its unread count, the address to send an answer to it.
  const { conv_id, conv_jid } = await colleague.CSG.createInternalNote({
    parent_conv: conversation.id,
    to: accountStore.teamJid!,
    message: { body: 'A friend of the house', references: [], acknowledgedStatus: 'SENT' },
  });
  // The note must have arrived unread before the screen opens. Otherwise the wait for "not unread"
  // below could end before there was anything to read.
  await when(() => conversation.unreadNotesWithoutReplies.length === 1);

  navigationStore.dispatch(navigateAction('CSGConversation', { csgConversation: conversation }));
  const hide = new CsgConversationScreenModel(new ScreenNavigation(navigationStore.getActiveRoute())).show();
  await when(() => !conversation.isUnread);
  const { CSG } = await getChatClient();
  // Asks the service as well, since the store alone could say "read" without the service having
  // been told.
  const { sub_convs } = await CSG.getConversation(conversation.jid!.bare);
  expect(sub_convs!.find(({ id }) => id === conv_id)!.unread_count).toBe(0);

  // Goes to the note's own address and so becomes an answer to it, not another note in the
  // conversation.
  colleague.sendMessage({
    id: 'answer',
    conv_id,
    to: conv_jid.bare,
    type: 'groupchat',
    body: 'And a good one',
    references: [],
    acknowledgedStatus: 'SENT',
  });
  await when(() => conversation.isUnread);
  // Nothing can be awaited for something that must not happen, so the open screen gets a moment in
  // which it could wrongly mark the answer as read.
  await new Promise((resolve) => setTimeout(resolve, 50));
  // One and not two: the answer is unread, the note itself stays read.
  expect(conversation.unreadSubConversationMessagesCount).toBe(1);
  hide();
});

test('a note that seemed to fail although it has arrived leaves the field once it is among the messages', async () => {
  const { csgConversationsStore: store, navigationStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => store.conversationsRefreshState === 'LOADED');
  const csgConversation = store.renderedMyConversations.find(({ isAssignedToMe }) => isAssignedToMe)!;
  navigationStore.dispatch(navigateAction('CSGConversation', { csgConversation }));
  const screen = new CsgConversationScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  const hide = screen.show();
  const { CSG } = await getChatClient();
  const { createInternalNote } = CSG;
  // The real call goes through first and the error comes afterwards, so the service has the note
  // while the composer believes that sending has failed.
  jest.spyOn(CSG, 'createInternalNote').mockImplementationOnce(async (note) => {
    await createInternalNote(note);
    throw new Error('The connection is lost');
  });
  const { messageInput } = screen.composer;
  messageInput.onTextChange('Be kind');
  await screen.composer.messageSend(true);
  // After a failure the text is put back, which here invites the agent to send the same note
  // twice.
  expect(messageInput.text).toBe('Be kind');
  cutLinks();
  // Nobody touches the field after the links are cut. It has to empty itself when the note turns
  // up among the messages.
  await when(() => !messageInput.text);
  // Makes sure that the text left the field because the note exists, and was not simply lost.
  expect(csgConversation.subConversations.some(({ lastMessage }) => lastMessage?.body === 'Be kind')).toBe(
    true,
  );
  hide();
});

test('an agent is told why the conversation on screen has disappeared', async () => {
  const { csgConversationsStore: store, navigationStore, notificationsStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => store.conversationsRefreshState === 'LOADED');
  // A second session of the same agent, so that the changes reach the open screen from outside and
  // not through its own actions.
  const { CSG } = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  const [first, second] = store.renderedMyConversations.filter(({ isAssignedToMe }) => isAssignedToMe);
  // Opens a conversation, lets `send` take it away, and yields the title of the notification that
  // follows.
  const goes = async (csgConversation: CsgConversation, send: () => Promise<void>) => {
    navigationStore.dispatch(navigateAction('CSGConversation', { csgConversation }));
    const screen = new CsgConversationScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
    const hide = screen.show();
    // Notifications from earlier rounds are still in the list, so only a longer list proves that a
    // new one has come.
    const told = notificationsStore.pendingNotifications.length;
    await send();
    await when(() => !store.getConversationById(csgConversation.id));
    hide();
    await when(() => notificationsStore.pendingNotifications.length > told);
    return notificationsStore.pendingNotifications.at(-1)?.title;
  };
  expect(await goes(first!, () => CSG.closeConversation('orders', first!.id))).toBe('Conversation closed');
  const suggestion = {
    user_jid: 'anna-berg@chat.kalvora.example',
    csg_id: 'orders',
    conv_id: second!.id,
  };
  // Suggesting the conversation to a teammate takes it away from this agent, and the notification
  // names the teammate.
  expect(await goes(second!, () => CSG.suggestConversation(suggestion))).toBe(
    'Anna Berg was suggested to this conversation',
  );

  addColleague();
  // The new colleague has to belong to the group before signing in and taking one of its
  // conversations. For the same reason the conversation is picked from 'orders' below.
  getService().site.db.run("INSERT INTO csg_members (csg_id, user_id) VALUES ('orders', 'new')");
  const colleague = await (await signInElsewhere('new@example.com')).XMPP.getClient();
  const waiting = store.renderedUnassignedConversations.find(({ csgId }) => csgId === 'orders')!;
  // This one was not assigned to anybody. It disappears here because a teammate takes it while the
  // agent is looking at it.
  expect(await goes(waiting, () => colleague.CSG.assignConversation('orders', waiting.id))).toBe(
    'Nina Ek was assigned to this conversation',
  );
});

test('race: a conversation that is accepted before its messages are loaded stays unread', async () => {
  const { csgConversationsStore: store, navigationStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => store.conversationsRefreshState === 'LOADED');
  const { control } = getService();
  const { conversation: id } = control.customerWrites({ text: 'Hello?', csg: 'orders' });
  await when(() => !!store.getConversationById(id));
  const csgConversation = store.getConversationById(id)!;
  const { CSG } = await getChatClient();
  const { getMessages } = CSG;
  // Holds back the messages until the test lets them go. Every getMessages call waits for this one
  // promise; after it is resolved, later calls pass straight through.
  const line = Promise.withResolvers<void>();
  jest.spyOn(CSG, 'getMessages').mockImplementation((async (query: never) => {
    await line.promise;
    return getMessages(query);
  }) as typeof getMessages);
  navigationStore.dispatch(navigateAction('CSGConversation', { csgConversation }));
  const screen = new CsgConversationScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  const hide = screen.show();
  // Not awaited: accepting has to happen while the messages are still held back.
  screen.onConversationAssignToMe();
  await when(() => csgConversation.isAssignedToMe);
  // Time in which a model that marks the conversation as read on assignment alone would give
  // itself away.
  await new Promise((resolve) => setTimeout(resolve, 100));
  // The agent has not seen any message yet, so assignment must not count as reading. Once the
  // messages are let go, the conversation becomes read without further action.
  expect(csgConversation.isUnread).toBe(true);
  line.resolve();
  await when(() => !csgConversation.isUnread);
  hide();
});

test('teammates see who looks at an unassigned conversation, until that agent leaves it', async () => {
  const { accountStore, csgConversationsStore, navigationStore, userStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => csgConversationsStore.conversationsRefreshState === 'LOADED');
  const colleague = await (await signInElsewhere('anna-berg@example.com')).XMPP.getClient();
  // Asks for the team's presence again until the agent's previews are exactly these ids. Called
  // without ids, it expects an empty list, not a missing one.
  const expectPreviews = (...ids: string[]) =>
    waitFor(async () => {
      const team = await colleague.getTeamPresence(accountStore.teamJid!);
      const { preview_csgs } = team.find(({ jid }) => jid === userStore.jid)!;
      expect(preview_csgs!.map(({ id }) => id)).toEqual(ids);
    });

  const [csgConversation] = csgConversationsStore.renderedUnassignedConversations;
  navigationStore.dispatch(navigateAction('CSGConversation', { csgConversation: csgConversation! }));
  const screen = new CsgConversationScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  const close = screen.show();
  await expectPreviews(csgConversation!.id);
  // Leaving the screen has to withdraw the preview. Otherwise teammates would go on seeing the
  // agent at a conversation that is no longer open.
  close();
  await expectPreviews();
});
