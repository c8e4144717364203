/*
 * Drives a `PageLoader` with fake timers over a pretend service. `loadNext` moves the first entry
 * of `pages` into `rows`, and both are observable because the loader reacts to them. They are
 * shared by the tests and refilled before each one.
 */
import { observable, runInAction } from 'mobx';
import { setStores } from '../testing/stores';
import { PageLoader } from './PageLoader';

const rows = observable.array<string>();
/** What the service has left. */
const pages = observable.array<string[]>();
const loadNext = jest.fn(async () => runInAction(() => void rows.push(...pages.shift()!)));

function open() {
  const loader = new PageLoader({
    getRows: () => rows,
    isComplete: () => !pages.length,
    isReady: () => true,
    loadNext,
  });
  loader.show();
  return loader;
}

beforeEach(() => {
  jest.useFakeTimers();
  setStores({ userStore: { uniqueLocalId: 'session', throwIfOtherUser() {} } });
  runInAction(() => {
    rows.clear();
    pages.replace([[], [], ['one', 'two'], [], ['three'], ['four']]);
  });
});

afterEach(() => jest.useRealTimers());

/**
 * Advances the timers and lets pending promises settle in between, so several loads can follow
 * each other.
 */
const pass = () => jest.advanceTimersByTimeAsync(5000);

test('pages are loaded until there is a row, then one each time that the user is at the end of the rows', async () => {
  const loader = open();
  expect(loader.isEmpty).toBe(false);
  await pass();
  expect(rows).toEqual(['one', 'two']);
  loader.onEndReached();
  // The repeated call notes the same count of 2. The empty page leaves it standing, then `three`
  // makes the count 3 and clears it, so `four` stays with the service.
  loader.onEndReached();
  await pass();
  expect(rows).toEqual(['one', 'two', 'three']);
  await pass();
  expect(pages).toHaveLength(1);
});

test('retry: a page that has failed is asked for again', async () => {
  loadNext.mockRejectedValueOnce(new Error('down'));
  open();
  await pass();
  expect(rows).toEqual(['one', 'two']);
});
