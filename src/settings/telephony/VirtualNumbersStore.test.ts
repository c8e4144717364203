/*
 * Runs the app through sign-in, restart and logout to check how virtual numbers are named, kept
 * and dropped. The last part holds the service's answers back until the user has logged out.
 */
import type { VirtualNumber } from 'core-client';
import { when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { restartApp, signIn, startApp } from '../../testing/app';

test('numbers say where they are from, also after a restart, and none of them reaches the next user', async () => {
  const { locationStore, userStore, virtualNumbersStore } = await startApp();
  await signIn('agent@example.com');
  // The names contain countries, so the countries must be there before they are compared.
  await when(() => locationStore.isCountriesInitiallyLoaded && userStore.virtualNumbers.length > 0);
  await virtualNumbersStore.fetchVirtualNumbers();
  const account = virtualNumbersStore.cliSupportedBoughtForAnAccountVirtualNumbers;
  expect(account.map(({ phoneDisplayName }) => phoneDisplayName)).toEqual([
    'Sweden , Stockholm',
    'United States , Washington',
  ]);
  const restarted = await restartApp();
  expect(restarted.userStore.virtualNumbers[1]!.phoneDisplayName).toBe('United Kingdom , London');

  const { VirtualNumbers } = await getCoreClient();
  // The start of the app asks for them, too.
  const answers: ((numbers: VirtualNumber[]) => void)[] = [];
  // Each request stays open and leaves its `resolve` in `answers`, so the test decides when the
  // answers come.
  VirtualNumbers.getVirtualNumbers = () => new Promise((resolve) => answers.push(resolve));
  const late = restarted.virtualNumbersStore.getVirtualNumbers('agent');
  // Gives the requests time to reach the stub before the logout.
  await new Promise((resolve) => setTimeout(resolve, 5));
  await restarted.userStore.logout();
  for (const answer of answers) {
    answer([{ phnum: '+4681' } as VirtualNumber]);
  }
  await expect(late).rejects.toMatchObject({ cancelled: true });
  expect(restarted.userStore.virtualNumbers).toEqual([]);
});
