import type { Site } from './site.ts';

/** Runs `work` in a transaction. The second result is a function that sends the events of `work` to the clients. */
export function stored<Result>({ db, connections }: Site, work: () => Result): [Result, () => void] {
  try {
    const result = db.atomically(work);
    return [result, connections.take()];
  } catch (error) {
    connections.take();
    throw error;
  }
}

/** For changes that don't come from a request. */
export function act<Result>(site: Site, work: () => Result): Result {
  const [result, sendEvents] = stored(site, work);
  sendEvents();
  return result;
}
