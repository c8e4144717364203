import type { Customer, ShortPerson } from 'core-client';
import { ChatHosts } from '../app/addresses/chatHosts';
import { PHONE_AVATAR_SRC } from '../app/appConstants';
import { createCustomError } from '../app/errors/apiErrors';
import { StoredDocument } from '../app/state/document';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { setStores } from '../testing/stores';
import { ConversationPeopleStore } from './ConversationPeopleStore';
import { Contact } from './contacts/Contact';
import { ContactPhoneNumber } from './contacts/ContactPhoneNumber';
import { ParticipantsStore } from './customers/ParticipantsStore';
import { LimitedParticipant } from './members/LimitedParticipant';
import { LimitedUser } from './members/LimitedUser';
import { PhoneNumberPerson } from './members/PhoneNumberPerson';
import { PeopleStore } from './team/PeopleStore';
import { Person } from './team/Person';

/**
 * The names have to begin with `mock`: Jest moves `jest.mock` above the imports and lets its
 * factory refer to no other outer variables. They are read only when `getCoreClient` is called,
 * after they have been set.
 */
const mockUser = { getLimitedConversationPeople: jest.fn(), findUser: jest.fn() };
const mockCsg = { getParticipantDetailsByJid: jest.fn() };
jest.mock('../app/session/coreClient', () => ({
  getCoreClient: async () => ({
    User: mockUser,
    Csg: mockCsg,
    Events: { on() {} },
    XMPP: { getClient: async () => ({ on() {} }) },
  }),
}));

const ann = `ann@${ChatHosts.ONE_TO_ONE_HOST}`;
/**
 * Has the same host as Ann but is in no store, so only a short record can give a name.
 */
const stranger = `stranger@${ChatHosts.ONE_TO_ONE_HOST}`;
const customer = 'c1@customers.example';
const gone = 'gone@customers.example';
const number = (digits: string) => `${digits}@number.example`;

interface Chat {
  mergeViewId?: string;
  setTempMergeViewId(id: string): void;
}

let store: ConversationPeopleStore;
let contacts: Contact[];
let conversations: Record<string, Chat>;

beforeEach(() => {
  // Removes the implementations along with the recorded calls, so each answer has to be set again
  // below.
  jest.resetAllMocks();
  // Leaves out `gone`, as for an address of which there is no record.
  mockUser.getLimitedConversationPeople.mockImplementation(async (jids: string[]) =>
    jids
      .filter((jid) => jid !== gone)
      .map((jid) => ({ jid, type: 'USER', first_name: 'Short' }) as ShortPerson),
  );
  mockUser.findUser.mockResolvedValue([]);
  // Rejects everybody but the one customer. The store has to go on after that and ask for short
  // records of the rest.
  mockCsg.getParticipantDetailsByJid.mockImplementation(async (jid: string) => {
    if (jid !== customer) {
      throw new Error('no customer');
    }
    return { participant_id: 'c1', participant_jid: jid, first_name: 'Cy' } as Customer;
  });
  contacts = [];
  conversations = {};
  store = new ConversationPeopleStore();
  const peopleStore = new PeopleStore();
  peopleStore.people = [Object.assign(new Person(), { jid: ann, firstName: 'Ann' })];
  setStores({
    peopleStore,
    participantsStore: new ParticipantsStore(),
    conversationPeopleStore: store,
    userStore: {
      ask: (request: (client: object) => unknown) => request({ Csg: mockCsg, User: mockUser }),
      // Nobody signs out unless a test replaces this.
      throwIfOtherUser() {},
    },
    imagesStore: { getAvatar: () => ({}), makeAvatar() {} },
    contactsStore: {
      searchContacts: async () => contacts,
      // A getter, so that a list assigned later in a test is seen; a plain property would keep the
      // empty one.
      get contacts() {
        return contacts;
      },
    },
    conversationsStore: { getConversationByJid: (jid: string) => conversations[jid] },
  });
});

function contact(id: string, phone: string, userJid: string | null = null): Contact {
  const phones = [Object.assign(new ContactPhoneNumber(), { number: phone })];
  return Object.assign(new Contact(), { id, name: `Contact ${id}`, phones, userJid });
}

test('unknown people are loaded in one request, and only once', async () => {
  const everybody = [ann, customer, stranger, gone, number('+461')];
  // Nothing is loaded yet, so a placeholder named after the address is returned.
  expect(store.getConversationPersonByJid(customer)).toMatchObject({ isUnknown: true, name: customer });

  await store.getConversationPeopleDetailsByJid(everybody);
  const found = everybody.map((jid) => store.getConversationPersonByJid(jid));
  // One result from each source: the team, the customers, the short records, none at all, and the
  // bare number.
  expect(found.map(({ name }) => name)).toEqual(['Ann', 'Cy', 'Short', gone, '+461']);
  expect(found[2]).toBeInstanceOf(LimitedUser);
  expect(mockUser.getLimitedConversationPeople).toHaveBeenCalledTimes(1);

  // `gone` is left out because it is still unknown and would be requested again.
  await store.getConversationPeopleDetailsByJid(everybody.filter((jid) => jid !== gone));
  expect(mockUser.getLimitedConversationPeople).toHaveBeenCalledTimes(1);
  // The three are the customer, the stranger and `gone`, all from the first call; Ann was known,
  // and the number is looked up by other means.
  expect(mockCsg.getParticipantDetailsByJid).toHaveBeenCalledTimes(3);
  expect(mockUser.findUser).toHaveBeenCalledTimes(1);
});

test('a number gets the contact who has it, else the user who has it', async () => {
  // Numbers are compared without punctuation: "(46) 1" belongs to +461, as "46-2" in the answer
  // below does to +462.
  contacts = [contact('1', '999'), contact('2', '(46) 1')];
  mockUser.findUser.mockResolvedValue([{ phone: '46-2', user_jid: stranger }]);
  await store.getConversationPeopleDetailsByJid([number('+461'), number('+462'), number('anonymous')]);

  // +461 has a contact already, and "anonymous" is no number, so one is left to ask about.
  expect(mockUser.findUser).toHaveBeenCalledWith({ phone: ['+462'] });
  expect(store.phoneNumbers.map(({ name }) => name)).toEqual(['Contact 2', 'Short', 'anonymous']);
  expect(store.phoneNumbers.map(({ avatar }) => avatar)).toEqual([null, stranger, PHONE_AVATAR_SRC]);

  // Contact 2 gives up +461, which falls back to its bare number, while +462 gains a contact. The
  // checks follow without an `await`, so the matching has to be done when the call returns.
  contacts = [contact('2', '+46 5'), contact('3', '+462')];
  store.onContactsSynchronized();
  expect(store.getPhoneNumberByJid(number('+461'))).toMatchObject({ relatedContact: null, name: '+461' });
  expect(store.getPhoneNumberByJid(number('+462'))).toMatchObject({ relatedContact: contacts[1] });
});

test('after a sign-out the remaining requests are not sent', async () => {
  const { contactsStore, userStore } = StoreAwareModel.stores;
  Object.assign(contactsStore, {
    searchContacts: async () => {
      // The user changes while the address book is being searched, after the store has noted whose
      // session it is.
      userStore.uniqueLocalId = 'next user';
      return [];
    },
  });
  // At the start `uniqueLocalId` is undefined, so the noted session differs from "next user" and
  // the check throws.
  userStore.throwIfOtherUser = (session) => {
    if (session !== userStore.uniqueLocalId) {
      throw createCustomError({ cancelled: true });
    }
  };
  await expect(store.getConversationPeopleDetailsByJid([number('+461'), customer])).rejects.toThrow();
  expect(mockUser.findUser).not.toHaveBeenCalled();
  expect(mockCsg.getParticipantDetailsByJid).not.toHaveBeenCalled();
});

test("a number's conversation is shown as one with the chat of the person who has it", async () => {
  const chat = (mergeViewId?: string): Chat => ({
    mergeViewId,
    setTempMergeViewId(id) {
      this.mergeViewId = id;
    },
  });
  conversations = {
    [number('+461')]: chat(),
    [ann]: chat(),
    [number('+462')]: chat(),
    [stranger]: chat('served'),
  };
  // The contacts link each number to a user's address, and through it to that user's chat.
  contacts = [contact('1', '+461', ann), contact('2', '+462', stranger)];
  await store.addPhoneNumbers([number('+461'), number('+462')]);
  // Neither chat had an id, so both get the same new one.
  expect(conversations[ann]!.mergeViewId).toBeTruthy();
  expect(conversations[number('+461')]!.mergeViewId).toBe(conversations[ann]!.mergeViewId);
  // The stranger's chat had an id, and the number's chat takes it over.
  expect(conversations[number('+462')]!.mergeViewId).toBe('served');
});

test('saved people are restored with their kinds', () => {
  const person = new PhoneNumberPerson(number('+461'));
  // This contact is not put into `contacts`, so after restoring its name can come only from what
  // was saved with the number.
  person.relatedContact = contact('1', '+461');
  store.phoneNumbers = [person];
  store.limitedConversationPeople = [
    LimitedUser.deserialize({ jid: stranger, company: 'Northwind' } as ShortPerson),
    LimitedParticipant.deserialize({ jid: customer, phones: ['1'], emails: ['a@b', ''] } as ShortPerson),
  ];
  const { head, entries } = new StoredDocument().takeChanges(store);
  // A fresh store, so that everything found in it has come through the document.
  const restored = new ConversationPeopleStore();
  new StoredDocument().restore(restored, head, entries);

  const [user, participant] = restored.limitedConversationPeople;
  expect(user).toBeInstanceOf(LimitedUser);
  expect(user).toMatchObject({ type: 'LIMITED_USER', companyName: 'Northwind', avatar: stranger });
  expect(participant).toBeInstanceOf(LimitedParticipant);
  // Without a first or last name the phone number serves as the name, ahead of the email address.
  expect(participant).toMatchObject({ type: 'LIMITED_PARTICIPANT', name: '1', avatar: customer });
  expect(restored.phoneNumbers[0]).toMatchObject({ name: 'Contact 1', phoneNumber: '+461' });
});
