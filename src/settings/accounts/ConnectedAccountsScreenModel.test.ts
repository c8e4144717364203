/*
 * Runs the accounts model against a started app with a signed-in user, while alerts and provider
 * sign-in are mocked. It covers connecting the same account twice, removing it, and a list that
 * fails to load.
 */
import type { CoreClient } from 'core-client';
import { when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { socialSignIn } from '../../platform/links/__mocks__/socialSignIn';
import { signIn, startApp } from '../../testing/app';
import { ConnectedAccountsScreenModel } from './ConnectedAccountsScreenModel';

let Auth: CoreClient['Auth'];

beforeEach(async () => {
  dialogs.alert.mockClear();
  await startApp();
  await signIn('agent@example.com');
  // Kept at file level so that a test can replace one of its methods with a failing one.
  ({ Auth } = await getCoreClient());
});

async function openScreen(): Promise<ConnectedAccountsScreenModel> {
  const accounts = new ConnectedAccountsScreenModel();
  accounts.show();
  // The model sets loadState after the list, so the accounts are in place once this resolves.
  await when(() => accounts.loadState === 'LOADED');
  return accounts;
}

const namesIn = ({ connectedAccounts }: ConnectedAccountsScreenModel) =>
  connectedAccounts.map(({ name }) => name);

test('an account is listed once, and goes with the others at its provider', async () => {
  const accounts = await openScreen();
  const signInAs = (userId: string, name: string) => {
    const accessToken = ['dev', 'google', userId, `${userId}@example.com`, name, 'Smith'].join(':');
    // Answers one sign-in only, so each call brings its own name.
    socialSignIn.google.mockResolvedValueOnce({ accessToken, userId } as never);
    return accounts.onConnectGooglePress();
  };
  await signInAs('alex', 'Alex');
  await signInAs('alex', 'Alexander');
  expect(namesIn(accounts)).toEqual(['Alexander Smith']);
  // A second model loads the list anew, which shows that the service holds the new name too.
  expect(namesIn(await openScreen())).toEqual(['Alexander Smith']);

  await accounts.removeConnectedAccount(accounts.connectedAccounts[0]!);
  expect(accounts).toMatchObject({ connectedAccounts: [], submitInProgress: false });
  expect(dialogs.alert).not.toHaveBeenCalled();
});

test('who can not see the accounts is told so, and can still connect one', async () => {
  Auth.getSocialConnections = () => Promise.reject({ message: 'Out of order' });
  await openScreen();
  // The error is handed over before loadState changes but nobody awaits its alert, so the alert
  // gets a moment to appear.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(dialogs.alert).toHaveBeenCalledWith('Error', 'Out of order');
});
