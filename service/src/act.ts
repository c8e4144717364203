import type { Site } from './site.ts';

/** Does all of `work` or nothing. Calling the second result tells the clients what `work` had to tell them. */
export function stored<Result>({ db, connections }: Site, work: () => Result): [Result, () => void] {
  try {
    const result = db.atomically(work);
    return [result, connections.take()];
  } catch (error) {
    connections.take();
    throw error;
  }
}

/** For what no request has caused. */
export function act<Result>(site: Site, work: () => Result): Result {
  const [result, sendEvents] = stored(site, work);
  sendEvents();
  return result;
}
