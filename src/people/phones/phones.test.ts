/*
 * Tests the comparison of phone numbers, the merging of phone lists, the conversion of phone
 * records and the look-up of locations. The look-up gets a mocked LocationService, whose answers
 * are queued one call at a time; the rest needs no service.
 */
import type { Phone } from 'core-client';
import { setStores } from '../../testing/stores';
import { PhoneNumber } from './PhoneNumber';
import {
  getUniquePhoneNumbers,
  isMatchingPhoneNumber,
  isPhoneNumber,
  isSamePhoneNumber,
} from './phoneNumberHelpers';
import { UserPhone } from './UserPhone';

const mockLocationService = { getPhoneNumbersLocation: jest.fn() };
// Jest moves this call above the imports and lets the factory refer to outside variables only if
// their names begin with "mock". The object is read when getCoreClient is called, by which time it
// exists.
jest.mock('../../app/session/coreClient', () => ({
  getCoreClient: async () => ({ LocationService: mockLocationService }),
}));

// The last two values tell whether the numbers are the same and whether one begins the other. "070
// 12 34" gives 0701234, which neither begins 46701234 nor is begun by it. A text without digits
// becomes empty and so equals the empty one.
test.each([
  ['+46 (70) 12-34', '46 70 12 34', true, true],
  ['+46 70 12 34', '070 12 34', false, false],
  ['+46 70 12 34', '46 70', false, true],
  ['46 70', '46 70 12 34', false, true],
  ['no digits', '', true, true],
])('%s and %s', (one, other, isSame, isMatching) => {
  expect(isSamePhoneNumber(one, other)).toBe(isSame);
  expect(isMatchingPhoneNumber(one, other)).toBe(isMatching);
});

test('what may be typed for a phone number', () => {
  // A space or a dot rules a text out, and so does having no character at all. A lone plus passes.
  expect(['+', '(555)-010', '00-46', '', '+46 70', '555.010', undefined].filter(isPhoneNumber)).toEqual([
    '+',
    '(555)-010',
    '00-46',
  ]);
});

test('two lists of phones become one without repeating a number', () => {
  const phones = (...numbers: string[]) => numbers.map(UserPhone.deserializeBasicPhone);
  // The first list is kept whole, even though both its numbers have the digits 46701. From the
  // second, "46 70 1" is dropped as known, "123" is added, and "1-2-3" then repeats it.
  const unique = getUniquePhoneNumbers(phones('+46 70 1', '46701'), phones('46 70 1', '123', '1-2-3'));
  expect(unique.map(({ number }) => number)).toEqual(['+46 70 1', '46701', '123']);
});

test('a new number resets what the service has found out about the former one', () => {
  const phone = new PhoneNumber();
  phone.normalizedNumber = '+4670123';
  phone.countryCode = 'SWE';
  phone.isValid = false;
  phone.setNumber('+46 70 9');
  // The country's code outlasts the change. The number counts as normalized because it starts with
  // a plus, spaces or not.
  expect(phone).toMatchObject({
    normalizedNumber: '',
    countryCode: 'SWE',
    isValid: true,
    isNormalized: true,
  });
  expect(phone.getNormalizedNumber()).toBe('+46 70 9');
});

const desk: Phone = {
  phone_id: '7',
  phnum: '+46 8 1',
  phone_name: 'Desk',
  phone_type: 'sip',
  receive_calls: 'yes',
  verified: 'no',
  is_primary: true,
  sip_details: {
    registered: 'yes',
    registered_since: '2031-01-01',
    auto_provision: 'no',
    address: '10.0.0.1',
    useragent: 'Deskphone 2',
    mac: '00:11',
  },
};

test("the service's record of a phone is written as it was read", () => {
  expect(UserPhone.deserialize(desk).serialize()).toEqual(desk);
});

test('an IP phone without registration details is still an IP phone', () => {
  // Takes the details out of the record, so that only the type "sip" is left to tell what it is.
  const { sip_details, ...record } = desk;
  expect(UserPhone.deserialize(record).serialize()).toEqual(record);
});

test('the service tells what numbers are, about all of them or none', async () => {
  setStores({ userStore: { location: { country: 'SWE' } } });
  const phones = ['070 1', '12'].map(UserPhone.deserializeBasicPhone);
  const answers = [
    { country_code: 'SWE', valid: true, formats: { e164: '+46701', international: '' } },
    { country_code: 'SWE', valid: false },
  ];
  // One answer for two phones: the look-up must throw before it changes the first phone, too.
  mockLocationService.getPhoneNumbersLocation.mockResolvedValueOnce(answers.slice(0, 1));
  await expect(PhoneNumber.updateBasicPhonesLocationData(phones)).rejects.toThrow();
  expect(phones[0]!.isNormalized).toBe(false);

  // The second answer has no formats, which must give an empty E.164 form rather than an error.
  mockLocationService.getPhoneNumbersLocation.mockResolvedValueOnce(answers);
  await PhoneNumber.updateBasicPhonesLocationData(phones);
  expect(mockLocationService.getPhoneNumbersLocation).toHaveBeenLastCalledWith(['070 1', '12'], 'SWE');
  expect(phones).toMatchObject([
    { normalizedNumber: '+46701', countryCode: 'SWE', isValid: true },
    { normalizedNumber: '', isValid: false },
  ]);
});
