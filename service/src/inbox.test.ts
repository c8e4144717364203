import type { TeamFilters } from 'core-client';
import { keepFile } from './files/files.ts';
import { startService } from './testing/clients.ts';

let { service, signIn, stop } = {} as ReturnType<typeof startService>;

beforeEach(() => {
  ({ service, signIn, stop } = startService());
});
afterEach(() => stop());

const team_jid = 'brightwater@teams.kalvora.example';

test('a customer’s first message is announced with its conversation, which the group’s agents can then load', async () => {
  const [hanna, tariq] = await Promise.all([signIn('hanna'), signIn('tariq')]);
  const { conversation } = service.control.customerWrites({ text: 'Anybody there?', csg: 'orders' });
  const created = await hanna.next('kv:csg:created');
  const message = await hanna.next('kv:csg:chat:message');
  expect(created).toMatchObject({ conv_id: conversation, message_archive_id: message.stanza_id.id });
  expect(tariq.untaken()).toEqual([]);

  const filters: TeamFilters = {
    only_my_csgs: true,
    suggested: false,
    assigned: false,
    channels: [],
    in_csgs: [],
  };
  const waiting = await hanna.chat.CSG.conversationsInTeam({ team_jid, filters });
  const newest = waiting.items.at(-1)!;
  expect(newest).toMatchObject({ id: conversation, csg_id: 'csg.orders', unread_count: 1 });
  const later = await hanna.chat.CSG.conversationsInTeam({ team_jid, filters, after: newest.created_at_raw });
  expect(later).toEqual({ items: [], rsm: waiting.rsm });
});

test('a suggested conversation is in the agent’s inbox, but not in their history with the customer', async () => {
  const { CSG } = (await signIn('agent')).chat;
  const participant = 'c-norr@customers.kalvora.example';
  const own = await CSG.conversationsInMyInbox(team_jid, { closed: false });
  expect(own.items.filter((item) => item.with === participant)).toHaveLength(1);
  const filters = { assigned: 'agent@chat.kalvora.example', participant, include_closed: true };
  expect((await CSG.conversationsInTeam({ team_jid, filters })).items).toEqual([]);
});

test('an agent sees when the customer is there, writes and reads', async () => {
  const agent = await signIn('agent');
  const { items } = await agent.chat.CSG.conversationsInMyInbox(team_jid, { closed: false });
  const { id: conversation, message, with: customer } = items.find(({ assigned }) => assigned === agent.jid)!;
  const presences: string[] = [];
  agent.chat.on('presence', ({ from, type }) => from.bare === customer && presences.push(type));

  const person = customer.split('@')[0]!;
  service.control.comesOnline({ person });
  service.control.customerTypes({ conversation });
  expect((await agent.next('kv:csg:chat:state')).chatState).toBe('composing');
  service.control.customerReads({ conversation });
  expect((await agent.next('kv:csg:chat:marker')).marker.displayed.id).toBe(message!.id);
  service.control.languageIsDetected({ conversation, language: 'sv' });
  expect((await agent.next('kv:metadata-changed')).metadata.detections).toMatchObject([{ language: 'sv' }]);
  service.control.goesOffline({ person });
  service.control.customerTypes({ conversation, isTyping: false });
  expect((await agent.next('kv:csg:chat:state')).chatState).toBe('inactive');
  expect(presences).toEqual(['available', 'unavailable']);
});

test('notes are only for agents, and suggested answers are in a note of their own', async () => {
  const [agent, saga] = await Promise.all([signIn('agent'), signIn('saga')]);
  const { conv_id, message_id } = await agent.chat.CSG.createInternalNote({
    parent_conv: 'case-1',
    to: team_jid,
    message: { body: 'I know her', references: [], acknowledgedStatus: 'SENT' },
  });
  expect((await agent.next('kv:message:ack')).id).toBe(message_id);
  service.control.answersAreProposed({ conversation: 'case-1', answers: ['Yes', 'No'] });
  const { conv_id: answersId, suggestions } = await agent.next('kv:ai:suggestions');
  expect(suggestions.suggested_answers.map(({ message_id: question }) => question)).toEqual([
    'case-1-1',
    'case-1-1',
  ]);

  const { sub_convs } = await agent.chat.CSG.getConversation('case-1@inbox.kalvora.example');
  expect(sub_convs.map(({ id, creator }) => [id, creator.split('@')[0]])).toEqual([
    [answersId, 'ai'],
    [conv_id, 'agent'],
  ]);
  await expect(saga.chat.CSG.getConversation('case-1@inbox.kalvora.example')).rejects.toThrow('no such');
  await expect(saga.chat.getMessages(`${conv_id}@inbox.kalvora.example`, true, 50)).rejects.toThrow(
    'no such',
  );
});

const idOf = (name: string) => `${name}@chat.kalvora.example`;

test('race: the first agent who takes a conversation gets it, and the whole group is told', async () => {
  const [agent, hanna] = await Promise.all([signIn('agent'), signIn('hanna')]);
  const taken = await Promise.allSettled(
    [agent, hanna].map(({ chat }) => chat.CSG.assignConversation('orders', 'case-1')),
  );
  expect(taken.map(({ status }) => status).toSorted()).toEqual(['fulfilled', 'rejected']);
  const { assigned } = await hanna.next('kv:csg:assigned');
  expect(taken[assigned === idOf('agent') ? 0 : 1]!.status).toBe('fulfilled');

  await agent.chat.CSG.closeConversation('orders', 'case-1');
  expect(await hanna.next('kv:csg:closed')).toMatchObject({ conv_id: 'case-1' });
  const { messages } = await agent.chat.CSG.getMessages({ csg_id: 'orders', conv_id: 'case-1', limit: 10 });
  expect(messages.flatMap((line) => (line.mtype === 'action' ? line.action.name : []))).toEqual([
    'assign',
    'close',
  ]);
});

test('timeout: a suggestion that nobody accepts is withdrawn', async () => {
  const hanna = await signIn('hanna');
  service.control.conversationIsSuggested({ conversation: 'case-1', to: 'hanna', seconds: 0.1 });
  expect(await hanna.next('kv:csg:suggested')).toMatchObject({ suggested: idOf('hanna'), suggest_ttl: 0.1 });
  expect(await hanna.next('kv:csg:suggested')).toMatchObject({ suggested: '' });
});

test('taking over starts a new conversation with the same customer, who gets the message', async () => {
  const agent = await signIn('agent');
  const { conv_jid } = await agent.chat.CSG.takeOverConversation({
    csg_id: 'machines',
    conv_id: 'case-7',
    message_text: 'I can help',
  });
  expect(await agent.next('kv:csg:created')).toMatchObject({ conv_id: conv_jid.local });
  const [former, own] = await Promise.all(
    ['case-7', conv_jid.local].map((id) => agent.chat.CSG.getConversation(`${id}@inbox.kalvora.example`)),
  );
  expect(own).toMatchObject({ with: former!.with, assigned: idOf('agent'), unread_count: 0 });
  expect(former!.assigned).toBe(idOf('tariq'));
  expect(service.control.letters({})[0]).toMatchObject({ kind: 'email', body: 'I can help' });
});

test('a customer without the app gets a file as a link', async () => {
  const agent = await signIn('agent');
  const { conv_jid } = await agent.chat.CSG.takeOverConversation({
    csg_id: 'machines',
    conv_id: 'case-7',
    message_text: 'Here is the manual',
  });
  const upload = { name: 'manual.txt', mediaType: 'text/plain', content: new Uint8Array(1) };
  const { id, name } = keepFile(service.site, idOf('agent'), conv_jid.local, upload);
  const file = {
    type: 'file',
    begin: 0,
    end: 0,
    uri: JSON.stringify({ id, name }),
    anchor: '',
    text: '',
  } as const;
  const message = { id: 'm-1', conv_id: conv_jid.local, to: conv_jid.bare, type: 'groupchat' } as const;
  agent.chat.sendMessage({ ...message, body: 'FILE', references: [file], acknowledgedStatus: 'SENT' });
  await agent.next('kv:message:ack');
  expect(service.control.letters({})[0]!.body).toMatch(/^http.*manual\.txt$/);
});

test('agents see and change only conversations of their groups, unless a note mentions them', async () => {
  const [agent, elif] = await Promise.all([signIn('agent'), signIn('elif')]);
  const { CSG } = elif.chat;
  const takeIt = () => CSG.assignConversation('orders', 'case-1');
  const address = 'case-1@inbox.kalvora.example';
  await expect(takeIt()).rejects.toThrow('no such');
  await expect(CSG.getConversation(address)).rejects.toThrow('no such');
  const customer = { team_jid, participant_jid: 'c-sandell@customers.kalvora.example' };
  expect((await CSG.conversationsByParticipant(customer)).items).toEqual([]);
  const inbox = await agent.chat.CSG.conversationsInMyInbox(team_jid, { closed: false });
  const { with: participant } = inbox.items.find(({ assigned }) => assigned === agent.jid)!;
  const filters = { assigned: agent.jid, participant, include_closed: true };
  const historyFor = async ({ chat }: typeof agent) =>
    (await chat.CSG.conversationsInTeam({ team_jid, filters })).items.length;
  expect([await historyFor(agent), await historyFor(elif)]).toEqual([1, 0]);

  const mention = {
    type: 'mention',
    begin: 0,
    end: 5,
    uri: idOf('elif'),
    anchor: '',
    text: '@Elif',
  } as const;
  await agent.chat.CSG.createInternalNote({
    parent_conv: 'case-1',
    to: team_jid,
    message: { body: '@Elif?', references: [mention], acknowledgedStatus: 'SENT' },
  });
  expect((await elif.next('kv:groupchat:message')).body).toBe('@Elif?');
  expect((await CSG.getConversation(address)).id).toBe('case-1');
  await takeIt();
});

test('labels are shared by the company or private, and are loaded with the conversations and messages', async () => {
  const [agent, hanna] = await Promise.all([signIn('agent'), signIn('hanna')]);
  const { LabelService } = agent.client;
  const make = (owner_type: 'account' | 'user', owner_id: string) =>
    LabelService.createLabelType({
      color: '#a5bcff',
      name: { default: owner_type },
      owner_id,
      owner_type,
      visibility: { default: true },
      category: 'general',
    });
  const [shared, own] = [await make('account', 'brightwater'), await make('user', 'agent')];
  const seen = await hanna.client.LabelService.getLabelTypes({ owner_type: '', visibility: true });
  expect(seen).toContainEqual(shared);
  expect(seen).not.toContainEqual(own);

  const [first, second] = [await LabelService.createLabel(shared.id), await LabelService.createLabel(own.id)];
  const address = 'case-1@inbox.kalvora.example';
  await agent.chat.CSG.addLabelToConversation(address, first.id);
  await agent.chat.CSG.addLabelToConversation(address, second.id);
  await agent.chat.CSG.addLabelToMessage(address, 'case-1-1', first.id);
  expect((await hanna.chat.CSG.getConversation(address)).labels).toBe(`${first.id},${second.id}`);
  await agent.chat.CSG.removeLabelFromConversation(address, first.id);
  expect((await hanna.chat.CSG.getConversation(address)).labels).toBe(second.id);
  const { messages } = await hanna.chat.CSG.getMessages({ csg_id: 'orders', conv_id: 'case-1', limit: 1 });
  expect(messages[0]!.labels).toBe(first.id);
  const labelIds = [first.id, second.id];
  const labelled = await hanna.chat.CSG.conversationsInTeam({ team_jid, filters: { labelIds } });
  expect(labelled.items.map(({ id }) => id)).toEqual(['case-1']);
  const found = await hanna.chat.CSG.getMessages({ labelIds });
  expect(found.messages).toMatchObject([{ conv_id: 'case-1', msg_id: 'case-1-1', conversation_type: 'csg' }]);
  const tariq = await signIn('tariq');
  expect(await tariq.chat.CSG.getMessages({ labelIds })).toEqual({ messages: [] });
  await agent.chat.addLabelToConversation('care-team', first.id);
  const others = await agent.chat.getConversationsWithLabels(labelIds);
  expect(others.items?.map(({ id }) => id)).toEqual(['care-team']);
  await expect(hanna.client.LabelService.getLabelById(second.id)).rejects.toThrow('no such');
});
