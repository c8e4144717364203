/*
 * Checks when an upload is sent again after the chat connection was lost. `takeSeconds` replaces
 * `fetch` with attempts of set lengths and notes which were aborted, while `sendFile` starts one
 * upload and cuts the chat at given times. Timers are fake, so a test must advance the clock
 * before it awaits the file.
 */
import { FakeService, tokens } from './testing/fakeService.ts';

const SECOND = 1000;

/** How long each attempt takes. */
function takeSeconds(...durations: number[]) {
  const isCutOff: boolean[] = [];
  jest.spyOn(globalThis, 'fetch').mockImplementation((_address, { signal } = {}) => {
    // `push` returns the new length, so attempts count from 1 and the first one takes
    // `durations[0]`.
    const number = isCutOff.push(false);
    return new Promise((resolve, reject) => {
      const arrive = () => resolve(Response.json({ id: `try ${number}` }));
      setTimeout(arrive, durations[number - 1]! * SECOND);
      signal!.addEventListener('abort', () => {
        isCutOff[number - 1] = true;
        reject(new Error('Aborted'));
      });
    });
  });
  return isCutOff;
}

let service: FakeService;

/** Sends a file, and loses the chat connection at these times. */
async function sendFile(...losses: number[]) {
  const client = service.client(tokens('ann'));
  await client.XMPP.connect();
  const file = client.Conversations.uploadFile(new FormData(), 'c1').then(({ id }) => id);
  for (const time of losses) {
    setTimeout(() => service.cutChatLinks(), time * SECOND);
  }
  return file;
}

beforeEach(() => {
  jest.useFakeTimers();
  service = new FakeService();
});

afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('retry: a file whose connection has died is sent again soon after the chat has reconnected', async () => {
  // The first attempt would take 1000 seconds, so within 12 only a second one can deliver.
  const isCutOff = takeSeconds(1000, 1);
  const file = sendFile(5);
  await jest.advanceTimersByTimeAsync(12 * SECOND);
  expect(await file).toBe('try 2');
  expect(isCutOff).toEqual([true, false]);
});

test('a slow upload is not aborted, however often the chat reconnects', async () => {
  const isCutOff = takeSeconds(100, 200, 200, 200, 200);
  const file = sendFile(5, 15, 25, 35, 45, 55, 65, 75, 85, 95);
  await jest.advanceTimersByTimeAsync(100 * SECOND);
  expect(await file).toBe('try 1');
  // Ten losses lead to four attempts. The first arrives after 100 seconds, and the three others
  // are aborted.
  expect(isCutOff).toEqual([false, true, true, true]);
});
