/*
 * Runs a real `CallsStore` against fakes, so that a test decides what the service answers and when
 * an event or a connection comes. `startCalls` puts the store among stubbed neighbours and
 * initialises it. Listeners registered through the fake chat end up in `listeners`, where `raise`
 * finds them, and each media session created through it is kept in `outgoing`, where a test can
 * connect it. Both live as long as the module: `startCalls` empties `outgoing`, but leaves
 * `listeners` and the mocks of `service` as they are.
 */
import type { CallRecord, ChatEvents, MediaSession } from 'core-client';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { CallsStore, OutgoingCall } from '../calls/CallsStore';
import type { Call } from '../calls/call/Call';
import { phoneAudio } from '../platform/calls/__mocks__/inCallAudio';
import { setStores } from './stores';

/**
 * A calls store for tests that play the service and the other sides of the calls themselves:
 * `jest.mock('../app/session/coreClient', () => require('../testing/steeredCalls').coreClient)`.
 */

export const ANN = 'ann@chat.kalvora.example';
export const BEN = 'ben@chat.kalvora.example';
const ME = 'me@chat.kalvora.example';

/** A media session that records what happens to it. */
export interface SteeredSession extends MediaSession {
  streams: MediaStream[];
  isOpen: boolean;
  connect(): void;
}

export function sessionWith(jid: string, sid: string, cid = ''): SteeredSession {
  const handlers: ((session: unknown, state: 'connected') => void)[] = [];
  const session: SteeredSession = {
    sid,
    peerID: `${jid}/phone`,
    cid,
    streams: [],
    isOpen: true,
    pc: { getStats: async () => [] },
    addStream: (stream) => void session.streams.push(stream),
    start: jest.fn(),
    accept: jest.fn(),
    end: jest.fn(() => {
      // Only the flag changes: the streams stay in the list, and no handler hears of the end.
      session.isOpen = false;
    }),
    mute: jest.fn(),
    unmute: jest.fn(),
    switchStream: jest.fn((former, next, done) => {
      // Streams are compared by identity. If `former` isn't in the list, nothing is replaced, but
      // `done` still runs, and before `switchStream` returns.
      session.streams = session.streams.map((stream) => (stream === former ? next : stream));
      done();
    }),
    // The event's name is ignored, so `connect` calls every handler with `connected`, whatever it
    // was registered for.
    on: (_, handler) => void handlers.push(handler),
    connect: () => {
      for (const handler of handlers) {
        handler(session, 'connected');
      }
    },
  };
  return session;
}

/**
 * A new mock each time, so that calls of `hold` don't count for `resume`.
 */
const answer = () => jest.fn(async () => {});

/** The fake service for calls. Each operation can be made to fail or to wait. */
export const service = {
  hold: answer(),
  resume: answer(),
  disconnect: answer(),
  transfer: answer(),
  redirect: answer(),
  manageRecordTheCall: answer(),
  getCallsList: jest.fn(async (): Promise<Partial<CallRecord>[]> => []),
  getGroupCallInfo: jest.fn(async (): Promise<object> => ({})),
  muteGroupCallParticipant: answer(),
  unmuteGroupCallParticipant: answer(),
  startGroupCall: jest.fn(async (): Promise<object> => ({})),
  getGroupCallJoinInstructions: jest.fn(async (): Promise<object> => ({})),
  getCallThruAccessNumbers: jest.fn(async (): Promise<object[]> => []),
  makeCallBackCall: answer(),
  makeCallThruCall: answer(),
  prices: jest.fn(async (_: { numbers: string[] }) => ({ currency: 'USD', prices: [0] })),
  getFeedbackQuestions: jest.fn(async (): Promise<object> => ({})),
  addFeedback: answer(),
};

/** By default no number is valid. */
export const locationService = {
  getPhoneNumbersLocation: jest.fn(async (numbers: string[]) =>
    numbers.map(() => ({ country_code: '', formats: { e164: '' }, valid: false })),
  ),
};

/** The sessions of the user's outgoing calls. */
export const outgoing: SteeredSession[] = [];

/**
 * Holds one listener per event. A later one replaces the earlier one.
 */
const listeners = new Map<string, (...payload: never[]) => void>();
const listen = (event: string, listener: (...payload: never[]) => void) =>
  void listeners.set(event, listener);

export function raise<Name extends keyof ChatEvents>(event: Name, ...payload: ChatEvents[Name]): void {
  // Throws if nobody listens to the event. What a listener does asynchronously isn't awaited, so
  // `settle` has to follow before its results are checked.
  listeners.get(event)!(...(payload as unknown as never[]));
}

const chat = {
  on: listen,
  getPhoneNumberJid: (number: string) => `${number}@number.kalvora.example`,
  getJingle: () => ({
    config: {},
    createMediaSession(jid: string, id: string) {
      const session = sessionWith(jid, id);
      outgoing.push(session);
      return session;
    },
  }),
};

export const coreClient = {
  getCoreClient: async () => ({
    Call: service,
    LocationService: locationService,
  }),
  getChatClient: async () => chat,
};

/** By default everybody is known and no call screen is open. */
export async function startCalls(stores: object = {}): Promise<CallsStore> {
  // Emptied in place, since tests hold this same array.
  outgoing.length = 0;
  for (const sound of Object.keys(phoneAudio)) {
    Object.assign(phoneAudio, { [sound]: false });
  }
  // Only now, since the store's module needs the client from above.
  const callsStore: CallsStore = new (require('../calls/CallsStore').CallsStore)();
  setStores({
    callsStore,
    appViewSettingsStore: { callsTransferHidden: false },
    conversationPeopleStore: {
      // Whatever the address, the person is Ann Lee, even for `BEN`.
      getConversationPersonByJid: () => ({ name: 'Ann Lee', isUnknown: false }),
      getConversationPeopleDetailsByJid: async () => {},
    },
    conversationsStore: { getConversationById: () => undefined, downloadConversationById: async () => {} },
    navigationStore: { isRouteInStack: () => false, isOneOfCallsView: false, updateStatusBarColor() {} },
    userStore: {
      jid: ME,
      uniqueLocalId: '1',
      throwIfOtherUser() {},
      async ask(this: { throwIfOtherUser(): void }, request: (client: object) => unknown) {
        const answer = await request(await coreClient.getCoreClient());
        // Checked after the answer, and through `this`, so a test that replaces `throwIfOtherUser`
        // can make a late answer fail.
        this.throwIfOtherUser();
        return answer;
      },
    },
    ...stores,
  });
  await callsStore.init();
  return callsStore;
}

/** Starts a call, and yields it once the other phone could ring. */
export async function place(call: OutgoingCall): Promise<Call> {
  // Not awaited yet, so that `settle` runs while the call is being placed. A failure of
  // `initiateCall` still reaches whoever awaits `place`.
  const placed = StoreAwareModel.stores.callsStore.initiateCall(call);
  await settle();
  return placed;
}

/** Runs everything that doesn't wait for time or the network. */
export async function settle(): Promise<void> {
  // Each turn lets all pending promise callbacks run before the next timer. Work that chains more
  // than five timers isn't over afterwards, and with a faked `setTimeout` this waits until
  // somebody advances the clock.
  for (let turn = 0; turn < 5; turn++) {
    await new Promise((resolve) => setTimeout(resolve));
  }
}
