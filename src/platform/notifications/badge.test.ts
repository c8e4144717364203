import { Platform } from 'react-native';

const mockSet = jest.fn(async (_count: number) => true);
jest.mock('expo-notifications', () => ({ setBadgeCountAsync: mockSet }));

const { badge } = jest.requireActual<typeof import('./badge')>('./badge');

test.each([
  ['android', [[2]]],
  ['ios', [[2], [0]]],
] as const)('on %s no number leaves the tray as it is', (system, asked) => {
  jest.replaceProperty(Platform, 'OS', system);
  mockSet.mockClear();
  badge.set(2);
  badge.set(0);
  expect(mockSet.mock.calls).toEqual(asked);
});
