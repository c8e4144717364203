/*
 * Checks that country codes are stored in capitals, and that a country that can't be told keeps
 * its former value.
 */
import { setSimCountries } from '../../platform/calls/__mocks__/sim';
import { setStores } from '../../testing/stores';
import { getCoreClient } from '../session/coreClient';
import { checkUserSimCountry } from './checkUserSimCountry';

test('the countries of the network and the SIM card are noted, and kept where there is none now', async () => {
  const simCountry = { current: 'DE', home: 'SE' };
  setStores({ userStore: { simCountry } });
  setSimCountries({ current: 'no' });
  await checkUserSimCountry();
  expect(simCountry).toEqual({ current: 'NO', home: 'SE' });

  const { LocationService } = await getCoreClient();
  // The SIM mock names no current country this time, so the answer has to come from the service:
  // "fi" replaces "NO" as "FI".
  LocationService.getUserLocation = async () => ({ country_id: '1', country_code: 'fi', ip_address: '' });
  setSimCountries({ home: 'fi' });
  await checkUserSimCountry();
  expect(simCountry).toEqual({ current: 'FI', home: 'FI' });
});
