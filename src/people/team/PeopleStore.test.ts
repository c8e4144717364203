/*
 * Runs the people store against a test service, with further sign-ins acting as the devices of
 * colleagues, customers and the user. Most tests start with a signed-in agent whose team is
 * loaded, change something on the service or another device, and wait for the stores to follow.
 * Races are forced by wrapping a client call or holding answers back, so the order of steps in
 * those tests is part of what they check. After a restart, the stores have to be read from the
 * registry that it returned.
 */
import { waitFor } from '@testing-library/react-native';
import { CoreClient } from 'core-client';
import { autorun, when } from 'mobx';
import { buildSettings } from '../../app/buildSettings';
import { getCoreClient } from '../../app/session/coreClient';
import { flushDocuments } from '../../app/stores/savedDocuments';
import type { StoreRegistry } from '../../start/storeRegistry';
import {
  getService,
  holdAnswers,
  inviteGuest,
  restartApp,
  signIn,
  signInElsewhere,
  startApp,
  startService,
  stopService,
} from '../../testing/app';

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

test("race: the team's presence that was on its way while the user chose another one doesn't undo the choice", async () => {
  const { peopleStore, userStore } = await startWithTeam();
  const { XMPP } = await getCoreClient();
  const chat = await XMPP.getClient();
  const { getTeamPresence } = chat;
  const answers = jest.spyOn(chat, 'getTeamPresence').mockImplementationOnce(async (team) => {
    // Fetched before the choice and returned after it, so the answer is outdated on arrival. The
    // method was taken off its object and needs `chat` passed as its receiver.
    const old = await getTeamPresence.call(chat, team);
    await userStore.setPresenceStatus('unavailable');
    return old;
  });
  await peopleStore.getTeamPresence();
  expect(userStore.presenceStatus).toBe('unavailable');
  answers.mockRestore();
});

test.each([
  ['older than what the user chooses here doesn’t undo it', true],
  ['told while something else is saved shows all the same', false],
])('race: a choice on another device that is %s', async (_, choosesHere) => {
  const { userStore } = await startWithTeam();
  const { globalPresence } = userStore.person;
  const { XMPP } = await signInElsewhere('agent@example.com');
  const { CSG } = await XMPP.getClient();
  const elsewhere = [{ id: 'csg.orders', channel_type: ['call' as const] }];
  const here = [{ id: 'csg.machines', channel_type: ['chat' as const] }];

  const release = holdAnswers();
  const choosing = CSG.setGlobalPresence({
    to: agent,
    active_csgs: elsewhere,
    preview_csgs: [],
    presence: 'available',
  });
  if (choosesHere) {
    // Changes the model on this device and sends nothing; the update below does the saving.
    globalPresence.setStatus(here, [], 'available');
  }
  // Either way a save is meant to be under way when the other device's presence arrives. While
  // `isSaving` holds, `onPresence` doesn't apply such an event but asks the service for the final
  // state: the chat group if the user chose here, otherwise the calls group.
  const saving = choosesHere ? userStore.person.updateGlobalPresence() : userStore.updateMaxConversations(3);
  release();
  await Promise.all([choosing, saving]);
  const { active_csgs } = await CSG.getGlobalPresence(agent);
  expect(active_csgs).toEqual(choosesHere ? here : elsewhere);
  await waitFor(() => expect(globalPresence.serializeGroups().active_csgs).toEqual(active_csgs));
});

test("the team's presence follows the service, over restarts and lost connections", async () => {
  let stores = await startWithTeam();
  const presence = () => stores.peopleStore.getPersonByJid(admin).presenceStatus;
  expect(stores.peopleStore.getPersonByJid(agent).presenceStatus).toBe('available');
  expect(presence()).toBe('unavailable');

  const device = await signInElsewhere('admin@example.com');
  await when(() => presence() === 'available');
  const chat = await device.XMPP.getClient();
  // The device stays in `presences` and joins `inactives` as well, since `show` is read apart from
  // the status.
  await chat.sendPresenceStatus({ status: 'available', show: 'away' });
  await when(() => presence() === 'away');

  stores = await restartApp();
  // The people are saved, but their presence is kept in memory. Until the team is loaded again, a
  // colleague is therefore known by name and counts as offline.
  expect(stores.peopleStore.getPersonByJid(admin)).toMatchObject({
    isUnknown: false,
    presenceStatus: 'unavailable',
  });
  await loadTeam(stores);
  await when(() => presence() === 'away');

  stopService();
  // Losing the connection clears every member's presence, because changes would go unnoticed from
  // here on.
  await when(() => presence() === 'unavailable');
  expect(stores.userStore.person.globalPresence.loadState).toBe('NOT_LOADED');
  startService();
});

test('a team that comes again changes nothing but the colleagues who have changed', async () => {
  const { peopleStore } = await startWithTeam();
  // A member without `savedText` counts as changed, so saving has to finish before a reload can
  // keep the same list.
  await flushDocuments();
  const { people } = peopleStore;
  await peopleStore.getPeople();
  expect(peopleStore.people).toBe(people);

  const { site } = getService();
  getService().act(() => site.db.update('users', 'admin', { first_name: 'Zoë' }));
  await peopleStore.getPeople();
  expect(peopleStore.people).not.toBe(people);
  // Compared without regard to order, as the list is sorted by name and the new name may move its
  // owner.
  expect(new Set(peopleStore.people)).toEqual(new Set(people));
  expect(peopleStore.getPersonByJid(admin).firstName).toBe('Zoë');
});

test('all who need the team at a sign-in share one answer', async () => {
  const { csgStore, peopleStore } = await startApp();
  const { User } = await getCoreClient();
  const ask = jest.spyOn(User, 'getUserTeam');
  await signIn('agent@example.com');
  await when(() => csgStore.isInitiallyLoaded && peopleStore.isLoaded);
  expect(ask).toHaveBeenCalledTimes(1);
});

test('the team and its groups are still known when the app has ended during their reload', async () => {
  const { csgStore, peopleStore } = await startWithTeam();
  await when(() => csgStore.isInitiallyLoaded);
  // Imitates a reload that the app's end cuts off. The service is stopped before the restart, so
  // what is known afterwards can come only from what was saved.
  csgStore.state = 'LOADING_MORE';
  peopleStore.state = 'LOADING_MORE';
  stopService();
  const restarted = await restartApp();
  expect(restarted.peopleStore.isInitiallyLoaded).toBe(true);
  expect(restarted.csgStore.isInitiallyLoaded).toBe(true);
});

test('a waiting conversation shows the colleagues who have it open', async () => {
  const { csgConversationsStore, peopleStore, userStore } = await startWithTeam();
  await when(() => csgConversationsStore.renderedUnassignedConversations.length > 1);
  const [one, other] = csgConversationsStore.renderedUnassignedConversations;
  const previewing = () => [one!, other!].map((row) => row.peoplePreviewing.map(({ jid }) => jid));
  const { globalPresence } = userStore.person;
  // The user's own preview must not show: `peopleByPreview` leaves out the user, and the expected
  // rows below name the admin alone.
  globalPresence.previewCsgs.set(one!.id, true);
  const device = await signInElsewhere('admin@example.com');
  const { CSG } = await device.XMPP.getClient();
  const seen: unknown[] = [];
  // Records each state of the two rows as it appears, including those that pass between the steps.
  const stop = autorun(() => seen.push(previewing()));
  for (const open of [[one!], [other!], []]) {
    const preview_csgs = open.map(({ id }) => ({ id }));
    await CSG.setGlobalPresence({ to: admin, presence: 'available', active_csgs: [], preview_csgs });
    await when(() => previewing().flat().length === open.length);
  }
  stop();
  expect(peopleStore.getPersonByJid(admin).globalPresence.previewCsgs.size).toBe(0);
  // Order and repetitions are left open, since the rows may be computed more often than the steps
  // suggest.
  expect(seen).toEqual(
    expect.arrayContaining([
      [[], []],
      [[admin], []],
      [[], [admin]],
    ]),
  );
});

test("a colleague's new picture is asked for at once", async () => {
  const { imagesStore } = await startWithTeam();
  const reload = jest.spyOn(imagesStore, 'reloadAvatar');
  const { User } = await signInElsewhere('admin@example.com');
  // Drops reloads caused by the sign-in itself, so that the one expected call belongs to the
  // deleted picture.
  reload.mockClear();
  await User.deleteAvatar();
  await waitFor(() => expect(reload.mock.calls).toEqual([['admin']]));
});

test('a sign-out leaves nothing of the team, also when its answer comes late', async () => {
  const { peopleStore, userStore } = await startWithTeam();
  const { User } = await getCoreClient();
  const { getUserTeam } = User;
  jest.spyOn(User, 'getUserTeam').mockImplementationOnce(async (parts) => {
    const team = await getUserTeam(parts);
    // The sign-out happens after the service has answered but before the store gets the team, the
    // latest moment at which old data could still slip in.
    await userStore.logout();
    return team;
  });
  await expect(peopleStore.getPeople()).rejects.toMatchObject({ cancelled: true });
  // `getPeople` sets the state to ERROR unless `handleApiError` takes care of the error. A
  // cancelled load has to count as handled, or the signed-out store would end in ERROR.
  expect(peopleStore).toMatchObject({ people: [], state: 'NOT_LOADED' });
  expect(peopleStore.getPersonByJid(admin).isUnknown).toBe(true);
});

test("a customer of the user's inbox is online for as long as one of their devices is", async () => {
  const [invitee_email, address] = ['elsa@norr.example', 'c-norr@customers.kalvora.example'];
  const link = await inviteGuest({ invitee_email }, undefined, 'agent@example.com');
  const { InviteService } = await signInElsewhere('agent@example.com');
  const { token } = await InviteService.getConversationInviteInfo(link);
  const openDevice = async () => {
    const { CORE_ENV } = buildSettings;
    const { XMPP } = new CoreClient({ ...token, client_id: 'kalvora-ios', secret: '', CORE_ENV });
    const chat = await XMPP.getClient();
    // Listens before connecting, or the first presence could arrive unheard. The promise keeps the
    // first type alone; later ones don't change it.
    const presenceOfUser = new Promise((resolve) => chat.on('presence', ({ type }) => resolve(type)));
    await XMPP.connect();
    return { XMPP, chat, presenceOfUser };
  };

  // Online before the app starts, so the customer is met by a store that has yet to load its team
  // and inbox.
  const early = await openDevice();
  const { peopleStore, participantsStore, userStore } = await startWithTeam();
  const presence = () => participantsStore.getParticipantByJid(address)?.presenceStatus;
  await when(() => presence() === 'available');
  expect(await early.presenceOfUser).toBe('available');
  // The customer counts as online already, yet the second device has a full address of its own. It
  // is new to `presences` and gets the user's presence too.
  const late = await openDevice();
  expect(await late.presenceOfUser).toBe('available');
  // `presenceOfUser` is settled by now, so the change to away needs a fresh listener, set up
  // before the choice is sent.
  const nextPresence = new Promise((resolve) => late.chat.on('presence', ({ type }) => resolve(type)));
  await userStore.setPresenceStatus('away');
  expect(await nextPresence).toBe('away');

  await early.XMPP.disconnect();
  // The list goes from two addresses to one, and the customer stays online until it is empty.
  await when(() => peopleStore.getXmppPersonDataByJid(address).presences.length === 1);
  expect(presence()).toBe('available');
  await late.XMPP.disconnect();
  await when(() => presence() === 'unavailable');
});
