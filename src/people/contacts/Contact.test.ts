/*
 * Checks a contact on its own: how it is read from an address book entry or a service record, what
 * is sent to the service, which changes count, whom an invitation reaches and what a search finds.
 * Before each test setStores puts in a bare userStore and a mocked inviteStore, so that the
 * getters and invite() run without the app. entry() fills in the lists that a phone's entry has to
 * have, and reachable() builds a contact from nothing but addresses and numbers.
 */
import type { ContactRecord } from 'core-client';
import { fill } from '../../app/state/model';
import type { PhoneContact } from '../../platform/contacts/phoneContacts';
import { sampleContact } from '../../platform/contacts/sampleContacts';
import { setStores } from '../../testing/stores';
import { Contact } from './Contact';
import { ContactsStore } from './ContactsStore';
import { INVITE_STATES } from './contactConstants';
import { readPhoneContact } from './readPhoneContact';

const sendInvite = jest.fn();

beforeEach(() => {
  sendInvite.mockReset();
  // The capital in the domain matters: a colleague at acme.EXAMPLE is found only because both
  // domains are put in lower case before they are compared.
  setStores({ userStore: { email: 'me@Acme.example' }, inviteStore: { sendInvite } });
});

function entry(fields: Partial<PhoneContact>): PhoneContact {
  return {
    identifier: '7',
    phoneNumbers: [],
    emailAddresses: [],
    urlAddresses: [],
    postalAddresses: [],
    ...fields,
  };
}

const reachable = (emails: string[], phones: string[] = []) =>
  Contact.deserializeRawContact(
    entry({
      emailAddresses: emails.map((value) => ({ value })),
      phoneNumbers: phones.map((value) => ({ value })),
    }),
  );

test('an entry of the address book goes to the service without doubles, its labels in words', () => {
  const contact = Contact.deserializeRawContact(
    entry({
      displayName: 'Ann',
      phoneNumbers: [
        { label: 'mobile', value: '+46 (70) 123' },
        { label: 'home', value: '4670123' },
        { label: 'OTHER', value: '4670-123' },
        { label: 'Boat', value: '5' },
        { value: '6' },
        { label: 'work', value: '' },
      ],
      emailAddresses: [
        { label: 'mobile', value: 'ann@a.example' },
        { label: 'work', value: ' ann@a.example' },
        { label: 'work', value: 'Ann@a.example' },
      ],
      urlAddresses: [
        { label: 'blog', value: 'blog.example' },
        { label: 'homepage', value: 'ann.example' },
      ],
      postalAddresses: [
        { label: 'home', value: { city: 'Lund', postalCode: '22' } },
        { label: 'Cabin', value: {} },
      ],
    }),
  );
  const nowhere = { street: '', postal_code: '', city: '', state: '', country: '' };
  expect(contact.serializeToSync()).toEqual({
    mobile_contact_id: '7',
    name: 'Ann',
    company_name: '',
    homepage: 'ann.example',
    birth_date: '',
    phone_numbers: [
      { phone_number: '+46 (70) 123', type: { value: 'CELLPHONE', label: 'mobile' } },
      { phone_number: '4670-123', type: { value: 'OTHER', label: 'other' } },
      { phone_number: '5', type: { value: 'OTHER', label: 'Boat' } },
      { phone_number: '6', type: { value: 'OTHER', label: '' } },
    ],
    email_addresses: [
      { email_address: 'ann@a.example', type: { value: 'PRIVATE', label: 'private' } },
      { email_address: 'Ann@a.example', type: { value: 'WORK', label: 'work' } },
    ],
    addresses: [
      { ...nowhere, city: 'Lund', postal_code: '22', type: { value: 'HOME', label: '' } },
      { ...nowhere, type: { value: 'OTHER', label: 'Cabin' } },
    ],
  });
});

test('only a change in what the service is told counts as one', () => {
  const before = sampleContact(0);
  const [phone, work] = before.phoneNumbers;
  const contact = Contact.deserializeRawContact(before);
  // The service finds out the normalized number and serialize() leaves it out, so having one must
  // not make the contact look changed.
  contact.phones[0]!.normalizedNumber = '+46701000000';
  const isEqual = (changes: Partial<PhoneContact>) =>
    contact.isEqualToSync(readPhoneContact({ ...before, ...changes }));

  expect(isEqual({ lookupKey: 'new', thumbnailImageData: 'new' })).toBe(true);
  expect(isEqual({ displayName: 'New' })).toBe(false);
  expect(isEqual({ phoneNumbers: [phone!] })).toBe(false);
  // The number is the same here; another label is enough to need an upload.
  expect(isEqual({ phoneNumbers: [phone!, { ...work!, label: 'home' }] })).toBe(false);
  expect(isEqual({ emailAddresses: [{ label: 'work', value: 'new@a.example' }] })).toBe(false);
  expect(isEqual({ postalAddresses: [{ label: 'home', value: { city: 'Lund' } }] })).toBe(false);
});

// The name is split at blanks and empty pieces are dropped, so '  Ann ' gives one name. The last
// name is what follows by place, not by text, so the second 'Ali' stays in it.
test.each([
  ['Ali Hassan Ali', 'Ali', 'Hassan Ali'],
  ['  Ann ', 'Ann', ''],
  ['', undefined, ''],
])('"%s" is invited by the names %s and %s', (name, firstName, lastName) => {
  expect(Object.assign(new Contact(), { name })).toMatchObject({ firstName, lastName });
});

// A colleague's address goes before the first address, and an address goes before a number. With
// neither, data is undefined, at which invite() returns without a request.
test.each([
  [['a@b.example', 'a@acme.EXAMPLE'], ['1'], { type: 'email', data: 'a@acme.EXAMPLE' }],
  [['a@b.example'], ['1'], { type: 'email', data: 'a@b.example' }],
  [[], ['1', '2'], { type: 'sms', data: '1' }],
  [[], [], { type: 'sms', data: undefined }],
])('with %j and %j the invitation goes by %j', (emails, phones, expected) => {
  expect(reachable(emails, phones).dataToInvite).toEqual(expected);
});

test.each([
  [' ANN ', true],
  ['ann@b', true],
  ['70-1', true],
  ['b.example', true],
  ['ANN@B', true],
  ['+070', true],
  ['07012', true],
  ['+', false],
  ['', true],
])('a search for "%s" finds the contact: %s', (text, isFound) => {
  const contact = reachable(['Ann@b.example'], ['+(0)70-123']);
  contact.name = '+Ann@';
  expect(new ContactsStore().filterContacts([contact], text)).toEqual(isFound ? [contact] : []);
});

test('an invitation that fails can be sent again', async () => {
  const contact = reachable(['a@b.example']);
  sendInvite.mockRejectedValueOnce({ message: 'Out of order' });
  // Not awaited yet: invite() sets INVITING before its first await, so the status can be seen at
  // once.
  const invitation = contact.invite();
  expect(contact.inviteStatus).toBe(INVITE_STATES.INVITING);
  await expect(invitation).rejects.toEqual({ message: 'Out of order' });
  expect(contact.inviteStatus).toBe(INVITE_STATES.NOT_INVITED);
  await contact.invite();
  expect(contact.inviteStatus).toBe(INVITE_STATES.INVITED);
  expect(sendInvite).toHaveBeenLastCalledWith(['a@b.example'], 'email');

  await reachable([]).invite();
  expect(sendInvite).toHaveBeenCalledTimes(2);
});

test('an invitation that the end of the app has cut off can be sent again', () => {
  const store = new ContactsStore();
  // recoverState() takes INVITING back, because the request that would have settled it ended with
  // the app. INVITED is final and stays.
  fill(store, { contacts: [{ inviteStatus: 'INVITING' }, { inviteStatus: 'INVITED' }] });
  expect(store.contacts.map(({ inviteStatus }) => inviteStatus)).toEqual(['NOT_INVITED', 'INVITED']);
});

test('a record of the service can lack anything', () => {
  // The null among the numbers is dropped, and fields that are missing become null, an empty text
  // or an empty list.
  const record = { contact_id: '1', phone_numbers: [null, { phone_number: '5' }] };
  const contact = Contact.deserializeApiContact(record as unknown as ContactRecord);
  expect(contact).toMatchObject({ id: '1', name: '', userId: null, emails: [], conversationIds: [] });
  expect(contact.phones.map(({ number }) => number)).toEqual(['5']);
});
