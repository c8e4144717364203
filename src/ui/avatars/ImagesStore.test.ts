/*
 * Tests how the store moves an avatar from state to state while downloads succeed, fail, hang or
 * come too late. The image cache is replaced by a mock: `downloads` holds the requests by their
 * address until a test answers them, and `keptPictures` holds the files that are stored. Most
 * tests start from `loadedStore`, act on the store, answer the download and then look at the
 * avatar's record.
 */
import { when } from 'mobx';
import { downloads, keptPictures } from '../../platform/storage/__mocks__/imageCache';
import type { AvatarLoadState } from './CachedAvatar';
import { ImagesStore } from './ImagesStore';

const OLD = 'https://pictures.example/old';
const NEW = 'https://pictures.example/new';

/**
 * `setImmediate` runs after the promise callbacks that are waiting, so the store has dealt with an
 * answer by then.
 */
const settled = () => new Promise(setImmediate);

/**
 * The download must have been asked for before. Without a status it fails as if no server had
 * answered.
 */
async function answer(url: string, status?: number | 'picture') {
  const download = downloads.get(url)!;
  status === 'picture' ? download.succeed() : download.fail(status);
  await settled();
}

/**
 * The address has to be set first, since `resolveAvatar` does nothing for a record without one.
 */
async function loadedStore() {
  const store = new ImagesStore();
  store.makeCustomAvatar(OLD, 'ann');
  store.resolveAvatar('ann');
  await answer(OLD, 'picture');
  return store;
}

// Both maps belong to the mock's module, so they would carry requests and files from one test into
// the next.
beforeEach(() => {
  downloads.clear();
  keptPictures.clear();
});

test('a picture is downloaded once, and again only when that is forced', async () => {
  const store = await loadedStore();
  const avatar = store.getAvatar('ann');
  const { key, localPath } = avatar;
  expect(avatar).toMatchObject({ isLoaded: true, localPath: expect.stringMatching(/^file:\/\/./) });

  // Emptied so that the size below counts new requests only.
  downloads.clear();
  store.resolveAvatar('ann');
  expect(downloads.size).toBe(0);

  store.reloadAvatar('ann');
  expect(avatar).toMatchObject({ state: 'REFRESHING', isLoaded: true, localPath });
  await answer(OLD, 'picture');
  // The same picture keeps its key, so it isn't redrawn.
  expect(avatar).toMatchObject({ state: 'LOADED', key, localPath });

  store.reloadAvatar('ann');
  // Other content gets another path. The record then takes a new key, and the former file is
  // removed, so one file is left.
  downloads.get(OLD)!.succeed('another one');
  await settled();
  expect(avatar.state).toBe('LOADED');
  expect(avatar.key).not.toBe(key);
  expect([...keptPictures.keys()].map((path) => `file://${path}`)).toEqual([avatar.localPath]);
});

test.each<[string, (store: ImagesStore) => void, number | undefined, AvatarLoadState]>([
  ['a refresh fails', (store) => store.reloadAvatar('ann'), 500, 'LOADED'],
  [
    'two refreshes at once fail',
    (store) => {
      store.reloadAvatar('ann');
      // The second call finds the state `REFRESHING`, which still counts as having a former
      // picture, so the failure leads back to `LOADED`.
      store.reloadAvatar('ann');
    },
    500,
    'LOADED',
  ],
  ['a refresh finds no picture', (store) => store.reloadAvatar('ann'), 404, 'NO_IMAGE'],
  [
    'a replacement fails, whose former picture is gone',
    (store) => store.replaceAvatar('ann', OLD),
    undefined,
    'ERROR',
  ],
])('%s', async (_, act, status, state) => {
  const store = await loadedStore();
  act(store);
  await answer(OLD, status);
  expect(store.getAvatar('ann').state).toBe(state);

  downloads.clear();
  store.resolveAvatar('ann');
  // Only `ERROR` is tried again when the avatar is next shown. After a 404 or a failed refresh, an
  // unforced call asks for nothing.
  expect(downloads.size).toBe(state === 'ERROR' ? 1 : 0);
});

test.each<[AvatarLoadState, string | null, AvatarLoadState]>([
  ['LOADING', null, 'NOT_LOADED'],
  ['REFRESHING', 'file:///pictures/1', 'LOADED'],
  ['REFRESHING', null, 'NOT_LOADED'],
  ['NO_IMAGE', null, 'NO_IMAGE'],
  ['ERROR', null, 'ERROR'],
])(
  'an avatar whose state was %s with the file %s when the app ended is %s at the next start',
  (state, localPath, recovered) => {
    const store = new ImagesStore();
    // The state is assigned last because `makeCustomAvatar` sets it to `NOT_LOADED`.
    Object.assign(store.makeCustomAvatar(OLD, 'ann'), { state, localPath });
    store.recoverState();
    expect(store.getAvatar('ann').state).toBe(recovered);
  },
);

test('colleagues whose picture was never shown cost the next start nothing', () => {
  const store = new ImagesStore();
  for (const id of ['ann', 'cleo@customers.example']) {
    store.makeCustomAvatar(OLD, id);
  }
  store.recoverState();
  // Both records are untouched, but an id with an "@" is a customer's and is kept.
  expect([...store.avatars.keys()]).toEqual(['cleo@customers.example']);
});

test('stale response: a picture that comes after it was replaced, or after a sign-out, is dropped', async () => {
  const store = new ImagesStore();
  const avatar = store.makeCustomAvatar(OLD, 'ann');
  store.resolveAvatar('ann');
  // The record stays the same and only its address changes, which is how the late answer for the
  // old address is recognised.
  store.replaceAvatar('ann', NEW);
  await answer(NEW, 'picture');
  const { localPath } = avatar;
  await answer(OLD, 'picture');
  expect(avatar).toMatchObject({ url: NEW, state: 'LOADED', localPath });

  store.reloadAvatar('ann');
  // Here the address still fits, but the record is no longer in the store's map.
  store.resetState();
  await answer(NEW, 'picture');
  expect(store.avatars.size).toBe(0);
  expect(keptPictures.size).toBe(0);
});

test('a removed picture stays away, and a new one that is set on another phone is shown', async () => {
  const store = await loadedStore();
  store.reloadAvatar('ann');
  // The removal puts a new record with the same address in place of the old one, so the running
  // download is dropped because its record was replaced.
  store.replaceAvatar('ann', null);
  await answer(OLD, 'picture');
  expect(store.getAvatar('ann').isLoaded).toBe(false);
  // Only a forced call gets past `NO_IMAGE`; it can download since the address was kept.
  store.reloadAvatar('ann');
  await answer(OLD, 'picture');
  expect(store.getAvatar('ann').isLoaded).toBe(true);
});

test('few pictures are asked for at once, and those that hang don’t hold up the others', async () => {
  jest.useFakeTimers();
  const store = new ImagesStore();
  const urls = Array.from({ length: 12 }, (_, place) => `${NEW}/${place}`);
  for (const url of urls) {
    store.makeCustomAvatar(url);
    store.resolveAvatar(url);
  }
  // The store lets four downloads run at a time; the others wait in the queue.
  expect(downloads.size).toBeLessThan(6);
  downloads.get(urls[0]!)!.succeed();
  // One download was answered and the rest hang, so the last addresses are only reached if waiting
  // downloads give up their turn within this minute.
  await jest.advanceTimersByTimeAsync(60_000);
  expect([...downloads.keys()]).toEqual(urls);
  jest.useRealTimers();
});

test('only web addresses are downloaded', () => {
  const store = new ImagesStore();
  store.makeCustomAvatar('HTTPS://PICTURES.EXAMPLE/ANN', 'ann');
  for (const [id, url] of [
    ['file', 'file:///ann'],
    ['inline', 'data:image/png;base64,AA'],
  ] as const) {
    store.makeCustomAvatar(url, id);
  }
  for (const id of ['ann', 'file', 'inline', 'nobody', '']) {
    // Forced, so that only the address can be the reason for not downloading. The empty id gets a
    // record that isn't stored, hence four ids below and not five.
    store.resolveAvatar(id, true);
  }
  expect([...downloads.keys()]).toEqual(['HTTPS://PICTURES.EXAMPLE/ANN']);
  expect([...store.avatars.keys()]).toEqual(['ann', 'file', 'inline', 'nobody']);
});

test('views are updated when their avatar is downloaded', async () => {
  const store = new ImagesStore();
  store.makeCustomAvatar(OLD, 'ann');
  // `when` checks again only if something observable has changed. If the map or the record's
  // fields weren't observable, this promise would stay open and the test would time out.
  const shown = when(() => store.getAvatar('ann').isLoaded);
  store.resolveAvatar('ann');
  await answer(OLD, 'picture');
  await shown;
});
