import type { CoreClientSettings } from 'core-client';
import { storedCredentials } from '../../platform/storage/__mocks__/credentials';
import { storedTexts } from '../../platform/storage/__mocks__/storage';
import { connectAtStart, forgetCoreClient, getCoreClient } from './coreClient';

/**
 * Jest lifts `jest.mock` above these lines, and lets its factory use outer variables only if their
 * names begin with "mock".
 */
const mockAsked: string[] = [];
const mockMade = jest.fn();
let mockIsOver: boolean;

jest.mock('core-client', () => ({
  ...jest.requireActual('core-client'),
  CoreClient: class {
    Events = { on() {} };
    Auth = {
      async manualRefreshToken() {
        mockAsked.push('refresh');
        if (mockIsOver) {
          throw { message: 'Refused', code: 401 };
        }
      },
    };
    XMPP = { connect: async () => void mockAsked.push('connect') };

    constructor(settings: CoreClientSettings) {
      mockMade(settings);
    }
  },
}));

beforeEach(() => {
  // The client lives in a variable of its module: without this, a test would get the client of the
  // test before.
  forgetCoreClient();
  mockAsked.length = 0;
  mockMade.mockClear();
  storedTexts.clear();
  storedCredentials.clear();
});

const inSeconds = (seconds: number | undefined) =>
  seconds === undefined ? {} : { exp: Math.floor(Date.now() / 1000) + seconds };

// The numbers are seconds from now. With a grace of 60 seconds, -50 still connects at once, while
// -70 asks for a refresh first; a missing expiry counts as 0, long past. The refresh token's own
// expiry decides nothing: with -1 in both last rows, only the service's answer differs.
test.each([
  ['that is valid', 100, 1000, false, ['connect']],
  ['that has just ended', -50, 1000, false, ['connect']],
  ['that has ended', -70, 1000, false, ['refresh', 'connect']],
  ['that is missing', undefined, 1000, false, ['refresh', 'connect']],
  ["that has ended like the session, by the phone's wrong clock", -70, -1, false, ['refresh', 'connect']],
  ['that has ended like the session', -70, -1, true, ['refresh']],
])('a start with an access token %s', async (_, access, refresh, isOver, asked) => {
  mockIsOver = isOver;
  const decodedTokens = { accessToken: inSeconds(access), refreshToken: inSeconds(refresh) };
  storedTexts.set('user', JSON.stringify({ decodedTokens }));
  expect(await connectAtStart()).toBe(!isOver);
  expect(mockAsked).toEqual(asked);
});

test('tokens that an earlier version kept in the open go on in the protected storage', async () => {
  storedTexts.set('user', JSON.stringify({ email: 'a@example.com', accessToken: 'A', refreshToken: 'R' }));
  // Both calls come before the client is ready, and must share one build.
  const [client, same] = await Promise.all([getCoreClient(), getCoreClient()]);
  expect(same).toBe(client);
  expect(mockMade.mock.calls).toEqual([
    [expect.objectContaining({ accessToken: 'A', refreshToken: 'R', client_id: 'kalvora-ios' })],
  ]);
  expect(Array.from(storedCredentials.values())).toEqual(['A', 'R']);
  expect(JSON.parse(storedTexts.get('user')!)).toEqual({ email: 'a@example.com' });
});

/**
 * Only the middle part of the token, its claims, is filled.
 */
const tokenOf = (sub: string) => `.${btoa(JSON.stringify({ sub }))}.`;

test.each([
  ['a removed installation has left behind', undefined],
  ['are not of whom the saved data are', { decodedTokens: { accessToken: { sub: 'ben' } } }],
])('tokens that %s are of no use', async (_, user) => {
  if (user) {
    storedTexts.set('user', JSON.stringify(user));
  }
  storedCredentials.set('ACCESS_TOKEN_STORAGE_KEY', tokenOf('ann'));
  await getCoreClient();
  expect(mockMade).toHaveBeenCalledWith(expect.objectContaining({ accessToken: undefined }));
  expect(storedCredentials.size).toBe(0);
});
