/**
 * Runs the real badge with and without the native module, which the cases swap in the shared
 * `mockModules`.
 */
const mockNative = { clearBadge: jest.fn(async () => true) };
const mockModules: { kalvoraNative: typeof mockNative | null } = { kalvoraNative: null };
const mockSet = jest.fn(async (_count: number) => true);
jest.mock('../../../modules/kalvora-native', () => mockModules);
jest.mock('expo-notifications', () => ({ setBadgeCountAsync: mockSet }));

/**
 * Loaded only here, after the mocks' constants have got their values.
 */
const { badge } = jest.requireActual<typeof import('./badge')>('./badge');

// With the native module the 0 goes to `clearBadge`, so the library is asked for the 2 alone.
test.each([
  ['Android', mockNative, [[2]], 1],
  ['iOS', null, [[2], [0]], 0],
])('on %s a 0 removes the number and leaves the tray as it is', (_system, native, asked, cleared) => {
  mockModules.kalvoraNative = native;
  mockSet.mockClear();
  badge.set(2);
  badge.set(0);
  expect(mockSet.mock.calls).toEqual(asked);
  expect(mockNative.clearBadge).toHaveBeenCalledTimes(cleared);
  mockNative.clearBadge.mockClear();
});
