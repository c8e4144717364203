/*
 * Runs both retry helpers through the same change of user while a request is still open, since
 * each must notice that the session it began in is over.
 */
import { signIn, startApp } from '../../testing/app';
import { askTwice } from '../errors/askTwice';
import { untilDone } from './untilDone';

test.each([
  ['untilDone', untilDone],
  ['askTwice', askTwice],
])('retries of %s end with the session of their user', async (_, retry) => {
  const { userStore } = await startApp();
  await signIn('agent@example.com');
  const answer = Promise.withResolvers<void>();
  const load = jest.fn(() => answer.promise);
  const end = retry(load).catch((error) => error);
  await userStore.logout();
  // Fails only after the logout, so a second load would run for the wrong user.
  answer.reject(new Error('No answer'));
  await signIn('admin@example.com');
  expect(await end).toMatchObject({ cancelled: true });
  expect(load).toHaveBeenCalledTimes(1);
});
