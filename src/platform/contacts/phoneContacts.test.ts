import { Contact, type ContactField } from 'expo-contacts';

jest.mock('expo-contacts', () => ({ Contact: { getAllDetails: jest.fn() }, ContactField: {} }));
const { phoneContacts } = jest.requireActual<typeof import('./phoneContacts')>('./phoneContacts');

const details = {
  id: '7',
  fullName: 'Astrid Berg',
  company: null,
  thumbnail: null,
  birthday: { month: 5, day: 7 },
  phones: [
    { id: '1', label: 'faxWork', number: '+46 8 123' },
    { id: '2', label: 'mobile', number: '+46 70 123' },
  ],
  emails: [{ id: '3', label: 'home', address: 'astrid@example.com' }],
  urlAddresses: [{ id: '4', label: 'homepage', url: 'https://astrid.example' }],
  addresses: [{ id: '5', label: 'home', street: 'Storgatan 1', postcode: '111 22', city: 'Stockholm' }],
};

function answerWith(...answers: (() => Promise<unknown>)[]) {
  const getAllDetails = Contact.getAllDetails as unknown as jest.Mock<Promise<unknown>, [ContactField[]]>;
  for (const answer of answers) {
    getAllDetails.mockImplementationOnce(answer);
  }
}

test('an entry of the address book has the same form on every phone', async () => {
  answerWith(async () => [details]);
  expect(await phoneContacts.getRange(0, 1)).toEqual([
    {
      identifier: '7',
      displayName: 'Astrid Berg',
      birthday: '--05-07',
      phoneNumbers: [
        { label: 'fax_work', value: '+46 8 123' },
        { label: 'mobile', value: '+46 70 123' },
      ],
      emailAddresses: [{ label: 'home', value: 'astrid@example.com' }],
      urlAddresses: [{ label: 'homepage', value: 'https://astrid.example' }],
      postalAddresses: [
        { label: 'home', value: { street: 'Storgatan 1', postalCode: '111 22', city: 'Stockholm' } },
      ],
    },
  ]);
});

test('ranges asked for together are answered in that order, and a failed one holds up no other', async () => {
  const answered: string[] = [];
  const slow = () => new Promise((resolve) => setTimeout(() => resolve([]), 20));
  answerWith(
    slow,
    () => Promise.reject(new Error('The address book is busy')),
    async () => [],
  );
  await Promise.all([
    phoneContacts.getRange(0, 10).then(() => answered.push('first')),
    phoneContacts.getRange(10, 10).catch(() => answered.push('second failed')),
    phoneContacts.getRange(20, 5).then(() => answered.push('third')),
  ]);
  expect(answered).toEqual(['first', 'second failed', 'third']);
});
