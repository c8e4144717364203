/*
 * Checks how entries of the address book are read through expo-contacts: their common form on both
 * systems, the handling of unreadable dates, and the reading of many ranges at once. The tests
 * replace getAllDetails with their own behaviour and look only at what getRange delivers and how
 * often the book was read. Each test starts with a newly loaded module, so nothing read earlier is
 * left over.
 */
import type { PhoneContacts } from './phoneContacts';

const mockGetAllDetails = jest.fn<Promise<unknown[]>, [string[], { offset: number; limit: number }]>();

jest.mock('expo-contacts', () => ({
  Contact: { getAllDetails: mockGetAllDetails, getCount: async () => 0 },
  ContactField: { BIRTHDAY: 'birthday', DATES: 'dates', FULL_NAME: 'fullName' },
  getPermissionsAsync: async () => ({ granted: true }),
}));

let phoneContacts: PhoneContacts;

function startOn(system: 'android' | 'ios'): void {
  jest.isolateModules(() => {
    // Platform has to come from the same isolated modules as the code under test, and be changed
    // before that code is loaded.
    jest.requireActual<typeof import('react-native')>('react-native').Platform.OS = system;
    phoneContacts = jest.requireActual<typeof import('./phoneContacts')>('./phoneContacts').phoneContacts;
  });
}

beforeEach(() => startOn('ios'));

const details = {
  id: '7',
  fullName: 'Astrid Berg',
  company: null,
  thumbnail: null,
  phones: [
    { id: '1', label: 'faxWork', number: '+46 8 123' },
    { id: '2', label: 'mobile', number: '+46 70 123' },
  ],
  emails: [{ id: '3', label: 'home', address: 'astrid@example.com' }],
  urlAddresses: [{ id: '4', label: 'homepage', url: 'https://astrid.example' }],
  addresses: [
    { id: '5', label: null, street: 'Storgatan 1', postcode: '111 22', city: 'Stockholm', region: null },
  ],
};
/**
 * Months count from 1 and the year is missing, so the expected text is --05-07.
 */
const birthday = { month: 5, day: 7 };

test.each([
  ['android', { dates: [{ id: '6', label: 'birthday', date: birthday }] }],
  ['ios', { birthday }],
] as const)('an entry of the address book has the same form on every phone: %s', async (system, dates) => {
  startOn(system);
  mockGetAllDetails.mockImplementation(async (fields) => {
    // Android has to ask for the list of dates, and iOS for the birthday itself.
    expect(fields).toContain(Object.keys(dates)[0]);
    return [{ ...details, ...dates }];
  });
  // Fields that are null in the source, such as the company or the region, must not appear as null
  // here.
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
      postalAddresses: [{ value: { street: 'Storgatan 1', postalCode: '111 22', city: 'Stockholm' } }],
    },
  ]);
});

test('an unreadable date removes the birthdays, but not the contacts', async () => {
  startOn('android');
  mockGetAllDetails.mockImplementation(async (fields) => {
    // Fails whenever dates are requested, so the contacts can only come from a request without
    // them.
    if (fields.includes('dates')) {
      throw new Error("Invalid date format. Expected '--MM-DD' or 'YYYY-MM-DD', but was '19900517'");
    }
    return [details];
  });
  expect(await phoneContacts.getRange(0, 1)).toMatchObject([{ displayName: 'Astrid Berg' }]);
});

test('the address book is read once for many ranges, and again after the next count', async () => {
  const book = Array.from({ length: 520 }, (_, place) => ({ ...details, id: String(place) }));
  mockGetAllDetails.mockClear();
  mockGetAllDetails.mockImplementation(async (_, { offset, limit }) => book.slice(offset, offset + limit));
  const read = async () => {
    await phoneContacts.getCount();
    // 52 ranges of 10 cover all 520 entries, and are requested without waiting for each other.
    const ranges = Array.from({ length: 52 }, (_, place) => phoneContacts.getRange(place * 10, 10));
    return (await Promise.all(ranges)).flat().map(({ identifier }) => identifier);
  };
  expect(await read()).toEqual(book.map(({ id }) => id));
  expect(mockGetAllDetails).toHaveBeenCalledTimes(2);
  // Now the entry 519 comes first. Entries kept from the first round would show the old order.
  book.reverse();
  expect(await read()).toEqual(book.map(({ id }) => id));
});

test('ranges that are requested together are answered in order, and a failure doesn’t affect the others', async () => {
  const answered: string[] = [];
  mockGetAllDetails.mockImplementation(async (_, { offset }) => {
    // The first answer is the slowest. Without a fixed order the other two would overtake it.
    await new Promise((resolve) => setTimeout(resolve, offset === 0 ? 20 : 0));
    if (offset === 1000) {
      throw new Error('The address book is busy');
    }
    return [];
  });
  await Promise.all([
    phoneContacts.getRange(0, 10).then(() => answered.push('first')),
    phoneContacts.getRange(1000, 10).catch(() => answered.push('second failed')),
    phoneContacts.getRange(2000, 5).then(() => answered.push('third')),
  ]);
  expect(answered).toEqual(['first', 'second failed', 'third']);
});
