/*
 * Checks the groups against real stores, with only the service's client replaced. Before each test
 * five people with the ids '0' to '4' are set up, and the user is '2', Bob Lee. The helpers build
 * group records from the places of these people and load them through `getTeamCsg`, so that each
 * test runs the same path as the app: request, reading of the records, replacement of the map.
 */
import type { Group } from 'core-client';
import { StoredDocument } from '../../app/state/document';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { setStores } from '../../testing/stores';
import { PeopleStore } from '../team/PeopleStore';
import { Person } from '../team/Person';
import { UserStore } from '../user/UserStore';
import { CsgStore } from './CsgStore';

/**
 * Jest lifts `jest.mock` above the other statements and lets its factory use outer variables only
 * if their names start with "mock". The object is read when a client is asked for, by which time
 * it exists.
 */
const mockCsg = { getTeamCsgs: jest.fn() };
jest.mock('../../app/session/coreClient', () => ({
  getCoreClient: async () => ({
    Csg: mockCsg,
    Events: { on() {} },
    XMPP: { getClient: async () => ({ on() {} }) },
  }),
}));

let csgStore: CsgStore;
let userStore: UserStore;

beforeEach(() => {
  const peopleStore = new PeopleStore();
  // Two people are called Ann, so that a first name alone can be ambiguous.
  peopleStore.people = ['Ann Lee', 'Ann May', 'Bob Lee', 'Cy Ray', 'Di Fox'].map((name, place) => {
    const [firstName, lastName] = name.split(' ');
    return Object.assign(new Person(), { id: `${place}`, jid: `${place}@x`, firstName, lastName });
  });
  userStore = Object.assign(new UserStore(), { id: '2' });
  csgStore = new CsgStore();
  setStores({ peopleStore, userStore, csgStore });
});

/**
 * A place without a person, such as 9, gives '9@x', an address that the people store doesn't know.
 */
function group(id: string, members: number[], fields: Partial<Group> = {}): Group {
  return {
    csg_id: id,
    csg_jid: `csg.${id}@x`,
    member_list: members.map((place) => ({ user_jid: `${place}@x` })),
    ...fields,
  } as Group;
}

async function load(...groups: (Group | null)[]): Promise<void> {
  mockCsg.getTeamCsgs.mockResolvedValueOnce(groups);
  await csgStore.getTeamCsg('t');
}

test("the user's groups are those with the user among the known members", async () => {
  // The null record must be skipped without failing the others. In group b the places 1 and 2 are
  // known people, while 9 is left out.
  await load(group('a', [0, 1]), group('b', [1, 2, 9]), null, group('c', []));
  expect(csgStore.myCsgs.map(({ csgId }) => csgId)).toEqual(['b']);
  expect(csgStore.getPeopleInCsg({ csgId: 'b' }).map(({ name }) => name)).toEqual(['Ann May', 'Bob Lee']);
  StoreAwareModel.stores.peopleStore.people = [];
  expect(csgStore.myCsgs).toEqual([]);
});

// The limit is 3. With [0, 2, 3, 1] Ann May falls beyond it, yet she still makes "Ann" ambiguous,
// so Ann Lee gets her full name and 4 - 3 = 1 is left over.
test.each([
  [[2, 3, 4], 'Bob, Cy, Di'],
  [[0, 2, 3, 1], 'Ann Lee, Bob, Cy, 1 more'],
  [[], ''],
  [[9], '9@x'],
])('the members %j are listed as "%s"', async (members, names) => {
  await load(group('a', members));
  expect(csgStore.findCsgById('a')!.getMemberNames(3)).toBe(names);
});

test('a group is found by every form of its id', async () => {
  await load(group('ab12', []));
  for (const id of ['csg.ab12', 'csg.AB12', 'AB12']) {
    expect(csgStore.findCsgById(id)?.csgId).toBe('ab12');
  }
  expect(csgStore.findCsgById('csgab12')).toBeUndefined();
});

test('the group of the entire team is known after a restart too', async () => {
  await load(group('a', []), group('b', [], { default: true }));
  // A second document restores what the first one took, so only saved fields can reach the new
  // store.
  const { head, entries } = new StoredDocument().takeChanges(csgStore);
  const restored = new CsgStore();
  new StoredDocument().restore(restored, head, entries);
  expect(restored.myCsgWithEntireTeam?.csgId).toBe('b');
});

test('a failed or late download leaves the groups as they are', async () => {
  await load(group('a', []));
  mockCsg.getTeamCsgs.mockRejectedValueOnce(new Error('down'));
  await expect(csgStore.getTeamCsg('t')).rejects.toThrow('down');
  expect(csgStore).toMatchObject({ state: 'ERROR', isInitiallyLoaded: true });
  expect(csgStore.teamCsgsIds).toHaveLength(1);

  // The user changes and the store is reset while the request is under way. The late answer must
  // be rejected, and group b must not show up.
  mockCsg.getTeamCsgs.mockImplementationOnce(async () => {
    userStore.uniqueLocalId = 'second';
    csgStore.resetState();
    return [group('b', [])];
  });
  await expect(csgStore.getTeamCsg('t')).rejects.toMatchObject({ cancelled: true });
  expect(csgStore).toMatchObject({ state: 'NOT_LOADED', teamCsgsIds: [] });
});
