/*
 * Runs the move from the older storage against two in-memory storages and checks what each holds
 * afterwards. Every test begins with the same older texts and an empty new storage, then calls
 * `start` once or twice; a second call stands for the next launch and works on what the first left
 * behind. Failures are injected for one call only, so the retry meets working storage.
 */
import * as mockOlderStorage from '../../platform/storage/__mocks__/olderStorage';
import * as mockStorage from '../../platform/storage/__mocks__/storage';
import { APP_LOADED_TIMESTAMP_STORAGE_KEY } from '../appConstants';

// The factories return the very objects imported above, so a module loaded afresh in `start` still
// shares its maps and spies with the tests.
jest.mock('../../platform/storage/olderStorage', () => mockOlderStorage);
jest.mock('../../platform/storage/storage', () => mockStorage);

const { olderStorage, olderTexts } = mockOlderStorage;
const { storage, storedTexts } = mockStorage;

/** Each start of the app moves once, over what the phone holds by then. */
async function start(): Promise<void> {
  let moved: Promise<void> | undefined;
  // The move keeps its promise in a module variable; without a fresh module the second `start`
  // would get the first one's finished promise and do nothing.
  jest.isolateModules(() => {
    moved = require('./moveFromOlderStorage').moveFromOlderStorage();
  });
  await moved;
}

beforeEach(() => {
  jest.spyOn(console, 'error').mockReturnValue();
  storedTexts.clear();
  olderTexts.clear();
  // The timestamp must be a non-empty text, or the move returns at once. `images` is not among the
  // moved keys, so it stays behind.
  const left = {
    [APP_LOADED_TIMESTAMP_STORAGE_KEY]: '1',
    user: 'user 1',
    people: 'people 1',
    images: 'images 1',
  };
  for (const [key, text] of Object.entries(left)) {
    olderTexts.set(key, text);
  }
});

afterEach(() => jest.restoreAllMocks());

test('the first start after an update brings over all documents but the pictures', async () => {
  await start();
  expect(Object.fromEntries(storedTexts)).toEqual({ user: 'user 1', people: 'people 1' });
  expect(Array.from(olderTexts.keys())).toEqual(['images']);
});

test('a document that could not be moved is moved by the next start', async () => {
  // The first write is that of `user`: the keys before it have no older text and are skipped.
  // `people` is still copied, and the timestamp stays, which lets the second start try again.
  jest.spyOn(storage, 'write').mockRejectedValueOnce(new Error('The phone is full'));
  await start();
  expect(Object.fromEntries(storedTexts)).toEqual({ people: 'people 1' });
  expect(olderTexts.get('user')).toBe('user 1');
  await start();
  expect(storedTexts.get('user')).toBe('user 1');
  expect(Array.from(olderTexts.keys())).toEqual(['images']);
});

test('a document that is left in the older storage does not replace a newer one', async () => {
  // This fails the removal after both texts were copied, so the older `user 1` is still there when
  // the second start finds `user 2` and must skip the write.
  jest.spyOn(olderStorage, 'remove').mockRejectedValueOnce(new Error('The storage is locked'));
  await start();
  storedTexts.set('user', 'user 2');
  await start();
  expect(storedTexts.get('user')).toBe('user 2');
  expect(Array.from(olderTexts.keys())).toEqual(['images']);
});
