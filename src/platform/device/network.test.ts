/**
 * Drives the real network module with a made-up phone, whose state and address the test changes
 * before it sends a report.
 */
let mockPhone = { type: 'WIFI', isConnected: true, address: '192.168.1.5' };
let mockTell: (state: object) => void;

jest.mock('expo-network', () => ({
  ...jest.requireActual('expo-network/src/Network.types'),
  // Keeps the module's own listener, so that the test can call it as the system would.
  addNetworkStateListener: (listener: typeof mockTell) => {
    mockTell = listener;
  },
  getIpAddressAsync: async () => mockPhone.address,
  getNetworkStateAsync: async () => mockPhone,
}));

const { network } = jest.requireActual<typeof import('./network')>('./network');

test('only another network is a change, however often the system reports', async () => {
  const changes: string[] = [];
  network.onChange(({ type }) => changes.push(type));
  const report = async (news: Partial<typeof mockPhone>) => {
    mockPhone = { ...mockPhone, ...news };
    mockTell(mockPhone);
    // The listener waits for the address before it decides, so its promises have to settle first.
    await new Promise(setImmediate);
    // Empties the list, so that each report yields just its own changes.
    return changes.splice(0);
  };
  expect(await network.getState()).toEqual({ type: 'wifi' });
  expect(await report({})).toEqual([]);
  // The type is still Wi-Fi, but the new address makes it another network.
  expect(await report({ address: '10.0.0.7' })).toEqual(['wifi']);
  expect(await report({})).toEqual([]);
  expect(await report({ type: 'NONE', isConnected: false })).toEqual(['none']);
  // A connection without a known type counts as "other", not as offline.
  expect(await report({ type: 'UNKNOWN', isConnected: true })).toEqual(['other']);

  // What somebody has found by asking is no news, but what comes after it is.
  mockPhone = { ...mockPhone, type: 'NONE' };
  // Asking also stores the network as the known one, so the same report afterwards is silent.
  await network.getState();
  expect(await report({})).toEqual([]);
  expect(await report({ type: 'WIFI' })).toEqual(['wifi']);
});
