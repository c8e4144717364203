import type { TeamFilters } from 'core-client';
import { startService } from './testing/clients.ts';

let { service, signIn, stop } = {} as ReturnType<typeof startService>;

beforeEach(() => {
  ({ service, signIn, stop } = startService());
});
afterEach(() => stop());

const team_jid = 'brightwater@teams.kalvora.example';

test('a customer’s first message announces the conversation, which the agents of its group then find', async () => {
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

test('a suggested conversation lies in the inbox, but is no part of the agent’s history with the customer', async () => {
  const { CSG } = (await signIn('agent')).chat;
  const participant = 'c-norr@customers.kalvora.example';
  const own = await CSG.conversationsInMyInbox(team_jid, { closed: false });
  expect(own.items.filter((item) => item.with === participant)).toHaveLength(1);
  const filters = { assigned: 'agent@chat.kalvora.example', participant, include_closed: true };
  expect((await CSG.conversationsInTeam({ team_jid, filters })).items).toEqual([]);
});

test('notes are for agents, and proposals live in one of their own', async () => {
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
