/*
 * Drives a CallsStore through steered sessions, service answers and device mocks, and checks which
 * call is active, on hold, ringing or gone afterwards. Two sources of events are raised
 * separately: "jingle:" events belong to a media session, "kv:call:" events come from the service
 * and name a call by its id. Races are built by keeping a promise back (microphone, hold, accept
 * or list), raising the competing event, and then letting the promise go. Calling settle() in
 * between lets pending steps run, so its place decides which side of a race comes first.
 */
import { runInAction } from 'mobx';
import { ConnectionStore, XmppConnectionState } from '../app/connection/ConnectionStore';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { ParticipantPhone } from '../people/customers/ParticipantPhone';
import { callMedia, liveTracks } from '../platform/calls/__mocks__/callMedia';
import { phoneAudio, takeSound } from '../platform/calls/__mocks__/inCallAudio';
import { swipeAway } from '../platform/lifecycle/__mocks__/swipedAway';
import {
  ANN,
  BEN,
  outgoing,
  place,
  raise,
  type SteeredSession,
  service,
  sessionWith,
  settle,
  startCalls,
} from '../testing/steeredCalls';
import type { CallsStore } from './CallsStore';

// Jest hoists this above the imports, so the factory has to require the module itself. Within a
// test file that yields the same module instance as the import, which is why changing `service`
// here also changes what the store calls.
jest.mock('../app/session/coreClient', () => require('../testing/steeredCalls').coreClient);

let store: CallsStore;

beforeEach(async () => {
  // Clears recorded calls only: implementations set with mockResolvedValue survive it, so a test
  // that sets one has to put it back itself.
  jest.clearAllMocks();
  store = await startCalls();
});

// Closes what a test has left running, as tracks and phone audio are read from shared mocks and
// would otherwise show up in the next test.
afterEach(() => store.endAllCalls());

/**
 * Undefined once the call has ended, because getCallByJid passes over ended calls even while they
 * are still in the map.
 */
const stateOf = (jid: string) => store.getCallByJid(jid)?.state;

/** A call with Ann that she has answered. */
async function talk(): Promise<SteeredSession> {
  // Has to be awaited: the store creates the media session only after other calls are left and the
  // microphone is open, so `outgoing` has no entry for this call before that.
  await place({ jid: ANN });
  const session = outgoing.at(-1)!;
  raise('jingle:accepted', session);
  return session;
}

/**
 * The default session id depends on the number alone. A second call from the same number needs its
 * own id, or it counts as a repetition of the first.
 */
function ring(jid = ANN, sid = `from ${jid}`): SteeredSession {
  const session = sessionWith(jid, sid);
  raise('jingle:incoming', session);
  return session;
}

const answer = () => store.answerCall(store.ringingCalls[0]!);

const disconnect = ({ sid }: SteeredSession) =>
  raise('kv:call:call-disconnected', { call_id: sid, status: 'success' });

const answered = ({ sid }: SteeredSession) =>
  raise('kv:call:call-answered', { call_id: sid, status: 'success' });

/** Keeps the user's permission back; yields the operation that gives it. */
function askForMicrophone(): () => void {
  // The replacement holds for one request only. When it calls capture again after the permission,
  // that call reaches the ordinary mock and yields a stream.
  const { promise, resolve } = Promise.withResolvers<void>();
  callMedia.capture.mockImplementationOnce(async (wanted) => {
    await promise;
    return callMedia.capture(wanted);
  });
  return resolve;
}

/**
 * Functions rather than values, because the store is created anew before each test. Crossed with
 * the five stages below, the six endings give 30 cases.
 */
const endings: [string, (session: SteeredSession) => unknown][] = [
  ['the user hangs up', () => store.getCallByJid(ANN)!.end()],
  [
    'the other one hangs up',
    (session) => {
      // The session's end and the service's event both arrive for one hang-up, so the second has
      // to find nothing left to do. The next ending leaves the first one out.
      raise('jingle:terminated', session);
      disconnect(session);
    },
  ],
  ['only the service tells of its end', disconnect],
  ['it is transferred', () => store.getCallByJid(ANN)!.transfer(BEN)],
  ['it goes to voicemail', () => store.getCallByJid(ANN)!.sendToVoicemail()],
  ['the user signs out', () => store.resetState()],
];

const stages: [string, () => Promise<SteeredSession>][] = [
  [
    'called',
    async () => {
      // With video, so that the cases of this stage also show whether the camera is released.
      await place({ jid: ANN, video: true });
      const session = outgoing.at(-1)!;
      raise('jingle:ringing', session);
      return session;
    },
  ],
  ['ringing', async () => ring()],
  [
    'answered',
    async () => {
      const session = ring();
      await answer();
      return session;
    },
  ],
  ['active', talk],
  [
    'held',
    async () => {
      const session = await talk();
      await store.activeCall!.hold();
      return session;
    },
  ],
];

test('an ordinary phone call puts the call on hold, also when the phone has no data meanwhile', async () => {
  const { sid } = await talk();
  const call = store.activeCall!;
  // Only the first request fails. The call must be on hold here all the same, and the service has
  // to be told again later.
  service.hold.mockRejectedValueOnce(new Error('The connection was lost'));
  takeSound();
  // Checked without awaiting anything: a phone call takes the sound at once, so the state and the
  // muted track cannot wait for the service.
  expect(call.isOnHold).toBe(true);
  expect(liveTracks()).toMatchObject([{ enabled: false }]);
  await settle();
  // The user comes back before the service has heard of it, and still has it active.
  service.getCallsList.mockResolvedValueOnce([{ call_id: sid, participant_id: ANN, call_state: 'active' }]);
  // The list still says "active", but that is older than the hold made here and must not take the
  // call off hold.
  await store.getCallsDetails();
  const back = store.switchTo(call);
  await settle();
  // switchTo first waits until the service knows of the hold. Resuming before that would let the
  // repeated hold arrive last and silence the call again.
  expect(service.resume).not.toHaveBeenCalled();
  runInAction(() => {
    ConnectionStore.connectedOverXMPPState = XmppConnectionState.CONNECTED;
  });
  await back;
  // The failed request and its repetition after the connection is back, both before the single
  // resume.
  expect(service.hold.mock.calls).toEqual([[sid], [sid]]);
  expect(service.resume).toHaveBeenCalledTimes(1);
  expect(call.isActive).toBe(true);
  expect(liveTracks()).toMatchObject([{ enabled: true }]);
});

test('a call ends when the user swipes the app away, and one that rings goes on at their other devices', async () => {
  const session = await talk();
  const ringing = ring(BEN);
  swipeAway();
  // Ann's call would be cut off without this device, so it is ended. Ben's only rings, and closing
  // its session would refuse it for the user's other devices too.
  expect([session.isOpen, ringing.isOpen]).toEqual([false, true]);
  expect(liveTracks()).toEqual([]);
});

test('the other one is seen while their camera is on', async () => {
  const session = await talk();
  raise('jingle:unmute', session, { name: 'video' });
  expect(store.getCallByJid(ANN)!.remoteHasVideo).toBe(true);
  raise('jingle:mute', session, { name: 'video' });
  expect(store.getCallByJid(ANN)!.remoteHasVideo).toBe(false);
});

describe.each(stages)('microphone, camera and sessions are closed for a call that is %s when', (_, begin) => {
  test.each(endings)('%s', async (_ending, end) => {
    await end(await begin());
    await settle();
    expect(liveTracks()).toEqual([]);
    // Neither ringing nor in-call sound may stay on, whichever stage the call had reached.
    expect(Object.values(phoneAudio)).not.toContain(true);
    expect(store.ringingCalls).toEqual([]);
    expect(store.sortedCallsToRenderOnLists).toEqual([]);
  });
});

test.each([
  ['hung up', () => store.getCallByJid(ANN)!.end()],
  ['signed out', () => store.resetState()],
])('race: no call is placed when the user has %s while the microphone was being opened', async (_, end) => {
  const allow = askForMicrophone();
  await place({ jid: ANN });
  // Comes before the permission is given. The store looks at the call's state again once the
  // stream is open, and has to stop before it creates a session; the late stream must be closed as
  // well.
  end();
  allow();
  await settle();
  expect(outgoing).toEqual([]);
  expect(liveTracks()).toEqual([]);
});

test('race: a call whose caller hangs up while the user answers stays ended', async () => {
  await talk();
  const session = ring(BEN);
  const held = Promise.withResolvers<void>();
  // answerCall puts Ann on hold before it activates Ben's call. Keeping that answer back opens the
  // gap in which Ben hangs up.
  service.hold.mockReturnValueOnce(held.promise);
  const answering = answer();
  await settle();
  raise('jingle:terminated', session);
  held.resolve();
  await answering;
  expect(store.callsOnHold.map(({ jid }) => jid)).toEqual([ANN]);
  expect(store.activeCall).toBeUndefined();
  // answerCall carries on after the hold, so a call that ended meanwhile must be neither revived
  // nor accepted.
  expect(session.accept).not.toHaveBeenCalled();
});

test('a second call waits until the first is on hold, and only the second fails when that fails', async () => {
  await talk();
  service.hold.mockRejectedValueOnce(new Error('not now'));
  // While a call screen is in the stack, ended calls stay in the map. The failed call to Ben
  // therefore remains beside the next one, and lookups by his number must find the newer.
  Object.assign(StoreAwareModel.stores.navigationStore, { isRouteInStack: () => true });
  const refused = await place({ jid: BEN });
  expect([stateOf(ANN), refused.state]).toEqual(['ACTIVE', 'ENDED_ERROR']);
  await place({ jid: BEN });
  expect([stateOf(ANN), stateOf(BEN)]).toEqual(['ON_HOLD', 'CALLING_OUTGOING']);
});

test('race: a call is answered although the active one ends while it is being put on hold', async () => {
  const session = await talk();
  const ben = ring(BEN);
  // The hold fails because the call is gone. That still frees the user to speak, so the failure
  // must not reach answerCall, which would end Ben's call with an error.
  service.hold.mockImplementationOnce(async () => {
    disconnect(session);
    throw new Error('no such call');
  });
  await answer();
  expect(store.activeCall).toMatchObject({ jid: BEN, activeSession: ben });
});

test.each([
  ['talks to', () => {}],
  ['holds', () => store.activeCall!.hold()],
])('a call that the user %s goes on when another one comes from the same number', async (_, before) => {
  const former = ring(ANN, 's1');
  await answer();
  await before();
  // Remembered before the second call rings: false when the user talks, true when the call is
  // held. Ringing from the same number must not change either.
  const { isOnHold } = store.getCallById('s1')!;
  const next = ring(ANN, 's2');
  expect(store.ringingCalls.map(({ id }) => id)).toEqual(['s2']);
  expect(store.getCallById('s1')!.isOnHold).toBe(isOnHold);
  await answer();
  expect([former.isOpen, next.isOpen]).toEqual([true, true]);
  expect(store.activeCall).toMatchObject({ activeSession: next });
  expect(store.callsOnHold.map(({ id }) => id)).toEqual(['s1']);
});

test('a held call is resumed once the other one is held, so that the two never hear each other', async () => {
  await talk();
  await place({ jid: BEN });
  raise('jingle:accepted', outgoing.at(-1)!);
  const ann = store.getCallByJid(ANN)!;
  // switchTo holds the active call before it resumes the other, so a refused hold has to stop it
  // with both states unchanged.
  service.hold.mockRejectedValueOnce(new Error('not now'));
  await expect(store.switchTo(ann)).rejects.toThrow('not now');
  expect([stateOf(ANN), stateOf(BEN)]).toEqual(['ON_HOLD', 'ACTIVE']);
  expect(service.resume).not.toHaveBeenCalled();
  await store.switchTo(ann);
  expect([stateOf(ANN), stateOf(BEN)]).toEqual(['ACTIVE', 'ON_HOLD']);
  await ann.hold();
  // Now no call is active, so there is nothing to hold first and the resume follows directly.
  await store.switchTo(ann);
  expect(stateOf(ANN)).toBe('ACTIVE');
});

test('answering a call ends the outgoing one', async () => {
  await place({ jid: ANN });
  ring(BEN);
  await answer();
  // A late answer to the call that was already ended. It must not bring that call back beside
  // Ben's or open a second microphone.
  raise('jingle:accepted', outgoing[0]!);
  expect(store.sortedCallsToRenderOnLists.map(({ jid }) => jid)).toEqual([BEN]);
  expect(liveTracks()).toHaveLength(1);
});

describe('answered on another device, a call', () => {
  const record = { call_id: 's1', participant_id: ANN, call_state: 'active' };

  test.each([
    ['first', 'second'],
    ['second', 'first'],
  ])('falls silent here and goes on there when the end of the ringing is told %s', async (ended) => {
    // Set for good rather than once, since more than one event may cause the list to be loaded. It
    // is put back at the end of the test.
    service.getCallsList.mockResolvedValue([record]);
    const session = ring(ANN, 's1');
    const events = [() => raise('jingle:terminated', session), () => answered(session)];
    // The same two events in either order: the end of the session alone looks like a caller giving
    // up, and only the service tells that the call was answered.
    for (const tell of ended === 'first' ? events : events.reverse()) {
      tell();
    }
    await settle();
    expect(phoneAudio.isRinging).toBe(false);
    expect(store.activeCall).toMatchObject({ jid: ANN, isConnectedToThisDevice: false });
    // Disconnecting at the service would end the conversation on the other device.
    expect(service.disconnect).not.toHaveBeenCalled();
    service.getCallsList.mockResolvedValue([]);
  });
});

test('race: an answered call has sound although the service’s event comes before the media session’s', async () => {
  await place({ jid: ANN });
  const [session] = outgoing;
  // With an outgoing session open here, the service's event must not be read as an answer on
  // another device; the session's own event follows and brings the sound.
  answered(session!);
  raise('jingle:accepted', session!);
  expect(store.activeCall).toMatchObject({ activeSession: session, isConnectedToThisDevice: true });
  expect(phoneAudio.isInCall).toBe(true);
});

test('race: two who call each other are connected as soon as one of them answers', async () => {
  await place({ jid: ANN });
  const [own] = outgoing;
  const theirs = ring(ANN);
  await answer();
  expect(store.activeCall).toMatchObject({ activeSession: theirs });
  expect(own!.isOpen).toBe(false);

  await place({ jid: BEN });
  const toBen = outgoing.at(-1)!;
  const fromBen = ring(BEN);
  // Now the user's own call is answered while Ben's rings. The end of his session must stop the
  // ringing without touching the call that is connected.
  raise('jingle:accepted', toBen);
  raise('jingle:terminated', fromBen);
  expect(store.activeCall).toMatchObject({ jid: BEN, activeSession: toBen });
  expect(phoneAudio.isRinging).toBe(false);
});

test('race: two who answer each other at the same moment are in the call that the service has chosen', async () => {
  await place({ jid: ANN });
  const [own] = outgoing;
  const theirs = ring(ANN);
  const refused = Promise.withResolvers<void>();
  // Keeps accept pending, so that both calls are under way when the service connects the user's
  // own one.
  jest.mocked(theirs.accept).mockReturnValueOnce(refused.promise);
  const answering = answer();
  await settle();
  raise('jingle:accepted', own!);
  raise('jingle:terminated', theirs);
  // answerCall then ends their call with an error. The live tracks must be those of the own
  // session alone, so the microphone opened for the other has to be closed.
  refused.reject(new Error('no such call'));
  await answering;
  expect(store.activeCall).toMatchObject({ activeSession: own });
  expect([own!.isOpen, theirs.isOpen]).toEqual([true, false]);
  expect(own!.streams.flatMap((stream) => stream.getTracks())).toEqual(liveTracks());
});

test('calling somebody whose call is ringing answers that call', async () => {
  const allow = askForMicrophone();
  await place({ jid: ANN });
  // Ann's call arrives after the user has begun to call her. The store looks for it again once the
  // microphone is open, and answers it instead of creating a session.
  const first = ring(ANN);
  allow();
  await settle();
  expect(store.activeCall).toMatchObject({ activeSession: first });
  const second = ring(BEN);
  // Here the call rings beforehand, so it is answered without a new outgoing call.
  await place({ jid: BEN });
  expect(store.activeCall).toMatchObject({ activeSession: second });
  expect(outgoing).toEqual([]);
});

test('stale and duplicate events of sessions change nothing', async () => {
  const first = ring(ANN, 's1');
  raise('jingle:terminated', first);
  raise('jingle:incoming', first);
  expect(store.ringingCalls).toEqual([]);

  const next = ring(ANN, 's2');
  // Both calls have the same number, so an event matched by number instead of session would end
  // the wrong one.
  raise('jingle:terminated', first);
  expect(stateOf(ANN)).toBe('CALLING_INCOMING');
  store.getCallByJid(ANN)!.end();
  raise('jingle:incoming', next);
  const early = sessionWith(BEN, 's3');
  // The end overtakes the beginning. The id has to be remembered although no call was held for it,
  // or the phone would ring for a caller who is gone.
  raise('jingle:terminated', early);
  raise('jingle:incoming', early);
  expect(phoneAudio.isRinging).toBe(false);
  expect(store.calls.size).toBe(0);
  // The call still rings when the user has signed out and in again.
  store.resetState();
  raise('jingle:incoming', next);
  expect(phoneAudio.isRinging).toBe(true);
});

test('the phone rings until the last caller gives up', () => {
  const [ann, ben] = [ring(ANN), ring(BEN)];
  // Takes Ann's call out of ringing without a session event. Together with the next two lines it
  // leaves the ringing repeatedly, which must not silence Ben's.
  store.getCallByJid(ANN)!.setState('ACTIVE');
  store.getCallByJid(ANN)!.end();
  raise('jingle:terminated', ann);
  expect(phoneAudio.isRinging).toBe(true);
  raise('jingle:terminated', ben);
  expect(phoneAudio.isRinging).toBe(false);
});

test("a group's running call shows who joins and mutes while its former call is still on the screen", async () => {
  // Keeps the ended conference in the map. Both calls belong to g1, and the events below name only
  // the conversation, so they have to reach the one that runs.
  Object.assign(StoreAwareModel.stores.navigationStore, { isRouteInStack: () => true });
  const [first, next] = ['cr-1@conference.kalvora.example', 'team.g1@chat.kalvora.example'];
  await place({ jid: first, type: 'CONFERENCE', groupConversationId: 'g1' });
  store.getCallByJid(first)!.end();
  ring(next, 's2');
  await answer();
  await settle();
  raise('kv:call:participant-joined', { conversationId: 'g1', participantId: BEN, participantType: 'user' });
  raise('kv:call:participant-muted', { conversationId: 'g1', participantId: BEN });
  expect(store.activeCall!.conferenceMembers).toContainEqual({ id: BEN, muted: true, userJid: BEN });
});

test('race: a call that is put on hold while its microphone is being opened leaves none open', async () => {
  const allow = askForMicrophone();
  const session = ring();
  const record = { call_id: session.sid, participant_id: ANN, call_state: 'held' };
  // The first list lacks the call and the second has it on hold. The call must survive both,
  // although its session ends here.
  service.getCallsList.mockResolvedValueOnce([]).mockResolvedValueOnce([record]);
  const answering = answer();
  await settle();
  await store.activeCall!.hold();
  raise('jingle:terminated', session);
  // The stream arrives when the call no longer has a session here, so answerCall gives it up
  // instead of accepting.
  allow();
  await answering;
  expect(store.callsOnHold).toHaveLength(1);
  expect(liveTracks()).toEqual([]);
});

describe("the service's list", () => {
  const record = {
    call_id: 's9',
    participant_id: ANN,
    call_state: 'active',
    collect_feedback: 'yes',
  } as const;

  test('never ends a call whose microphone is on here', async () => {
    const { sid } = await talk();
    const { activeCall } = store;
    // The empty record stands first to show that one unusable entry does not keep the next from
    // being read.
    service.getCallsList.mockResolvedValueOnce([{}, { ...record, call_id: sid }]);
    await store.getCallsDetails();
    expect(activeCall!.collectFeedback).toBe(true);
    // A call missing from a list is taken as ended only if it does not run on this device.
    await store.getCallsDetails();
    expect(store.activeCall).toBe(activeCall);
    // The user has put it on hold with another device while this one was not connected.
    service.getCallsList.mockResolvedValueOnce([{ ...record, call_id: sid, call_state: 'held' }]);
    await store.getCallsDetails();
    expect(store.callsOnHold).toEqual([activeCall]);
  });

  test.each([
    ['talks', 'active', 'ACTIVE', () => {}],
    ['holds', 'held', 'ON_HOLD', () => store.activeCall!.hold()],
  ])('names the one to whom the user was handed on, who still %s', async (_, call_state, state, before) => {
    const session = await talk();
    const call = store.activeCall!;
    await call.toggleCallRecord();
    await before();
    // The id is unchanged but the partner is new. In the name "dn=Ben^Holm;;" the "^" becomes a
    // space, which gives "Ben Holm".
    service.getCallsList.mockResolvedValueOnce([
      { call_id: session.sid, participant_id: BEN, cid: 'dn=Ben^Holm;;', call_state },
    ]);
    answered(session);
    await settle();
    expect(call).toMatchObject({ state, jid: BEN, activeParticipantName: 'Ben Holm', isRecording: false });
    expect([ANN, BEN].map((jid) => store.canUserStartCall({ jid }))).toEqual([true, false]);
    // Ann's number no longer belongs to the running call, so she can ring again as a separate call
    // without altering it.
    ring(ANN, 'again');
    expect(store.ringingCalls).toHaveLength(1);
    expect(call).toMatchObject({ state, activeParticipantName: 'Ben Holm' });
    disconnect(session);
    expect(call.hasEnded).toBe(true);
  });

  test.each([
    // The user has begun another call elsewhere, and this device has missed it.
    ['held', 'ON_HOLD'],
    // The service has yet to hear of the answer.
    ['ringing', 'ACTIVE'],
  ])('says of a call that was just answered that it is %s', async (call_state, state) => {
    const call = await place({ jid: ANN });
    // Queued before the answer is raised, because the answer makes the call load its details. A
    // "ringing" record still supplies collectFeedback but leaves the state alone.
    service.getCallsList.mockResolvedValueOnce([{ ...record, call_id: call.id, call_state }]);
    raise('jingle:accepted', outgoing.at(-1)!);
    await settle();
    expect(call).toMatchObject({ state, collectFeedback: true });
  });

  test('brings back a call that was put on hold while it rang, although the event is missing', async () => {
    const { sid } = ring(ANN, 's1');
    service.getCallsList.mockResolvedValueOnce([{ ...record, call_id: sid, call_state: 'held' }]);
    await store.ringingCalls[0]!.hold();
    await settle();
    expect(store.callsOnHold).toMatchObject([{ id: sid }]);
  });

  test('stale response: brings back no call that has ended since the request, here or elsewhere', async () => {
    const session = await talk();
    const list = Promise.withResolvers<object[]>();
    service.getCallsList.mockReturnValueOnce(list.promise);
    const loading = store.getCallsDetails();
    // Lets the request go out first. Changes are compared with the moment of asking, so endings
    // raised before it would not make the list stale.
    await settle();
    store.getCallByJid(ANN)!.end();
    // This call was never held here, yet its end has to be noted, or the record below would create
    // it.
    raise('kv:call:call-disconnected', { call_id: 's9', status: 'success' });
    list.resolve([{ ...record, call_id: session.sid }, record]);
    await loading;
    expect(store.calls.size).toBe(0);
  });

  test('stale response: a call of another device is shown as its last event has told, whichever answer comes last', async () => {
    const lists = [Promise.withResolvers<object[]>(), Promise.withResolvers<object[]>()];
    for (const [place, name] of (['kv:call:call-answered', 'kv:call:call-held'] as const).entries()) {
      service.getCallsList.mockReturnValueOnce(lists[place]!.promise);
      raise(name, { call_id: record.call_id, status: 'success' });
      // Separates the two requests, so that the hold counts as a change after the first was asked
      // and before the second.
      await settle();
    }
    lists[1]!.resolve([{ ...record, call_state: 'held' }]);
    await settle();
    // The older answer comes last. The call has changed since it was requested, so its "active"
    // must not replace "held".
    lists[0]!.resolve([record]);
    await settle();
    expect([...store.calls.values()].map(({ state }) => state)).toEqual(['ON_HOLD']);
  });

  test('yields the calls of other devices, the latest first and the active one last', async () => {
    const held = (jid: string, call_connect_timestamp: number) => ({
      call_id: jid,
      participant_id: jid,
      call_connect_timestamp,
      call_state: 'held',
    });
    service.getCallsList.mockResolvedValueOnce([
      held(BEN, 100),
      record,
      held('carl@chat.kalvora.example', 200),
    ]);
    await store.getCallsDetails();
    // By start time, 200 comes before 100. Ann's record has no time, but as the active call hers
    // stands last regardless.
    expect(store.sortedCallsToRenderOnLists.map(({ jid }) => jid.split('@')[0])).toEqual([
      'carl',
      'ben',
      'ann',
    ]);
    expect(store.activeCall!.jid).toBe(ANN);
  });
});

test('a customer’s conversation shows the call with the customer, also to one of their phones', async () => {
  const phones = [ParticipantPhone.deserialize({ number: '+46 70 174 06 33' })];
  // The conversation's own address matches neither call, so each has to be found through the
  // customer: the first by address, the second by phone number despite the different spacing.
  const conversation = { isCSG: true, jid: { bare: 'case@x' }, participant: { jid: ANN, phones } };
  const canStart = () => store.canUserStartCall({ conversation: conversation as never });
  for (const call of [{ jid: ANN }, { jid: '+46701740633@numbers.x', type: 'NUMBER' as const }]) {
    expect(canStart()).toBe(true);
    await place(call);
    raise('jingle:accepted', outgoing.at(-1)!);
    expect(canStart()).toBe(false);
    // Frees the customer again, so that the next round begins with canStart() being true.
    store.activeCall!.end();
  }
});
