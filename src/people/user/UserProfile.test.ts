/*
 * Tests the user store's profile, picture and address lookup against a started app with a
 * signed-in user. Some tests replace methods of the client's `User` to dictate the service's
 * answer, while the two-device test makes its competing edit through a second client. Each test
 * starts the app and signs in anew.
 */
import type { CoreClient, Phone } from 'core-client';
import { when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { downloads } from '../../platform/storage/__mocks__/imageCache';
import { signIn, signInElsewhere, startApp } from '../../testing/app';
import type { ImagesStore } from '../../ui/avatars/ImagesStore';
import { UserPhone } from '../phones/UserPhone';
import type { UserStore } from './UserStore';

let userStore: UserStore;
let imagesStore: ImagesStore;
let User: CoreClient['User'];

beforeEach(async () => {
  ({ userStore, imagesStore } = await startApp());
  await signIn('agent@example.com');
  ({ User } = await getCoreClient());
});

const outOfOrder = () => Promise.reject({ message: 'Out of order' });

test('the profile becomes what the service has made of it', async () => {
  const phone: Partial<Phone> = { phone_id: '7', phnum: '+46 70 77', receive_calls: 'yes' };
  User.updateUserData = jest.fn(async () => ({ phones: [phone as Phone] }));
  const { id } = userStore;
  // The form holds no phones but the answer holds one, so the number expected below can only have
  // come from the answer.
  await userStore.saveUserProfile({ email: 'a@example.com', position: 'Agent', phones: [] });
  expect(User.updateUserData).toHaveBeenCalledWith(
    expect.objectContaining({ email: 'a@example.com', title: 'Agent' }),
    id,
  );
  expect(userStore).toMatchObject({
    email: 'a@example.com',
    position: 'Agent',
    uploadProfileStatus: 'pending',
  });
  expect(userStore.phones.map(({ number }) => number)).toEqual(['+46 70 77']);

  User.updateUserData = outOfOrder;
  const refused = userStore.saveUserProfile({ email: 'b@example.com', position: '', phones: [] });
  // Checked before awaiting, because the status is set synchronously, ahead of the first request.
  expect(userStore.uploadProfileStatus).toBe('loading');
  await expect(refused).rejects.toMatchObject({ message: 'Out of order' });
  // The store takes the new address only after the service has answered, so the refused one never
  // gets in.
  expect(userStore).toMatchObject({ email: 'a@example.com', uploadProfileStatus: 'pending' });
});

test('a profile that was edited on two devices keeps both edits', async () => {
  const { email, position, phones } = userStore;
  const filled = { email, position, phones };
  const { User: Other } = await signInElsewhere('agent@example.com');
  const [first, second] = phones.map((phone) => phone.serialize());
  await Other.updateUserData(
    {
      email: 'new@example.com',
      title: 'Head of care',
      phones: { updated: [{ phnum: '+46701740622', phone_name: 'Boat' }], removed: [second!] },
    },
    userStore.id!,
  );
  // One phone is renamed here, while the other device has removed the second and added "Boat".
  // `phones.slice(1)` still contains the removed phone, as a form filled earlier would; being
  // unchanged from `filled`, it must not come back.
  const renamed = UserPhone.deserialize({ ...first!, phone_name: 'Desk' });
  const added = Object.assign(new UserPhone(), { number: '+46701740633', label: 'Car' });
  await userStore.saveUserProfile({ ...filled, phones: [renamed, ...phones.slice(1), added] }, filled);
  expect(userStore).toMatchObject({ email: 'new@example.com', position: 'Head of care' });
  // Leaves out the first phone, now "Desk", and the second, which is gone; the labels are sorted
  // because their order doesn't matter here.
  const labels = phones.slice(2).map(({ label }) => label);
  expect(userStore.phones.map(({ label }) => label).sort()).toEqual(
    [...labels, 'Boat', 'Car', 'Desk'].sort(),
  );
});

test("the user's picture is loaded with the user, and stays when the user's record comes again", async () => {
  const avatar = imagesStore.getAvatar(userStore.id);
  downloads.get(avatar.url!)!.succeed();
  await when(() => avatar.isLoaded);
  // Loads the same user again; the avatar object obtained before must still count as loaded.
  await userStore.getUserData();
  expect(avatar.isLoaded).toBe(true);
});

test('an address is taken, free, or nobody can tell', async () => {
  const answers = [{ valid: true }, { valid: false }, {}];
  // Three answers serve four calls: the third has no `valid`, and the fourth finds the list empty
  // and is rejected. Both must yield undefined, and the rejection must not reach the caller.
  User.isKalvoraUser = async () => answers.shift() ?? outOfOrder();
  const asked = [1, 2, 3, 4].map(() => userStore.isKalvoraUser('a@example.com'));
  expect(await Promise.all(asked)).toEqual([true, false, undefined, undefined]);
});
