/*
 * Checks two decisions of the calls store: which access number the phone dials in a country, and
 * which mobile call mode a new primary phone brings. The tests feed access numbers and phone
 * locations through mocked services, then read the result from the store that beforeEach builds
 * afresh.
 */
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { PhoneNumber } from '../../people/phones/PhoneNumber';
import { locationService, service, startCalls } from '../../testing/steeredCalls';
import type { CallsStore } from '../CallsStore';

jest.mock('../../app/session/coreClient', () => require('../../testing/steeredCalls').coreClient);

let store: CallsStore;

beforeEach(async () => {
  store = await startCalls({
    locationStore: {
      getCountryByShortCountryCode: (code: string) => (code === 'SE' ? { longCode: 'SWE' } : undefined),
    },
  });
});

const offer = async (...countries: string[]) => {
  // The place in the list becomes part of the number: of USA, SWE, SWE the expected 'SWE 1' is the
  // first Swedish one, at index 1.
  service.getCallThruAccessNumbers.mockResolvedValue(
    countries.map((country, place) => ({ country, display_number: `${country} ${place}` })),
  );
  await store.getCallThruAccessNumbers(true);
};

test.each([
  ['SE', ['USA', 'SWE', 'SWE'], 'SWE 1'],
  ['SE', ['NOR', 'USA'], 'USA 1'],
  ['SE', ['NOR'], undefined],
  [undefined, ['USA'], undefined],
])('in %s the phone dials, of %j, %s', async (current, countries, expected) => {
  await offer(...countries);
  Object.assign(StoreAwareModel.stores.userStore, { simCountry: { current } });
  expect(store.localCallThruNumber).toBe(expected);
});

test('a new primary phone decides how the user calls over the mobile network, if its country is known', async () => {
  await offer('SWE');
  Object.assign(StoreAwareModel.stores.userStore, { location: {} });
  const check = async (country_code: string) => {
    locationService.getPhoneNumbersLocation.mockResolvedValueOnce([
      { country_code, formats: { e164: '+461' }, valid: true },
    ]);
    await store.checkCallThruSupportForPhoneCountry(new PhoneNumber());
    return store.defaultMobileCallMode;
  };
  expect(await check('NOR')).toBe('MOBILE_CALL_BACK');
  // Without a phone the check throws inside, and its catch leaves the mode alone.
  await store.checkCallThruSupportForPhoneCountry(undefined);
  expect(store.defaultMobileCallMode).toBe('MOBILE_CALL_BACK');
  expect(await check('SWE')).toBe('MOBILE_CALL_THRU');

  store.chooseMobileCallMode('MOBILE_CALL_THRU');
  expect(await check('NOR')).toBe('MOBILE_CALL_THRU');
  // With the flag cleared, nothing but the failing user check below can keep NOR from switching to
  // call-back.
  store.isMobileCallModeChosen = false;

  // The user has signed out meanwhile.
  jest.spyOn(StoreAwareModel.stores.userStore, 'throwIfOtherUser').mockImplementation(() => {
    throw new Error();
  });
  expect(await check('NOR')).toBe('MOBILE_CALL_THRU');
});
