/*
 * Exercises Participant against small fake stores, which setStores puts in place before each test;
 * userStore.ask hands a request a client that holds only the mocked Csg calls. Customers are built
 * through Participant.deserialize, so naming, calling and saving are all tested from the service's
 * record shape. The mocks are shared by the whole module, so a test that counts calls or replaces
 * an answer has to mind the others.
 */
import type { Customer } from 'core-client';
import { PHONE_AVATAR_SRC } from '../../app/appConstants';
import { setStores } from '../../testing/stores';
import { Participant } from './Participant';

const Csg = { getParticipantDetails: jest.fn(), saveParticipantDetails: jest.fn() };

const availableParticipants = new Set<string>();
/**
 * Returns undefined unless a test says otherwise, so saveProfile falls back to the participant it
 * was called on.
 */
const participantsStore = { getParticipantById: jest.fn() };
type Request = (client: { Csg: typeof Csg }) => Promise<unknown>;
const userStore = { ask: jest.fn() };
/**
 * No company is ever known here, so loadCompanyIfNeeded takes the path on which a failed load is
 * an error.
 */
const companiesStore = { getCompanyById: () => undefined, loadCompany: jest.fn() };

beforeEach(() => {
  availableParticipants.clear();
  // Set anew before each test, which also undoes the signed-out answer that one test puts in its
  // place.
  userStore.ask.mockImplementation((request: Request) => request({ Csg }));
  setStores({
    peopleStore: { availableParticipants },
    imagesStore: { makeAvatar: () => {} },
    participantsStore,
    userStore,
    companiesStore,
  });
});

const phone = (number: string) => ({ number, label: 'work', verified: true });
const email = (email_address: string) => ({ email_address, label: '', verified: false });
const social = { facebook_url: 'fb.example/ann', twitter_url: '', instagram_url: '', linkedin_url: '' };
const address = { address_line_1: '', address_line_2: '', city: 'Berlin', country: 'Germany', pincode: '' };

function customer(record: object): Participant {
  return Participant.deserialize({ participant_id: '1', participant_jid: 'c@x', ...record } as Customer);
}

// Several rows also carry a weaker source that must lose: the full name beats a phone, a phone
// beats an email, an email beats an address and a city beats a country. Null and empty entries are
// dropped on reading, so '+46 1' becomes the first phone.
test.each([
  ['FULL_NAME', 'Ann Lee', { first_name: 'Ann', last_name: 'Lee', profile: { phones: [phone('1')] } }],
  ['FIRST_NAME', 'Ann', { first_name: 'Ann', last_name: '' }],
  ['LAST_NAME', 'Lee', { first_name: '', last_name: 'Lee' }],
  [
    'PHONE_NUMBER',
    '+46 1',
    { profile: { phones: [null, phone(''), phone('+46 1')], email: [email('a@b')] } },
  ],
  ['EMAIL', 'a@b', { profile: { email: [email(''), email('a@b')] }, address }],
  ['ADDRESS_CITY', 'Berlin lead', { address }],
  ['ADDRESS_COUNTRY', 'Germany lead', { address: { country: 'Germany' } }],
  ['DEFAULT', 'Lead', {}],
])('a customer is called by %s: %s', (type, name, record) => {
  const participant = customer(record);
  expect(participant.participantNameType).toEqual({ type, value: name });
  expect(participant.avatar).toBe(type === 'PHONE_NUMBER' ? PHONE_AVATAR_SRC : 'c@x');
});

test('a customer can be called who is online or has a number', () => {
  const participant = customer({});
  expect(participant.canBeCalled).toBe(false);
  availableParticipants.add('c@x');
  expect(participant).toMatchObject({ presenceStatus: 'available', canBeCalled: true });
  // This jid is not in availableParticipants, so the number alone makes the call possible.
  expect(customer({ participant_jid: 'd@x', profile: { phones: [phone('1')] } }).canBeCalled).toBe(true);
});

test('a saved copy changes the customer, and keeps what a colleague has changed meanwhile', async () => {
  const record = {
    first_name: 'Ann',
    title: 'Buyer',
    profile: { email: [email('a@b')], phones: [phone('1')], social },
    address,
  };
  const participant = customer(record);
  const newAddress = { ...address, pincode: '10115' };
  // Plays a colleague's edit: the service now has a last name and a postcode that participant has
  // not seen.
  Csg.getParticipantDetails.mockResolvedValue({ ...record, last_name: 'Lee', address: newAddress });
  const edited = participant.cloneForEditProfile();
  edited.firstName = 'Anna';
  // Adds nothing, since the address is there already. The two empty entries below do join the
  // form, but are left out when it is serialized.
  edited.addEmail('a@b');
  edited.addEmail('');
  edited.addPhone('');
  edited.phones[0]!.setNumber('2');

  // The first save fails after the merge and before the details are taken over, so participant
  // must keep 'Ann' and its own phone '1'.
  Csg.saveParticipantDetails.mockRejectedValueOnce(new Error());
  await expect(participant.saveProfile(edited)).rejects.toThrow();
  expect(participant).toMatchObject({ name: 'Ann', uploadProfileStatus: 'pending' });
  expect(participant.phones[0]!.number).toBe('1');

  await participant.saveProfile(edited);
  expect(Csg.saveParticipantDetails).toHaveBeenLastCalledWith(
    expect.objectContaining({
      participant_id: '1',
      first_name: 'Anna',
      last_name: 'Lee',
      profile: { email: [email('a@b')], phones: [phone('2')], social },
      address: newAddress,
    }),
  );
  expect(participant).toMatchObject({ name: 'Anna Lee', title: 'Buyer', jid: 'c@x' });
  expect(participant.emails.map((entry) => entry.email)).toEqual(['a@b']);
  expect(participant.phones.map(({ number }) => number)).toEqual(['2']);

  const loadedAnew = customer({ first_name: 'Ann' });
  // Answers the lookup that saveProfile makes after saving, so the merged details go to this
  // object. Its last name 'Lee' comes from the latest record.
  participantsStore.getParticipantById.mockReturnValueOnce(loadedAnew);
  await participant.saveProfile(Object.assign(participant.cloneForEditProfile(), { firstName: 'Anne' }));
  expect(loadedAnew.name).toBe('Anne Lee');
});

test('after a sign-out a customer is not saved in the name of the next user', async () => {
  // The last expectation looks at the calls, and the test above has made some.
  Csg.saveParticipantDetails.mockClear();
  Csg.getParticipantDetails.mockResolvedValue({});
  userStore.ask.mockImplementation(async (request: Request) => {
    // The record is fetched, but ask still rejects, so saveProfile stops before its second ask.
    await request({ Csg });
    throw new Error('signed out');
  });
  const participant = customer({});
  await expect(participant.saveProfile(participant.cloneForEditProfile())).rejects.toThrow('signed out');
  expect(Csg.saveParticipantDetails).not.toHaveBeenCalled();
});

test('a company that fails to load ends in the error state', async () => {
  const participant = customer({ participantcompany_id: '9' });
  companiesStore.loadCompany.mockRejectedValueOnce(new Error('gone'));
  await expect(participant.loadCompanyIfNeeded()).rejects.toThrow('gone');
  expect(participant.extraDataLoadState).toBe('ERROR');
});
