/*
 * Follows a new colleague from her first presence to her second group, under a clock that the test
 * moves by itself. Strangers are noticed through their presence, gathered for a moment, and looked
 * for in a newly loaded team. An outsider takes the same way first, which shows that a stranger
 * who isn't found costs no further load.
 */
import { when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import {
  addColleague,
  finish,
  getService,
  holdTime,
  pass,
  signIn,
  signInElsewhere,
  startApp,
} from '../../testing/app';

const nina = 'new@chat.kalvora.example';
const machines = { csgId: 'machines' };

async function startWithTeam() {
  holdTime();
  const stores = await finish(startApp());
  await finish(signIn('agent@example.com'));
  await finish(when(() => stores.peopleStore.isLoaded && stores.csgStore.state === 'LOADED'));
  const { User } = await getCoreClient();
  // Spied on once the team is there, so the count leaves out the sign-in's own load.
  return { ...stores, loads: jest.spyOn(User, 'getUserTeam') };
}

test('whoever joins while the app is open is in the team and its groups, and a burst of them loads it once', async () => {
  const { csgStore, loads, peopleStore } = await startWithTeam();
  // She works for another company.
  const outsider = await (await finish(signInElsewhere('saga@example.com'))).XMPP.getClient();
  const isThere = { to: 'agent@chat.kalvora.example', status: 'available' } as const;
  addColleague();
  const joined = await finish(signInElsewhere('new@example.com'));
  await finish(outsider.sendPresenceStatus(isThere));
  await pass(1000);
  expect(peopleStore.getPersonByJid(nina).presenceStatus).toBe('available');
  expect(csgStore.myCsgWithEntireTeam!.people.map(({ name }) => name)).toContain('Nina Ek');

  // Nothing can be learnt by asking for the outsider again.
  await finish(outsider.sendPresenceStatus(isThere));
  // Longer than both the 500 ms of a burst and the pause of 10 ms per colleague, so a wrongly
  // planned load would have run by now.
  await pass(10_000);
  expect(loads).toHaveBeenCalledTimes(1);

  // Later she also answers customers of another group.
  getService().site.db.insert('csg_members', { csg_id: machines.csgId, user_id: 'new' });
  const { CSG } = await joined.XMPP.getClient();
  const active_csgs = [{ id: 'csg.machines', channel_type: ['chat' as const] }];
  await finish(CSG.setGlobalPresence({ to: nina, active_csgs, preview_csgs: [], presence: 'available' }));
  // She is in the team already, but her presence names a group that doesn't list her yet. That
  // makes her unknown again and starts another load.
  await finish(when(() => csgStore.getPeopleInCsg(machines).some(({ jid }) => jid === nina)));
});
