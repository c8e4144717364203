import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { Contact } from '../people/contacts/Contact';
import { Person } from '../people/team/Person';
import { InviteStore } from './InviteStore';

const mockInviteService = { sendConversationInvite: jest.fn() };
jest.mock('../app/session/coreClient', () => ({
  getCoreClient: async () => ({ InviteService: mockInviteService }),
}));

const loaded = jest.fn(async () => {});

beforeEach(() => {
  jest.clearAllMocks();
  StoreAwareModel.stores = {
    userStore: { email: 'me@acme.example', throwIfOtherUser() {} },
    peopleStore: { existingPeopleJids: ['ann@chat'] },
    contactsStore: { getContactByMobileId: () => undefined },
    conversationPeopleStore: {
      getConversationPeopleDetailsByJid: loaded,
      getConversationPersonByJid: () => ({ isUnknown: true }),
    },
  } as never;
});

const person = (jid: string, email: string | null = null) => Object.assign(new Person(), { jid, email });
const contact = (name: string) => Object.assign(new Contact(), { name, phones: [{ number: `+${name}` }] });

test('contacts get the addresses that their invitations bring, and failures come back', async () => {
  const [cleo, dan, eve] = [contact('cleo'), contact('dan'), contact('eve')];
  mockInviteService.sendConversationInvite.mockResolvedValue([
    { status: 'sent', invitee_jid: 'cleo@customers', invite_type: 'PARTICIPANT' },
    { status: 'failed', message: 'No such number' },
    { status: 'sent', invitee_jid: 'eve@chat', invite_type: 'USER' },
  ]);
  const people = [person('ben@chat'), cleo, dan, eve];
  expect(await new InviteStore().inviteToConversation({ people })).toEqual([dan]);
  expect(cleo).toMatchObject({ participantJid: 'cleo@customers', userJid: null });
  expect(eve.userJid).toBe('eve@chat');
  expect(loaded.mock.calls).toEqual([[['ben@chat']], [['cleo@customers', 'eve@chat']]]);
  expect(mockInviteService.sendConversationInvite.mock.calls[0][0].invitee_list[0]).toMatchObject({
    first_name: 'cleo',
    invitee_mobile: '+cleo',
  });
});

test('teammates are left out of a group invitation where they are added anyway', async () => {
  const people = [person('ann@chat', 'ann@acme.example')];
  const invitation = { people, groupConversationJid: 'g@rooms', excludeTeammates: true };
  expect(await new InviteStore().inviteToConversation(invitation)).toEqual([]);
  expect(mockInviteService.sendConversationInvite).not.toHaveBeenCalled();
});
