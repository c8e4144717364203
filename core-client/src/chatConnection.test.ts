/*
 * Runs whole clients against a fake service, on fake time, to pin down when the chat connection
 * opens, retries, gives up and lets waiting requests or messages go. A test steers the service
 * through `answers`, `isReachable`, `cutChatLinks` and `raise`, moves the clock with `pass`, then
 * compares the recorded connection events or the requests that the service was asked. The exact
 * milliseconds follow from the constants in chatConnection.ts and calls.ts, so a change there has
 * to be carried over to here.
 */
import type { CoreClient, OutgoingMessage } from './index.ts';
import { FakeService, recordEvents, silence, tokens } from './testing/fakeService.ts';

let service: FakeService;

beforeEach(() => {
  jest.useFakeTimers();
  // The longest delay each time.
  jest.spyOn(Math, 'random').mockReturnValue(0);
  service = new FakeService();
});

afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

/**
 * Promise callbacks run too while the clock moves, so `pass(0)` lets pending work go on without
 * any time going by.
 */
const pass = (milliseconds: number) => jest.advanceTimersByTimeAsync(milliseconds);

const message = (id: string): OutgoingMessage => ({
  id,
  conv_id: 'c1',
  to: 'ben@chat',
  body: 'Hello',
  type: 'chat',
  references: [],
  acknowledgedStatus: 'SENT',
});

test('requests that are made too early wait for the connection, and joint calls of `connect` report once', async () => {
  const client = service.client(tokens('ann'));
  const events = recordEvents(client);
  const updated_at = new Date('2031-05-06T07:08:09.010Z');
  service.answers['chat.getMergeViews'] = () => ({ items: [{ id: 'c1', updated_at }], rsm: { count: 1 } });

  const chat = await client.XMPP.getClient();
  const list = chat.getMergeViews({});
  await pass(5_000);
  // The two joint calls share one attempt, and the call after them finds the line in place, so
  // just one event is emitted.
  await Promise.all([client.XMPP.connect(), client.XMPP.connect()]);
  await client.XMPP.connect();

  expect((await list).items[0]!.updated_at).toEqual(updated_at);
  expect(events).toEqual(['CONNECTED_XMPP']);
});

test('timeout: a request fails without a connection, and without an answer', async () => {
  const client = service.client(tokens('ann'));
  const chat = await client.XMPP.getClient();
  // The expectation is attached before the clock moves, so that the rejection already has a
  // handler when it comes.
  const unconnected = expect(chat.getRecentCalls()).rejects.toMatchObject({ message: 'Promise timed out.' });
  await pass(30_000);
  await unconnected;

  service.answers['VoiceApp.getVoiceApps'] = () => silence;
  const unanswered = expect(client.VoiceApp.getVoiceApps()).rejects.toMatchObject({
    message: 'Promise timed out.',
  });
  await pass(30_000);
  await unanswered;
});

test('disconnecting or signing out during a call hangs up first', async () => {
  const client = service.client(tokens('ann'));
  // Connects each time, since `disconnect` has closed the line before the second call rings.
  const ring = async (callId: string) => {
    await client.XMPP.connect();
    service.raise('call:incoming', { callId, peer: 'ben@chat.example/phone', callerId: '' });
  };
  await ring('c1');
  await client.XMPP.disconnect();
  await ring('c2');
  await client.Auth.logout();
  // `disconnect` has to end the calls before it closes the line: `endAll` asks the service for
  // nothing once the link is down.
  expect(service.asked('media.end').map(({ args }) => args[0])).toEqual(['c1', 'c2']);
});

test('race: a call that the user has given up while offline doesn’t ring after the connection is back', async () => {
  const client = service.client(tokens('ann'));
  await client.XMPP.connect();
  const chat = await client.XMPP.getClient();
  const transceiver = { receiver: { track: {} }, sender: {} };
  // Has just the members that MediaLink needs to make an offer and to close.
  const connection = {
    addTransceiver: () => transceiver,
    createOffer: async () => ({}),
    setLocalDescription: async () => {},
    localDescription: { sdp: 'offer' },
    close() {},
  };
  // `new` on a function that returns an object yields that object, so the links made here share
  // one connection.
  Object.assign(globalThis, { RTCPeerConnection: jest.fn(() => connection) });
  const session = chat.getJingle().createMediaSession('ben@chat.example', 'c1');
  service.answers['media.call'] = () => silence;
  const calling = expect(session.start({} as never)).rejects.toThrow();
  await pass(0);
  service.isReachable = false;
  // Forgets the first `media.call`, so that the list below starts with what goes out after the
  // link is lost.
  service.requests = [];
  client.XMPP.onConnectionDown();
  // As long as the patience for calls without media, so the session is given up before the link
  // returns.
  await pass(10_000);
  service.isReachable = true;
  service.answers['media.call'] = () => ({ sdp: 'answer' });
  client.XMPP.onConnectionUp();
  await calling;
  const asked = service.requests.filter(({ operation }) => operation.startsWith('media.'));
  // The call still reaches the service with the new link, and `media.end` has to follow to take it
  // back.
  expect(asked.map(({ operation }) => operation)).toEqual(['media.call', 'media.end']);
});

test('retry: a lost connection is restored after growing delays, with the same handlers, until disconnect', async () => {
  const client = service.client(tokens('ann'));
  const presences: unknown[] = [];
  const chat = await client.XMPP.getClient();
  // Registered once, before the first connection; the handler has to outlive the line, since
  // events of later lines go through the same emitter.
  chat.on('presence', (presence) => presences.push(presence.type));
  await client.XMPP.connect();
  const events = recordEvents(client);

  service.isReachable = false;
  service.cutChatLinks();
  // The first retry comes after 1 s and the second 2 s later; both fail. The third is due another
  // 4 s on, so 3,999 ms show nothing new and one more millisecond starts it.
  await pass(1_000 + 2_000);
  service.isReachable = true;
  await pass(3_999);
  const failedTwice = [
    'RECONNECTING_XMPP',
    'RECONNECT_FAILURE_XMPP',
    'RECONNECTING_XMPP',
    'RECONNECT_FAILURE_XMPP',
  ];
  expect(events).toEqual(['DISCONNECTED_XMPP', ...failedTwice]);
  await pass(1);
  expect(events.slice(5)).toEqual(['RECONNECTING_XMPP', 'RECONNECT_SUCCESS_XMPP']);

  service.raise('presence', { type: 'available' });
  expect(presences).toEqual(['available']);

  await client.XMPP.disconnect();
  // A hint about the network must not bring back a connection that was stopped on purpose.
  client.XMPP.onConnectionUp();
  await pass(120_000);
  expect(events.slice(7)).toEqual(['DISCONNECTED_XMPP']);
});

test('retry: a connection that is dropped again and again has growing delays, until one lasts', async () => {
  const client = service.client(tokens('ann'));
  await client.XMPP.connect();
  const waits: number[] = [];
  // Cuts the link and counts the time until the next `chat.open` in steps of 500 ms, so a wait is
  // rounded up to the next step.
  const drop = async () => {
    const opened = service.asked('chat.open').length;
    service.cutChatLinks();
    for (waits.push(0); service.asked('chat.open').length === opened; waits[waits.length - 1]! += 500) {
      await pass(500);
    }
  };
  for (let drops = 0; drops < 8; drops++) {
    await pass(2_000);
    await drop();
  }
  // These connections last about 2 s, under the 30 s that count as steady. The first two are put
  // down to bad luck and wait 1 s; from the third on the wait doubles, and the seventh would get
  // 32 s but is capped at 30 s.
  expect(waits).toEqual([1_000, 1_000, 2_000, 4_000, 8_000, 16_000, 30_000, 30_000]);
  jest.spyOn(Math, 'random').mockReturnValue(0.9999);
  await drop();
  // With random close to 1 the wait is nearly halved: 30,000 * (1 - 0.49995) is 15,001.5 ms, which
  // the steps of 500 round up to 15,500.
  expect(waits.at(-1)).toBe(15_500);
  // Long enough for the connection to count as steady, which sets the row of short ones back to
  // zero and the next wait to 1 s at most.
  await pass(30_000);
  await drop();
  expect(waits.at(-1)).toBeLessThanOrEqual(1_000);
});

// The last value is how long the restart may take. An attempt stuck in `chat.open` has a line that
// can be closed, so it begins anew at once. One that waits for a token has no line yet and goes on
// only when the refresh fails.
test.each([
  ['the chat', 'chat.open', tokens('ann'), 0],
  ['a new token', 'session.refresh', tokens('ann', -61), 10_000],
] as const)(
  'retry: an attempt that waits for %s on a network that the phone has left goes on over the next one',
  async (...example) => {
    const [, operation, saved, patience] = example;
    const client = service.client(saved);
    const events = recordEvents(client);
    const { [operation]: answer } = service.answers;
    Object.assign(service.answers, { [operation]: () => silence, 'chat.ping': () => silence });
    const connecting = client.XMPP.connect();
    await pass(5_000);
    service.answers[operation] = answer;
    // The attempt is 5 s old and the limit for a hanging one is 4 s, so the timer is due
    // immediately.
    client.XMPP.onConnectionUp();
    await pass(patience);
    await connecting;
    expect(events.at(-1)).toBe('CONNECTED_XMPP');
  },
);

test('timeout: a request on a dead connection fails early', async () => {
  const client = service.client(tokens('ann'));
  await client.XMPP.connect();
  const chat = await client.XMPP.getClient();
  service.answers['chat.ping'] = () => silence;
  service.answers['chat.closeConversation'] = () => silence;
  const asking = expect(chat.closeConversation('c1')).rejects.toMatchObject({ code: 'CONNECTION_LOST' });
  // After 2 s without an answer a ping goes out, and 10 s later its silence closes the line, well
  // before the usual timeout of the request.
  await pass(12_000);
  await asking;
});

test('all links are closed after disconnect, and opened again by the next request', async () => {
  const client = service.client(tokens('ann'));
  await client.XMPP.connect();
  await client.VoiceApp.getVoiceApps();
  // One link carries the chat, the other the requests outside it.
  expect(service.openLinks).toBe(2);
  await client.XMPP.disconnect();
  expect(service.openLinks).toBe(0);
  // Needs no expectation: it would reject or hang if no new link were opened.
  await client.VoiceApp.getVoiceApps();
});

test('after a change of networks no request is sent over the old link', async () => {
  const client = service.client(tokens('ann'));
  await client.VoiceApp.getVoiceApps();
  expect(service.openLinks).toBe(1);
  client.XMPP.onConnectionUp();
  // The link is idle, so it can be closed right away; below, one with an open request stays until
  // the answer is there.
  expect(service.openLinks).toBe(0);

  let answer = () => {};
  service.answers['VoiceApp.getVoiceApps'] = () =>
    new Promise<void>((resolve) => {
      answer = resolve;
    });
  const waiting = client.VoiceApp.getVoiceApps();
  // Lets the request reach the service, which puts the real resolver into `answer`; before that,
  // calling it would do nothing.
  await pass(0);
  client.XMPP.onConnectionUp();
  await client.LocationService.getTimezones();
  // The old link still waits for its answer while the new request has opened another.
  expect(service.openLinks).toBe(2);
  answer();
  await waiting;
  expect(service.openLinks).toBe(1);
});

test('when the chat link is lost, the other link is no longer used, since it may be dead as well', async () => {
  const client = service.client(tokens('ann'));
  await client.XMPP.connect();
  await client.VoiceApp.getVoiceApps();
  expect(service.openLinks).toBe(2);
  service.cutChatLinks();
  // Too short for the retry, which waits 1 s, so the chat link isn't back yet and isn't counted.
  await pass(0);
  expect(service.openLinks).toBe(0);
});

test('the hints about the network drop the connection and restore it at once', async () => {
  const client = service.client(tokens('ann'));
  await client.XMPP.connect();
  const events = recordEvents(client);

  client.XMPP.onConnectionDown();
  // While the network is known to be down no retry is scheduled, however long it takes.
  await pass(60_000);
  expect(events).toEqual(['DISCONNECTED_XMPP']);
  client.XMPP.onConnectionUp();
  await pass(0);
  expect(events.slice(1)).toEqual(['RECONNECTING_XMPP', 'RECONNECT_SUCCESS_XMPP']);
});

test.each([
  ['after a while', 30_000, () => {}],
  ['after a change of networks', 0, ({ XMPP }: CoreClient) => XMPP.onConnectionUp()],
])('timeout: a connection without any answer counts as lost %s', async (_when, wait, happen) => {
  const client = service.client(tokens('ann'));
  await client.XMPP.connect();
  const events = recordEvents(client);
  service.answers['chat.ping'] = () => silence;

  happen(client);
  // The regular ping goes out after 30 s, the one after a change of networks at once; either has
  // 10 s to be answered. The retry would come 1 s later, so the loss is the last event.
  await pass(wait + 10_000);
  expect(events).toEqual(['DISCONNECTED_XMPP']);
});

// The chat takes a token until 60 s after its expiry: 30 s are within that, 61 s are just beyond
// it.
test.each([
  { secondsLeft: -30, refreshes: 0 },
  { secondsLeft: -61, refreshes: 1 },
])('connecting with $secondsLeft s left of the access token takes $refreshes refreshes', async (example) => {
  const client = service.client(tokens('ann', example.secondsLeft));
  await client.XMPP.connect();
  expect(service.asked('session.refresh')).toHaveLength(example.refreshes);
});

test.each([
  ['the service is out of reach', tokens('ann')],
  ['the session can not be renewed', tokens('ann', -61)],
])('retry: a connect that fails because %s is reported, and repeated until it succeeds', async (_, saved) => {
  const client = service.client(saved);
  const events = recordEvents(client);
  service.isReachable = false;

  await expect(client.XMPP.connect()).rejects.toThrow();
  expect(events).toEqual(['CONNECTION_ERROR_XMPP']);
  await pass(1_000);
  service.isReachable = true;
  await pass(2_000);
  // Though there never was a connection, the attempts after the first failure count as restoring
  // and so report the `RECONNECT` events.
  expect(events.slice(1, 4)).toEqual(['RECONNECTING_XMPP', 'RECONNECT_FAILURE_XMPP', 'RECONNECTING_XMPP']);
  expect(events.at(-1)).toBe('RECONNECT_SUCCESS_XMPP');
});

test('there is no connection without a call of `connect`, or without a session', async () => {
  const client = service.client(tokens('ann'));
  // The client has a session but was never told to connect, so the hint must not open anything.
  client.XMPP.onConnectionUp();
  const stranger = service.client();
  await expect(stranger.XMPP.connect()).rejects.toThrow();
  // Recording starts after the rejection, so the list covers just the minute in which no retry may
  // follow.
  const events = recordEvents(stranger);
  await pass(60_000);
  expect(service.asked('chat.open')).toEqual([]);
  expect(events).toEqual([]);
});

test('the initial presence is not sent before the app does it', async () => {
  const client = service.client(tokens('ann'));
  const isHeld = () =>
    service
      .asked('chat.open')
      .map(({ args }) => (args[0] as { noInitialPresence: boolean }).noInitialPresence);
  const reconnect = async () => {
    service.cutChatLinks();
    // Enough both times: the first two short connections in a row don't lengthen the wait of 1 s.
    await pass(1_000);
  };

  await client.XMPP.connect(true);
  await reconnect();
  await (await client.XMPP.getClient()).sendPresence();
  await reconnect();
  // The wish to hold the presence survives the first reconnect; sending a presence ends it, so the
  // third opening no longer asks for it.
  expect(isHeld()).toEqual([true, true, false]);
});

test('the next user gets neither the connection nor the waiting requests of the former one', async () => {
  const client = service.client(tokens('ann'));
  const chat = await client.XMPP.getClient();
  await client.XMPP.connect();
  // Takes the link away, so that the request and the message below are both kept back when the
  // user changes.
  client.XMPP.onConnectionDown();
  const waiting = expect(chat.closeConversation('of-ann')).rejects.toThrow();
  chat.sendMessage(message('of-ann'));
  const ben = tokens('ben');
  service.answers['Auth.login'] = () => ben;

  await client.Auth.login('ben@example.com', 'secret');
  await client.XMPP.connect();

  await waiting;
  expect(service.asked('chat.closeConversation')).toEqual([]);
  expect(service.asked('chat.sendMessage')).toEqual([]);
  // The first opening was the former user's; the second has to carry the new user's token.
  expect(service.asked('chat.open')[1]!.args).toEqual([
    { accessToken: ben.accessToken, noInitialPresence: false },
  ]);
});

test('retry: a message that the service refuses is only sent again on request', async () => {
  const client = service.client(tokens('ann'));
  const chat = await client.XMPP.getClient();
  await client.XMPP.connect();
  service.answers['chat.sendMessage'] = () => Promise.reject({ message: 'Too long', code: 400 });
  chat.sendMessage(message('refused'));
  await pass(0);
  service.cutChatLinks();
  // Long enough for the reconnect, after which the outbox must leave the refused message alone.
  await pass(1_000);
  expect(service.asked('chat.sendMessage')).toHaveLength(1);
  await expect(chat.resendMessage('c1', 'refused')).rejects.toThrow('Too long');
});

test('what a lost connection has left goes out again only if the app lets it, in order and before what is written since', async () => {
  const decide: Record<string, (mayGo: boolean) => void> = {};
  // Covers both kinds of answer: `late` and `old` are decided at once, the others when the test
  // calls their entry in `decide`.
  const mayResend = ({ id }: OutgoingMessage): boolean | Promise<boolean> =>
    id !== 'late' &&
    (id === 'old' ||
      new Promise((resolve) => {
        decide[id] = resolve;
      }));
  const client = service.client(tokens('ann'), { mayResend });
  const chat = await client.XMPP.getClient();
  for (const id of ['late', 'old', 'first', 'second', 'taken']) {
    chat.sendMessage(message(id));
  }
  await client.XMPP.connect();
  chat.sendMessage(message('new'));
  // The app repeats what has had no answer for a while.
  chat.resendMessage('c1', 'taken');
  await pass(0);
  const sent = () => service.asked('chat.sendMessage').map(({ args }) => (args[0] as OutgoingMessage).id);
  // `first` is still undecided and holds back what comes after it, even `new`, which needs no
  // decision.
  expect(sent()).toEqual(['old']);
  decide.taken!(false);
  // Decided before `first`, yet it has to go out after it: the order of writing counts, not that
  // of the decisions.
  decide.second!(true);
  await pass(0);
  decide.first!(true);
  await pass(0);
  expect(sent()).toEqual(['old', 'first', 'second', 'new']);
});

test('retry: a message can be sent again until it is acknowledged, also one of an earlier run', async () => {
  const client = service.client(tokens('ann'));
  const chat = await client.XMPP.getClient();
  await client.XMPP.connect();

  chat.sendMessage(message('new'));
  const sms = { ...message('sms'), fromNumber: 'automatic' };
  // Only hands the messages over; nothing is sent until `resendMessage` asks for one by its id.
  await chat.reloadMessagesToResend([message('old'), sms]);
  await chat.resendMessage('c1', 'new');
  await chat.resendMessage('c1', 'old');
  expect(service.asked('chat.sendMessage').map(({ args }) => args)).toEqual([
    [message('new')],
    [message('new')],
    [message('old')],
  ]);
  await chat.resendMessage('c1', 'sms');
  // The message with a `fromNumber` goes out as an SMS, through the other operation, without the
  // caller saying so.
  expect(service.asked('chat.sendSMSMessage').map(({ args }) => args)).toEqual([[sms]]);

  service.raise('kv:message:ack', { id: 'new', archive: { id: 'a1' }, conv: { id: 'c1' } });
  // Once acknowledged, the message is no longer kept, so there is nothing to repeat.
  await expect(chat.resendMessage('c1', 'new')).rejects.toThrow();
});
