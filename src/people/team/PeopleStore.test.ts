import { CoreClient } from 'core-client';
import { when } from 'mobx';
import { buildSettings } from '../../app/buildSettings';
import { getCoreClient } from '../../app/session/coreClient';
import type { StoreRegistry } from '../../app/stores/storeRegistry';
import { restartApp, signIn, signInElsewhere, startApp, startService, stopService } from '../../testing/app';

const admin = 'admin@chat.kalvora.example';
const agent = 'agent@chat.kalvora.example';

/** The data loader may load the team already, and a second load doesn't wait for the first. */
async function loadTeam({ peopleStore }: StoreRegistry): Promise<void> {
  await peopleStore.getPeople();
  await when(() => peopleStore.isLoaded);
}

async function startWithTeam(): Promise<StoreRegistry> {
  const stores = await startApp();
  await signIn('agent@example.com');
  await loadTeam(stores);
  return stores;
}

test("the team's presence follows the service, over restarts and lost connections", async () => {
  let stores = await startWithTeam();
  const presence = () => stores.peopleStore.getPersonByJid(admin).presenceStatus;
  expect(stores.peopleStore.getPersonByJid(agent).presenceStatus).toBe('available');
  expect(presence()).toBe('unavailable');

  const device = await signInElsewhere('admin@example.com');
  await when(() => presence() === 'available');
  const chat = await device.XMPP.getClient();
  await chat.sendPresenceStatus({ status: 'available', show: 'away' });
  await when(() => presence() === 'away');

  stores = await restartApp();
  expect(stores.peopleStore.getPersonByJid(admin)).toMatchObject({
    isUnknown: false,
    presenceStatus: 'unavailable',
  });
  await loadTeam(stores);
  await when(() => presence() === 'away');

  stopService();
  await when(() => presence() === 'unavailable');
  expect(stores.userStore.person.globalPresence.loadState).toBe('NOT_LOADED');
  startService();
});

test('a sign-out leaves nothing of the team, also when its answer comes late', async () => {
  const { peopleStore, userStore } = await startWithTeam();
  const { User } = await getCoreClient();
  const { getUserTeam } = User;
  jest.spyOn(User, 'getUserTeam').mockImplementationOnce(async (parts) => {
    const team = await getUserTeam(parts);
    await userStore.logout();
    return team;
  });
  await expect(peopleStore.getPeople()).rejects.toMatchObject({ cancelled: true });
  expect(peopleStore).toMatchObject({ people: [], state: 'NOT_LOADED' });
  expect(peopleStore.getPersonByJid(admin).isUnknown).toBe(true);
});

test("a customer of the user's inbox is online for as long as one of their devices is", async () => {
  stopService();
  const { control } = startService();
  const { peopleStore, participantsStore, csgConversationsStore } = await startWithTeam();
  const { InviteService } = await getCoreClient();
  const [invitee_email, address] = ['elsa@norr.example', 'c-norr@customers.kalvora.example'];
  await when(() => csgConversationsStore.assignedToMeParticipantJids.includes(address));
  const customer = participantsStore.getParticipantByJid(address)!;

  await InviteService.sendConversationInvite({
    invitee_list: [{ first_name: 'Elsa', last_name: '', invitee_email }],
  });
  const link = control.letters({ recipient: invitee_email })[0]!.body.split('/').at(-1)!;
  const { token } = await InviteService.getConversationInviteInfo(link);
  const devices = [0, 1].map(
    () =>
      new CoreClient({ ...token, client_id: 'kalvora-ios', secret: '', CORE_ENV: buildSettings.CORE_ENV }),
  );
  for (const { XMPP } of devices) {
    const chat = await XMPP.getClient();
    const userIsThere = new Promise((resolve) => chat.on('presence', ({ type }) => resolve(type)));
    await XMPP.connect();
    expect(await userIsThere).toBe('available');
  }

  expect(customer.presenceStatus).toBe('available');
  await devices[0]!.XMPP.disconnect();
  await when(() => peopleStore.availableParticipants.get(address)?.size === 1);
  expect(customer.presenceStatus).toBe('available');
  await devices[1]!.XMPP.disconnect();
  await when(() => customer.presenceStatus === 'unavailable');
});
