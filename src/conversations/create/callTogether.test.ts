import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { Contact } from '../../people/contacts/Contact';
import { ContactPhoneNumber } from '../../people/contacts/ContactPhoneNumber';
import { Participant } from '../../people/customers/Participant';
import { Person } from '../../people/team/Person';
import { ANN, BEN, outgoing, raise, service, settle, startCalls } from '../../testing/steeredCalls';
import { callTogether } from './callTogether';

// Jest moves this call above the imports, so the factory has to load its module with `require`
// instead of using an imported name.
jest.mock('../../app/session/coreClient', () => require('../../testing/steeredCalls').coreClient);

test('all who can be reached are called, and those with a chat address become members of the group', async () => {
  const colleague = Object.assign(new Person(), { jid: ANN });
  const customer = Object.assign(new Participant(), { jid: BEN });
  const store = await startCalls({
    conversationPeopleStore: { getConversationPersonByJid: () => colleague },
    peopleStore: { availableParticipants: new Set() },
  });
  const { conversationsStore, userStore } = StoreAwareModel.stores;
  const initOutgoingGroupConversation = jest.fn(async () => ({ id: 'g1' }) as never);
  Object.assign(conversationsStore, { initOutgoingGroupConversation });
  Object.assign(userStore, { id: 'u1' });
  service.startGroupCall.mockResolvedValue({ sip_token: 'CR1' });

  // `known` resolves to the colleague through the people store, `withNumber` has only a phone
  // number, and the last, empty contact has neither.
  const known = Object.assign(new Contact(), { userJid: ANN });
  const phone = Object.assign(new ContactPhoneNumber(), { number: '+461', normalizedNumber: '+461' });
  const withNumber = Object.assign(new Contact(), { phones: [phone] });
  const call = await callTogether([colleague, customer, known, withNumber, new Contact()]);
  await settle();

  raise('jingle:accepted', outgoing[0]!);
  await settle();
  // Five people give three members, with the colleague in twice: duplicates are kept. The request
  // below has four participants, since the phone number joins the call but not the group.
  expect(initOutgoingGroupConversation).toHaveBeenCalledWith([colleague, customer, colleague]);
  expect(service.startGroupCall).toHaveBeenCalledWith({
    userid: 'u1',
    conversationid: 'g1',
    participant: [
      { participant_type: 'user jid', participantid: ANN },
      { participant_type: 'participant jid', participantid: BEN },
      { participant_type: 'user jid', participantid: ANN },
      { participant_type: 'phone number', participantid: '+461' },
    ],
  });
  expect(call?.groupConversationId).toBe('g1');
  store.endAllCalls();
});
