/*
 * Checks three things about a member of the team: what is read from the service's record, which
 * status follows from the presence stanzas, and what the user's own choice sends to the service.
 * Stanzas go into the member's presence record and the status is computed from it when it is read,
 * so the tests feed the record and then look at the member. The chat client is replaced by a mock,
 * and its recorded calls are the result of the last group of tests. Stores and the inactivity flag
 * are shared by all members, so they are set anew before each test.
 */
import type { GlobalPresence, Presence, TeamMember } from 'core-client';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { setStores } from '../../testing/stores';
import { inactivityTracker } from '../presence/inactivityTracker';
import type { PersonGlobalPresence } from '../presence/PersonGlobalPresence';
import { XmppPersonData } from '../presence/XmppPersonData';
import { PeopleStore } from './PeopleStore';
import { Person } from './Person';

/**
 * Jest lifts `jest.mock` above the imports and lets its factory use an outer variable only when
 * the name begins with "mock".
 */
const mockCSG = { getGlobalPresence: jest.fn(), setGlobalPresence: jest.fn() };
jest.mock('../../app/session/coreClient', () => ({
  // Read only when the client is asked for, by which time `mockCSG` has its value; read directly
  // in the factory, it could still be uninitialized.
  getChatClient: async () => ({ CSG: mockCSG }),
  // Never settles, so code that waits for the core client neither goes on nor fails during a test.
  getCoreClient: () => new Promise(() => {}),
}));

const me = 'me@chat.example';
const ann = 'ann@chat.example';

beforeEach(() => {
  // The tracker is one object for the whole module, and the test of the user's own status leaves
  // it at true.
  inactivityTracker.isInactive = false;
  // The user needs both the id and the jid here, because a member with a jid is compared by jid
  // and a placeholder without one by id. `save` just runs the request, so a refusal reaches the
  // caller unchanged.
  setStores({
    peopleStore: new PeopleStore(),
    userStore: { id: '1', jid: me, save: (request: () => unknown) => request() },
    imagesStore: { renewMember() {} },
  });
});

/**
 * The presence record is handed over, so `xmppData` never looks it up in the store, not even for
 * the user.
 */
function member(jid: string, record: Partial<TeamMember> = {}): Person {
  return Person.deserialize({ user_jid: jid, ...record } as TeamMember, new XmppPersonData(jid));
}

/**
 * The full address tells devices apart: two stanzas with the same `device` come from one device,
 * and the later one counts.
 */
function online(jid: string, device: string, show?: 'away'): Presence {
  return { from: { bare: jid, full: `${jid}/${device}` }, type: 'available', show };
}

test.each<[string, Partial<TeamMember>, string]>([
  ['both names', { user_fname: 'Ann', user_lname: 'Lee' }, 'Ann Lee'],
  ['one name', { user_lname: 'Lee' }, 'Lee'],
  ['none', { user_fname: '' }, ann],
])('a member with %s is called', (_, record, name) => {
  expect(member(ann, record).name).toBe(name);
});

// `isMe` compares ids with `===`, so a number left as it is would never equal the text id of the
// user.
test('an id that comes as a number is a text like all others', () => {
  expect(member(ann, { user_id: 7 as never }).avatar).toBe('7');
});

// A single record may come without a list around it. `[phones].flat()` makes a list of one from it
// and leaves a real list as it is; the null entry is dropped, so three entries give two phones.
test.each([
  ['no entries', 0],
  [undefined, 0],
  [{ phone_id: '1', phnum: '1' }, 1],
  [[{ phone_id: '1' }, null, { phone_id: '2' }], 2],
])('phones come as %j', (phones, count) => {
  expect(Person.deserializePhones(phones as never)).toHaveLength(count);
});

describe('a member is', () => {
  // Carries a chosen status and is no sign of a device: alone it leaves the member unavailable, as
  // the second row below shows.
  const chosen = { kalvora: {}, global_status: { type: 'available' } };

  // "Available" takes a chosen status of available and at least one device. A chosen "away"
  // therefore gives "unavailable", while "away" comes from a device: one such device is enough,
  // even beside an active one. In the last row the phone reports twice but leaves once, so a
  // repeated stanza must not be counted as a second device.
  test.each<[string, Partial<Presence>[]]>([
    ['unavailable', [online(ann, 'phone')]],
    ['unavailable', [chosen as Presence]],
    ['unavailable', [online(ann, 'phone'), { ...chosen, global_status: { type: 'away' } }]],
    ['available', [online(ann, 'phone'), chosen as Presence]],
    ['away', [online(ann, 'phone', 'away'), online(ann, 'desk'), chosen as Presence]],
    ['available', [online(ann, 'phone', 'away'), online(ann, 'phone'), chosen as Presence]],
    [
      'unavailable',
      [
        online(ann, 'phone'),
        online(ann, 'phone'),
        chosen as Presence,
        { ...online(ann, 'phone'), type: 'unavailable' },
      ],
    ],
  ])('%s after %j', (status, stanzas) => {
    const person = member(ann);
    for (const stanza of stanzas) {
      // The defaults give `chosen` the sender and type it lacks; the fields of the stanza itself
      // win.
      person.xmppData.setPresence({ ...online(ann, 'x'), ...stanza });
    }
    expect(person.presenceStatus).toBe(status);
  });

  test('there without a device when it is the user, who is away while the app is out of sight', () => {
    const person = member(me);
    // No stanza has come from any device, which would make another member unavailable.
    person.globalPresence.setStatus([], [], 'available');
    expect(person.presenceStatus).toBe('available');
    inactivityTracker.isInactive = true;
    expect(person.presenceStatus).toBe('away');
  });
});

describe('the user tells the service', () => {
  // The group without channels is remembered here but left out of what is sent, so the expected
  // messages name only `sales`.
  const known: GlobalPresence = {
    active_csgs: [
      { id: 'sales', channel_type: ['call', 'chat'] },
      { id: 'idle', channel_type: [] },
    ],
    preview_csgs: [{ id: 'former' }],
    presence: { type: 'available' },
  };
  const sales = known.active_csgs[0];
  const previews = known.preview_csgs;

  beforeEach(() => {
    mockCSG.getGlobalPresence.mockResolvedValue(known);
    // Drops the recorded calls and answers of the test before. The bare mock then returns
    // undefined, which counts as success when awaited.
    mockCSG.setGlobalPresence.mockReset();
  });

  test('the whole state, and believes a new status once the service has it', async () => {
    const person = member(me);
    await person.fetchGlobalPresence();
    // Fails the first request only. The new status is stored after the save, so the old one must
    // still be there.
    mockCSG.setGlobalPresence.mockRejectedValueOnce(new Error());
    await expect(person.updateGlobalPresence('away')).rejects.toThrow();
    expect(person.globalPresence.presence).toBe('available');

    await person.updateGlobalPresence('away');
    expect(person.globalPresence.presence).toBe('away');
    expect(person.globalPresence.activeCsgs.has('idle')).toBe(true);
    // The refused request was recorded too, so only the last call is compared.
    expect(mockCSG.setGlobalPresence).toHaveBeenLastCalledWith({
      to: me,
      active_csgs: [sales],
      preview_csgs: previews,
      presence: 'away',
    });
  });

  // Each row has a change, the status passed on and what differs from `known` in the message.
  // Deleting "former" from a list that isn't loaded leaves no trace, yet the previews must be sent
  // empty: without a status or a group, the empty list itself is the message. With the status
  // "away" the same empty list says nothing, and the loaded previews stay.
  test.each<[string, (presence: PersonGlobalPresence) => void, 'away' | undefined, object]>([
    [
      'opened a conversation',
      (presence) => presence.previewCsgs.set('new', true),
      undefined,
      { preview_csgs: [{ id: 'new' }] },
    ],
    ['left one', (presence) => presence.previewCsgs.delete('former'), undefined, { preview_csgs: [] }],
    ['chose a status', () => {}, 'away', { presence: 'away' }],
    [
      'joined a group',
      (presence) => {
        const support = presence.getPresenceByPartialCsgJid('support');
        support.chat = true;
        // The changed presence has to be put in the map, since only the groups found there are
        // carried over the load.
        presence.activeCsgs.set('support', support);
      },
      undefined,
      { active_csgs: [sales, { id: 'support', channel_type: ['chat'] }] },
    ],
  ])(
    'what it had chosen before too, having %s before that was loaded',
    async (_, change, status, changed) => {
      // A placeholder stands for the user until the team is loaded, another one for each look-up.
      const { peopleStore } = StoreAwareModel.stores;
      // The change is made through one placeholder and sent through the next. It survives because
      // both lead to the store's record of the user.
      change(peopleStore.getPersonById('1').globalPresence);
      await peopleStore.getPersonById('1').updateGlobalPresence(status);
      expect(mockCSG.setGlobalPresence).toHaveBeenCalledWith({
        to: me,
        active_csgs: [sales],
        preview_csgs: previews,
        presence: 'available',
        ...changed,
      });
    },
  );
});
