/*
 * Checks how one small store is saved and restored, against a mocked storage whose maps the tests
 * read and damage directly. A test changes the store, moves the fake clock past the write delay
 * and looks at what has been stored. Opening again plays a restart: the former store is closed
 * without a flush, so only what storage already holds comes back.
 */
import { storage, storedEntries, storedTexts } from '../../platform/storage/__mocks__/storage';
import { emptyMap, Model, saved, savedMap } from '../state/model';
import { closeDocuments, forgetFormerUser, formerUserForgotten, restoreDocuments } from './savedDocuments';

class Topic extends Model {
  @saved accessor title = '';
}

class TopicsStore extends Model {
  @saved accessor count = 0;
  @savedMap(() => Topic) accessor topics = emptyMap<Topic>();
}

/**
 * Closing first clears the timers of the store opened before and detaches it, so it can't write
 * into the new one's document.
 */
async function open(): Promise<TopicsStore> {
  closeDocuments();
  const store = new TopicsStore();
  await restoreDocuments([['topics', store]]);
  return store;
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockReturnValue();
  storedTexts.clear();
  storedEntries.clear();
});

afterEach(() => {
  closeDocuments();
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test('the changes of a moment are written together, and a later one by itself', async () => {
  const write = jest.spyOn(storage, 'writeChanges');
  const store = await open();
  store.count = 1;
  // The second change does not restart the timer: it was set at 0 ms by the first, and the write
  // at 200 ms takes the latest count, 2.
  await jest.advanceTimersByTimeAsync(199);
  store.count = 2;
  expect(write).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1);
  expect(storedTexts.get('topics')).toBe('{"count":2}');
  await jest.advanceTimersByTimeAsync(1000);
  expect(write).toHaveBeenCalledTimes(1);
  store.count = 3;
  await jest.advanceTimersByTimeAsync(200);
  expect(write).toHaveBeenCalledTimes(2);
  expect((await open()).count).toBe(3);
});

test('retry: a failed write is repeated with the next change, or after a while', async () => {
  const store = await open();
  const write = jest.spyOn(storage, 'writeChanges').mockRejectedValueOnce(new Error('The phone is full'));
  store.topics.set('a', new Topic());
  await jest.advanceTimersByTimeAsync(200);
  // Only the count changes here, yet the topic is written too: the failed write made the document
  // forget what it had taken as stored.
  store.count = 1;
  await jest.advanceTimersByTimeAsync(200);
  expect([...storedEntries.get('topics')!.keys()]).toEqual(['topics:a']);

  write.mockRejectedValueOnce(new Error('The phone is full'));
  store.count = 2;
  await jest.advanceTimersByTimeAsync(200);
  expect(storedTexts.get('topics')).toBe('{"count":1}');
  // No change follows the failure this time, so only the retry timer of 10 seconds can bring the 2
  // into storage.
  await jest.advanceTimersByTimeAsync(10_000);
  expect(storedTexts.get('topics')).toBe('{"count":2}');
});

/** What stands aside of the topics, the oldest first. */
const aside = () => [...(storedEntries.get('topics.unreadable')?.values() ?? [])].map(({ text }) => text);

test('damage costs nothing but the damaged part, each of which is kept aside', async () => {
  const store = await open();
  store.count = 1;
  store.topics.set('a', new Topic());
  store.topics.set('b', new Topic());
  await jest.advanceTimersByTimeAsync(200);

  storedTexts.set('topics', '{"count":');
  expect([...(await open()).topics.keys()]).toEqual(['a', 'b']);
  // Restoring a damaged document schedules a write; it has to be through before the next damage is
  // done.
  await jest.advanceTimersByTimeAsync(200);
  storedEntries.get('topics')!.set('topics:a', { name: 'topics:a', place: 1, text: '{"title":"cut o' });
  expect([...(await open()).topics.keys()]).toEqual(['b']);
  await jest.advanceTimersByTimeAsync(200);

  expect(aside()).toEqual(['{"count":', '{"title":"cut o']);
  expect([...(await open()).topics.keys()]).toEqual(['b']);
  forgetFormerUser();
  await formerUserForgotten();
  expect(aside()).toEqual([]);
});

test('retry: a read that fails once loses nothing', async () => {
  storedTexts.set('topics', '{"count":3}');
  jest.spyOn(storage, 'read').mockRejectedValueOnce(new Error('Locked'));
  // Not awaited yet: the pause before the second read ends only when the fake clock is moved.
  const opening = open();
  await jest.advanceTimersByTimeAsync(1000);
  expect((await opening).count).toBe(3);
});

test('nothing is written over a document that can not be read, until it can be kept aside', async () => {
  storedTexts.set('topics', '{"count":3}');
  const read = jest.spyOn(storage, 'read').mockRejectedValue(new Error('Locked'));
  const opening = open();
  // The pauses add up to 50 + 200 + 800 = 1050 ms, after which the last read fails as well and the
  // document counts as unread.
  await jest.advanceTimersByTimeAsync(2000);
  const store = await opening;
  store.count = 4;
  // The write begins with another read to copy the old text aside; as that fails too, the 3 stays
  // untouched.
  await jest.advanceTimersByTimeAsync(200);
  expect(storedTexts.get('topics')).toBe('{"count":3}');

  read.mockRestore();
  store.count = 5;
  await jest.advanceTimersByTimeAsync(200);
  expect(storedTexts.get('topics')).toBe('{"count":5}');
  expect(aside()).toEqual(['{"count":3}']);
});
