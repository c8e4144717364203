/*
 * Drives real Call objects with a steered core client, mocked capture devices and mocked phone
 * audio, and checks the state, sound and picture that result. Tests usually place a call, then
 * feed it session and service events through raise, and let pending promises finish with settle.
 * The last entry of outgoing is the session of the call placed last. The mocks are shared by all
 * tests, whereas the store is made anew for each.
 */
import type { StatsReport } from 'core-client';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import {
  callMedia,
  capturedTracks,
  fakeStream,
  liveTracks,
  setCameraOn,
} from '../../platform/calls/__mocks__/callMedia';
import { phoneAudio } from '../../platform/calls/__mocks__/inCallAudio';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { captureDevices } from '../../platform/media/__mocks__/captureDevices';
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
} from '../../testing/steeredCalls';
import type { CallsStore } from '../CallsStore';
import { Call } from './Call';
import { countPackets, isLossHigh } from './packetLoss';

jest.mock('../../app/session/coreClient', () => require('../../testing/steeredCalls').coreClient);

const CONFERENCE = 'cr1@conference.kalvora.example';

let store: CallsStore;

beforeEach(async () => {
  // Forgets the recorded calls but keeps the implementations, so a test that replaces one for good
  // has to put it back.
  jest.clearAllMocks();
  // The array belongs to the media mock, so it is emptied in place and not replaced.
  capturedTracks.length = 0;
  store = await startCalls();
});

afterEach(() => {
  // Comes before the return to real timers, so that a call's interval is cleared by the same clock
  // that made it.
  store.endAllCalls();
  jest.useRealTimers();
});

async function callAnn(): Promise<{ call: Call; session: SteeredSession }> {
  return { call: await place({ jid: ANN }), session: outgoing.at(-1)! };
}

// dn gives the name and av the picture, each up to its ;; or the end of the text. An empty dn
// keeps the name that the call had, but an empty or absent text clears it. Quotes around the whole
// text are dropped, those within a name stay.
test.each([
  ['dn=Ann Lee ;;av=https://a.example/1;;', 'Ann Lee', 'https://a.example/1'],
  ['"dn=Ann Lee;;"', 'Ann Lee', undefined],
  ['dn=;;av=;;', 'before', undefined],
  ['dn=John "Jack" Smith', 'John "Jack" Smith', undefined],
  ['John "Jack" Smith', 'John "Jack" Smith', undefined],
  ['', '', undefined],
  [undefined, '', undefined],
])('the caller-id text %j names "%s"', (text, name, avatarUrl) => {
  const call = new Call({ jid: ANN, callerId: 'before' });
  call.setCallerId(text);
  expect(call).toMatchObject({ callerId: name, tempAvatarUrl: avatarUrl });
});

// Type UNKNOWN makes the constructor derive the type from the address. Of the two conference
// addresses only the one of a room contains its group: team.r1 gives r1. A plain chat address
// tells nothing about the type.
test.each([
  [CONFERENCE, 'CONFERENCE', undefined],
  ['team.r1@rooms.kalvora.example', 'CONFERENCE', 'r1'],
  ['4670@number.kalvora.example', 'NUMBER', undefined],
  ['craig@chat.kalvora.example', 'UNKNOWN', undefined],
])('%s is a %s', (jid, type, groupConversationId) => {
  const call = new Call({ jid, type: 'UNKNOWN' });
  expect([call.type, call.groupConversationId]).toEqual([type, groupConversationId]);
});

test('the clock runs while the call is held, and stands still once it has ended', async () => {
  const { call, session } = await callAnn();
  // Installed before the call is accepted, because both the start time and the interval have to
  // come from the fake clock.
  jest.useFakeTimers();
  raise('jingle:accepted', session);
  jest.advanceTimersByTime(30_000);
  call.setState('ON_HOLD');
  jest.advanceTimersByTime(20_000);
  call.setState('ACTIVE');
  jest.advanceTimersByTime(15_800);
  call.end();
  // 30 + 20 + 15.8 seconds make 65.8, which is floored to 65. setState computes the duration
  // before it stores the ended state; afterwards updateCallTime would give 0.
  expect(call.duration).toBe(65);
  jest.advanceTimersByTime(10_000);
  expect(call).toMatchObject({ duration: 65, wasConnected: true });
});

test('a call that is muted before the microphone is open stays muted', async () => {
  // Returns the call at once, while the microphone is still to be opened, so the toggle below has
  // no track to act on and only the wish can be kept.
  const call = store.initiateCall({ jid: ANN });
  call.toggleAudio();
  await settle();
  const [microphone] = liveTracks();
  expect(microphone!.enabled).toBe(false);

  await call.toggleVideo();
  // Switching the camera on must not undo the muting: the audio track that is live now is still
  // disabled.
  expect(liveTracks().map(({ enabled, kind }) => [kind, enabled])).toEqual([
    ['audio', false],
    ['video', true],
  ]);
  const [session] = outgoing;
  raise('jingle:accepted', session!);
  call.toggleAudio();
  expect(session!.unmute).toHaveBeenCalledWith('initiator', 'audio');
  expect(liveTracks()[0]!.enabled).toBe(true);
});

test('the ringback tone plays until the answer, also after switching the camera', async () => {
  const { call, session } = await callAnn();
  raise('jingle:ringing', session);
  expect(phoneAudio).toMatchObject({ isInCall: true, isRingingBack: true });
  // Left pending, so that the next check sees the phone's audio in the middle of the switch.
  const switched = call.toggleVideo();
  // An iPhone's call that has lost its sound once stays silent.
  expect(phoneAudio.isInCall).toBe(true);
  await switched;
  expect(phoneAudio).toMatchObject({ isInCall: true, isRingingBack: true });
  raise('jingle:accepted', session);
  expect(phoneAudio).toMatchObject({ isInCall: true, isRingingBack: false });
});

test('a camera that is switched while the phone rings is seen once there is a connection', async () => {
  const { call, session } = await callAnn();
  const [first] = session.streams;
  await call.toggleVideo();
  await call.toggleVideo();
  await call.toggleVideo();
  // After three toggles the camera is on, but the session keeps its first stream: the exchange is
  // put off until there is a connection.
  expect(session.streams).toEqual([first]);
  raise('jingle:accepted', session);
  session.connect();
  await settle();
  expect(session.streams).toEqual([call.localStream]);
  // One microphone and one camera: the tracks of the streams given up on the way have been
  // stopped.
  expect(liveTracks()).toHaveLength(2);
  expect(call.isActive).toBe(true);
});

test('race: a camera that opens after the end of its call is closed again', async () => {
  const { call, session } = await callAnn();
  raise('jingle:accepted', session);
  // Holds the opening of the camera back, so that the call can end in between.
  const opened = Promise.withResolvers<MediaStream>();
  callMedia.capture.mockReturnValueOnce(opened.promise);
  const switching = call.toggleVideo();
  call.end();
  const late = fakeStream('audio', 'video');
  opened.resolve(late);
  await switching;
  // end() closed the call's media before this stream existed, so the code that was waiting for the
  // stream has to stop its tracks.
  expect(late.getTracks().map(({ readyState }) => readyState)).toEqual(['ended', 'ended']);
  expect(phoneAudio.isInCall).toBe(false);
  expect(call.hasEndedGracefully).toBe(true);
});

test('a microphone that is taken away is replaced, and a camera is off then', async () => {
  const { call, session } = await callAnn();
  raise('jingle:accepted', session);
  await call.toggleVideo();
  // Ends a track the way the system would, by calling its onended handler, and returns the kinds
  // that are live afterwards.
  const lose = async (kind: string) => {
    const track = call.localStream!.getTracks().find((one) => one.kind === kind)!;
    track.onended!(new Event('ended'));
    await settle();
    return liveTracks().map((one) => one.kind);
  };
  expect(await lose('audio')).toEqual(['audio', 'video']);
  expect(await lose('video')).toEqual(['audio']);
  expect(call.useVideo).toBe(false);
  expect(session.streams).toEqual([call.localStream]);
  // The replacement is refused this time. A lost camera leaves a call with sound, but without a
  // microphone the call ends with an error.
  callMedia.capture.mockRejectedValueOnce(new Error('not allowed'));
  expect(await lose('audio')).toEqual([]);
  expect(call.hasEndedWithError).toBe(true);
});

test('the other side is told while the phone has stopped the camera', async () => {
  const { call, session } = await callAnn();
  raise('jingle:accepted', session);
  await call.toggleVideo();
  setCameraOn(false);
  expect(session.mute).toHaveBeenCalledWith('initiator', 'video');
  setCameraOn(true);
  expect(session.unmute).toHaveBeenCalledWith('initiator', 'video');
  // With the camera switched off by the user, the phone stopping it is no news to the other side.
  // The single mute counted below is the one from the first interruption.
  await call.toggleVideo();
  setCameraOn(false);
  expect(session.mute).toHaveBeenCalledTimes(1);
});

test.each([
  ['refused', 'Kalvora may not use the camera'],
  ['missing', 'Your camera can’t be used'],
])('a call with a %s camera goes on with its sound, and says why there is no picture', async (how, title) => {
  // Kept for two reasons: requests for sound alone still go through it, and it is put back at the
  // end for the tests that follow.
  const capture = callMedia.capture.getMockImplementation()!;
  if (how === 'refused') {
    captureDevices.request.mockImplementation(async (device) => (device === 'camera' ? 'denied' : 'granted'));
  } else {
    callMedia.capture.mockImplementation((wanted) =>
      wanted.video ? Promise.reject(new Error('no camera')) : capture(wanted),
    );
  }
  // Serves three ways to a camera: placing a call with it, switching it on later, and answering
  // with it.
  const expectSoundAlone = async (call: Call) => {
    await settle();
    expect(call).toMatchObject({ isActive: true, useVideo: false });
    expect(liveTracks().map(({ kind }) => kind)).toEqual(['audio']);
    expect(dialogs.alert.mock.lastCall![0]).toBe(title);
    // Cleared, so that the next use passes only if a new message has come up.
    dialogs.alert.mockClear();
  };
  const placed = await place({ jid: ANN, video: true });
  raise('jingle:accepted', outgoing.at(-1)!);
  await expectSoundAlone(placed);
  await placed.toggleVideo();
  await expectSoundAlone(placed);
  expect(outgoing.at(-1)!.streams).toEqual([placed.localStream]);
  placed.end();

  raise('jingle:incoming', sessionWith(BEN, 'from Ben'));
  const answered = store.getCallByJid(BEN)!;
  await store.answerCall(answered, true);
  await expectSoundAlone(answered);
  captureDevices.request.mockResolvedValue('granted');
  callMedia.capture.mockImplementation(capture);
});

test('a call that was held and resumed here can be muted again, and leaves the phone as it was', async () => {
  const { call, session } = await callAnn();
  raise('jingle:accepted', session);
  await call.hold();
  expect(call.isConnectedToThisDevice).toBe(false);
  // The count below is to cover only the two requests that follow.
  service.resume.mockClear();
  // The second resume gets the promise that the first one has stored in `resuming`, so a single
  // request goes out.
  await Promise.all([call.resume(), call.resume()]);
  expect(service.resume).toHaveBeenCalledTimes(1);
  expect(call.isConnectedToThisDevice).toBe(true);
  await call.hold();
  // Ends the call while it is held, when it is no longer connected here; the phone must be
  // released all the same.
  call.end();
  expect(phoneAudio.isInCall).toBe(false);
});

test('each call is heard as its own screen says, also after its camera was switched', async () => {
  const { call, session } = await callAnn();
  raise('jingle:accepted', session);
  call.toggleSpeaker();
  await call.toggleVideo();
  // Reset by hand, so that the next check passes only if connecting applies the call's own choice
  // again.
  phoneAudio.isSpeakerForced = false;
  session.connect();
  expect(phoneAudio.isSpeakerForced).toBe(true);
  await place({ jid: BEN });
  raise('jingle:accepted', outgoing.at(-1)!);
  // The choice belongs to each call: Ben's starts with useSpeaker off, and switching back to Ann's
  // brings the speaker back.
  expect(phoneAudio.isSpeakerForced).toBe(false);
  await store.switchTo(call);
  expect(phoneAudio.isSpeakerForced).toBe(true);
});

test('an account without transfers has no hold: the call ends', async () => {
  const { call, session } = await callAnn();
  raise('jingle:accepted', session);
  // The setting is read at the moment of holding, and the call ends before the service is asked
  // for anything.
  Object.assign(StoreAwareModel.stores.appViewSettingsStore, { callsTransferHidden: true });
  await call.hold();
  expect(call.hasEndedGracefully).toBe(true);
  expect(service.hold).not.toHaveBeenCalled();
});

describe('the loss of packets', () => {
  const reports = (...list: object[]) => list as StatsReport[];

  // In the first form the losses of both directions add up, 3 + 4 = 7, and the 5000 of the
  // candidate pair don't count as sent. In the ssrc form the numbers are strings, and only the
  // _send entry counts: 2 lost, not 92.
  test.each([
    [
      reports(
        { type: 'outbound-rtp', packetsSent: 900 },
        { type: 'inbound-rtp', packetsLost: 3 },
        { type: 'outboundrtp', packetsLost: 4 },
        { type: 'candidate-pair', packetsSent: 5000 },
      ),
      { sent: 900, lost: 7 },
    ],
    [
      reports(
        { type: 'ssrc', id: '1_recv', values: [{ packetsLost: '90' }] },
        { type: 'ssrc', id: '1_send', values: [{ packetsLost: '2' }, { packetsSent: '50' }] },
      ),
      { sent: 50, lost: 2 },
    ],
  ])('is counted in both forms of reports', (list, counts) => {
    expect(countPackets(list)).toEqual(counts);
  });

  // The numbers are running totals, so the growth between measurements counts. Of 1000 - 100 = 900
  // sent, 30 lost is about 3.3 % and high, while 27 is exactly 3 % and not. Without growth in what
  // was sent, or with a single measurement, the answer is false.
  test.each([
    [[100, 1000], [0, 30], true],
    [[100, 1000], [0, 27], false],
    [[100, 100], [0, 30], false],
    [[100], [30], false],
  ])('of %j sent and %j lost is high: %s', (sent, lost, isHigh) => {
    expect(isLossHigh(sent, lost)).toBe(isHigh);
  });
});

describe('in a group call', () => {
  const member = (conf_participant_id: string, mutes: object = {}) => ({ conf_participant_id, ...mutes });
  const ME = 'me@chat.kalvora.example';

  async function join(...participants: object[]): Promise<Call> {
    // Set before the call is accepted, since the members are loaded once it becomes active.
    service.getGroupCallInfo.mockResolvedValue({ participants, sip_token: 'CR1' });
    await place({ jid: CONFERENCE, type: 'CONFERENCE', groupConversationId: 'g1' });
    raise('jingle:accepted', outgoing.at(-1)!);
    await settle();
    return store.activeCall!;
  }

  test('the user stands among the members, and is shown muted when an administrator has done that', async () => {
    let call = await join(member(ANN, { admin_mute: 'yes' }));
    // The service has named only Ann; the user's own entry is added on this device.
    expect(call.conferenceMembers).toEqual([
      { id: ANN, userJid: ANN, muted: true },
      { id: ME, userJid: ME, muted: false },
    ]);
    call.end();
    call = await join(member(ME, { admin_mute: 'yes' }));
    expect(call.useAudio).toBe(false);
    service.unmuteGroupCallParticipant.mockRejectedValueOnce(new Error('not now'));
    const trying = call.toggleMuteConferenceParticipant(ME);
    // Lets the change that is made ahead of the answer show. Once the service refuses, the user is
    // muted again.
    await Promise.resolve();
    expect(call.useAudio).toBe(true);
    await expect(trying).rejects.toThrow('not now');
    expect(call.useAudio).toBe(false);
    call.toggleAudio();
    await settle();
    // After a mute by an administrator the microphone button has to ask the service as well, and
    // can't just enable the track.
    expect(service.unmuteGroupCallParticipant).toHaveBeenCalledWith({
      sipToken: 'CR1',
      conversationId: 'g1',
      confParticipantId: ME,
    });
    expect(call.useAudio).toBe(true);
  });

  test('race: a user who is joining is not called into it as well', async () => {
    await place({ jid: CONFERENCE, type: 'CONFERENCE', groupConversationId: 'g1' });
    // The address differs from the one that was called, but its group is g1 too, so this call
    // doesn't ring. The group g2 is another one and does.
    raise('jingle:incoming', sessionWith('team.g1@rooms.kalvora.example', 's1'));
    expect(store.ringingCalls).toHaveLength(0);
    raise('jingle:incoming', sessionWith('team.g2@rooms.kalvora.example', 's2'));
    expect(store.ringingCalls).toHaveLength(1);
  });

  test('no member is listed twice, or again after leaving', async () => {
    const call = await join(member(ME));
    const customer = {
      conversationId: 'g1',
      participantId: 'c1@chat.example',
      participantType: 'participant',
    };
    raise('kv:call:participant-joined', customer);
    // The same event twice: the list holds the user and the customer, two entries and not three.
    raise('kv:call:participant-joined', customer);
    expect(call.conferenceMembers).toHaveLength(2);
    raise('kv:call:participant-left', customer);
    await settle();
    expect(call.conferenceMembers).toHaveLength(1);
  });

  test('the list is right, also when members join or leave while it is loaded or this device is offline', async () => {
    const call = await join(member(ME));
    const ids = () => call.conferenceMembers.map(({ id }) => id);
    const late = Promise.withResolvers<object>();
    // The first load stays open until Ann has joined, and the loads after it already know her.
    service.getGroupCallInfo.mockReturnValueOnce(late.promise);
    service.getGroupCallInfo.mockResolvedValue({ participants: [member(ANN), member(ME)] });
    await store.getCallsDetails();
    raise('kv:call:participant-joined', {
      conversationId: 'g1',
      participantId: ANN,
      participantType: 'user',
    });
    // This answer is out of date: it lacks Ann and still names Ben. The newer list has to win,
    // whichever answer comes last.
    late.resolve({ participants: [member(ME), member(BEN)] });
    await settle();
    expect(ids()).toEqual([ANN, ME]);
  });

  test('a guest is listed once, as a customer', async () => {
    Object.assign(StoreAwareModel.stores.userStore, { userIsGuest: true });
    const guest = { conf_participant_id: ME, conf_participant_type: 'participant' };
    const call = await join(guest);
    // The single entry carries participantJid where a colleague's has userJid, and no second entry
    // is added for the user.
    expect(call.conferenceMembers).toEqual([{ id: ME, participantJid: ME, muted: false }]);
  });

  test('the user can be muted although the members could not be loaded', async () => {
    // Queued for one use, so it goes ahead of the lasting answer that join sets, and the first
    // load fails.
    service.getGroupCallInfo.mockRejectedValueOnce(new Error('not now'));
    const call = await join(member(ME));
    expect(call.conferenceMembersLoaded).toBe(false);
    call.toggleAudio();
    await settle();
    expect(call.useAudio).toBe(false);
  });
});

test('events of a session without a call are ignored', () => {
  // No incoming event has announced these sessions, so no call belongs to them. The events must
  // neither throw nor create one.
  raise('jingle:accepted', sessionWith(ANN, 's1'));
  raise('jingle:terminated', sessionWith(ANN, 's1'));
  raise('jingle:mute', sessionWith(ANN, 's1'), { name: 'video' });
  expect(store.calls.size).toBe(0);
});
