import { waitFor } from '@testing-library/react-native';
import { signIn, startApp } from '../../testing/app';
import { untilDone } from './untilDone';

test('retries end with the session of their user', async () => {
  const { userStore } = await startApp();
  await signIn('agent@example.com');
  const load = jest.fn(() => Promise.reject(new Error('No answer')));
  const end = untilDone(load).catch((error) => error);
  await waitFor(() => expect(load).toHaveBeenCalled());
  await userStore.logout();
  load.mockClear();
  await signIn('admin@example.com');
  expect(await end).toMatchObject({ cancelled: true });
  expect(load).not.toHaveBeenCalled();
});
