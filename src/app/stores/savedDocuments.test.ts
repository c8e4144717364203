import { storage, storedEntries, storedTexts } from '../../platform/__mocks__/storage';
import { emptyMap, Model, saved, savedMap } from '../state/model';
import { closeDocuments, restoreDocuments } from './savedDocuments';

class Topic extends Model {
  @saved accessor title = '';
}

class TopicsStore extends Model {
  @saved accessor count = 0;
  @savedMap(() => Topic) accessor topics = emptyMap<Topic>();
}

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

test('what a failed write has left out is written with the next change', async () => {
  const store = await open();
  jest.spyOn(storage, 'writeChanges').mockRejectedValueOnce(new Error('The phone is full'));
  store.topics.set('a', new Topic());
  await jest.advanceTimersByTimeAsync(200);
  store.count = 1;
  await jest.advanceTimersByTimeAsync(200);
  expect(Array.from((await open()).topics.keys())).toEqual(['a']);
});

test('a document that can not be read is kept aside, and the store starts anew', async () => {
  storedTexts.set('topics', '{"count":3');
  await open();
  await jest.advanceTimersByTimeAsync(200);
  expect(Object.fromEntries(storedTexts)).toEqual({
    topics: '{"count":0}',
    'topics.unreadable': '{"count":3',
  });
});
