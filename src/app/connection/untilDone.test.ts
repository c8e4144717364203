import { waitFor } from '@testing-library/react-native';
import { signIn, startApp } from '../../testing/app';
import { untilDone } from './untilDone';

test('what a user needed is not asked for in the name of the next one', async () => {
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
