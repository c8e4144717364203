/*
 * Checks whom the store invites to a conversation, what it sends to the service and what it does
 * with the answers. The service and the other stores are replaced by small stubs, while contacts
 * and people are real instances, since the store tells contacts apart by their class.
 */
import { Contact } from '../people/contacts/Contact';
import { Person } from '../people/team/Person';
import { setStores } from '../testing/stores';
import { InviteStore } from './InviteStore';

const mockInviteService = { sendConversationInvite: jest.fn() };
jest.mock('../app/session/coreClient', () => ({
  // Jest moves this mock above the imports. That works because the service is read when the
  // function is called, by which time the constant has its value.
  getCoreClient: async () => ({ InviteService: mockInviteService }),
}));

const loaded = jest.fn(async () => {});

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations, so `loaded` still returns a promise
  // in the next test.
  jest.clearAllMocks();
  setStores({
    userStore: { email: 'me@acme.example', throwIfOtherUser() {} },
    peopleStore: { existingPeopleJids: ['ann@chat'] },
    contactsStore: { findOriginal: () => undefined },
    conversationPeopleStore: {
      getConversationPeopleDetailsByJid: loaded,
      getConversationPersonByJid: () => ({ isUnknown: true }),
    },
  });
});

const person = (jid: string, email: string | null = null) => Object.assign(new Person(), { jid, email });
const contact = (name: string) => Object.assign(new Contact(), { name, phones: [{ number: `+${name}` }] });

test('invited contacts get their chat addresses, and failed ones are returned', async () => {
  const [cleo, dan, eve] = [contact('cleo'), contact('dan'), contact('eve')];
  // The answers match the contacts by position: the second one, a failure, belongs to dan. There
  // is none for ben, who has neither mail nor number and is therefore not sent.
  mockInviteService.sendConversationInvite.mockResolvedValue([
    { status: 'sent', invitee_jid: 'cleo@customers', invite_type: 'PARTICIPANT' },
    { status: 'failed', message: 'No such number' },
    { status: 'sent', invitee_jid: 'eve@chat', invite_type: 'USER' },
  ]);
  const people = [person('ben@chat'), cleo, dan, eve];
  expect(await new InviteStore().inviteToConversation({ people })).toEqual([dan]);
  expect(cleo).toMatchObject({ participantJid: 'cleo@customers', userJid: null });
  expect(eve.userJid).toBe('eve@chat');
  // The first call loads ben, who could not be invited, and the second the addresses from the
  // answers. The failed answer adds none.
  expect(loaded.mock.calls).toEqual([[['ben@chat']], [['cleo@customers', 'eve@chat']]]);
  // Typed entries have no name, which must arrive as empty texts, and the number is passed on with
  // its spaces.
  const typed = [{ phone: '070 174 01 23' }, { email: 'fay@acme.example' }];
  await new InviteStore().inviteToConversation({
    people: typed.map(Contact.deserializeManuallyEnteredContact),
  });
  // Joins the lists of both requests, three contacts and then two typed entries, into one list of
  // five.
  const invited = mockInviteService.sendConversationInvite.mock.calls.flatMap(
    ([{ invitee_list }]) => invitee_list,
  );
  expect(invited).toMatchObject([
    { first_name: 'cleo', invitee_mobile: '+cleo' },
    { first_name: 'dan' },
    { first_name: 'eve' },
    { first_name: '', last_name: '', invitee_mobile: '070 174 01 23' },
    { first_name: '', last_name: '', invitee_email: 'fay@acme.example' },
  ]);
});

test('teammates are not invited to a group to which they are added anyway', async () => {
  // With her mail address ann could be invited, so it is just her place among the existing people
  // that prevents the request.
  const people = [person('ann@chat', 'ann@acme.example')];
  const invitation = { people, groupConversationJid: 'g@rooms', excludeTeammates: true };
  expect(await new InviteStore().inviteToConversation(invitation)).toEqual([]);
  expect(mockInviteService.sendConversationInvite).not.toHaveBeenCalled();
});
