import { when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { addColleague, getService, signIn, signInElsewhere, startApp } from '../../testing/app';

const nina = 'new@chat.kalvora.example';
const machines = { csgId: 'machines' };

async function startWithTeam() {
  const stores = await startApp();
  await signIn('agent@example.com');
  await when(() => stores.peopleStore.isLoaded && stores.csgStore.state === 'LOADED');
  const { User } = await getCoreClient();
  return { ...stores, loads: jest.spyOn(User, 'getUserTeam') };
}

test('whoever joins while the app is open is in the team and its groups, and a burst of them loads it once', async () => {
  const { csgStore, loads, peopleStore } = await startWithTeam();
  addColleague();
  // Saga works for another company.
  const [joined, saga] = await Promise.all(['new@example.com', 'saga@example.com'].map(signInElsewhere));
  const outsider = await saga!.XMPP.getClient();
  const isThere = { to: 'agent@chat.kalvora.example', status: 'available' } as const;
  await outsider.sendPresenceStatus(isThere);
  await when(() => peopleStore.getPersonByJid(nina).presenceStatus === 'available');
  await when(() => csgStore.myCsgWithEntireTeam!.people.some(({ name }) => name === 'Nina Ek'));

  // Nothing can be learnt by asking for the outsider again.
  await outsider.sendPresenceStatus(isThere);
  await new Promise((resolve) => setTimeout(resolve, 700));
  expect(loads).toHaveBeenCalledTimes(1);

  // Later she also answers customers of another group.
  getService().site.db.insert('csg_members', { csg_id: machines.csgId, user_id: 'new' });
  const { CSG } = await joined!.XMPP.getClient();
  const active_csgs = [{ id: 'csg.machines', channel_type: ['chat' as const] }];
  await CSG.setGlobalPresence({ to: nina, active_csgs, preview_csgs: [], presence: 'available' });
  await when(() => csgStore.getPeopleInCsg(machines).some(({ jid }) => jid === nina));
});
