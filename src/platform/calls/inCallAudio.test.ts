/*
 * Runs the call sound logic against an imitation of the native package, and mostly checks the
 * state the phone ends up in, not the calls that led there. Tests begin with startOn, which picks
 * the system, creates a fresh package and loads the module anew, because the module keeps the
 * state of the call in its own variables. The imitation contains expectations too, so a forbidden
 * request fails the test where it is made.
 */
import { AppState, DeviceEventEmitter, Platform } from 'react-native';
import type { InCallAudio } from './inCallAudio';

// Timers move only when a test moves them. setImmediate stays real, so that a test can wait until
// pending promises have settled.
jest.unmock('./inCallAudio').useFakeTimers({ doNotFake: ['setImmediate'] });

/**
 * The package behaves as its native code does. On iOS stopping anything, even the ringtone, permanently ends the sound
 * of a running call, and the screen has to be kept on by others while it rings; on Android a second start has no effect,
 * the ringtone ends the call's sound, and the loudspeaker is compared with what was asked for only when a route is chosen.
 */
class MockPackage {
  isInCall = false;
  isRinging = false;
  isRingingBack = false;
  /**
   * Nothing sets it back, as a silenced call can't be revived.
   */
  isSilenced = false;
  isLoud = false;
  isScreenKept = false;
  vibration = 0;
  private hasPictures = false;
  /**
   * The route chosen last. It differs from isLoud when the system has changed the route by itself.
   */
  private isLoudChosen = false;

  start = ({ media }: { media: string }) => {
    if (!this.isInCall) {
      this.isInCall = this.isScreenKept = true;
      this.hasPictures = media === 'video';
      this.setForceSpeakerphoneOn(undefined);
    }
  };
  stop = () => {
    this.isSilenced ||= this.isInCall && mockOs === 'ios';
    this.isInCall = this.isScreenKept = this.isRingingBack = false;
  };
  /** `false` means the earpiece, on Android even with a headset. */
  setForceSpeakerphoneOn = (isForced: boolean | undefined) => {
    expect(this.isInCall).toBe(true);
    // On Android the choice has to be left open with undefined, or a headset would be ignored.
    expect([isForced, mockOs]).not.toEqual([false, 'android']);
    const isLoud = isForced ?? this.hasPictures;
    if (mockOs === 'ios' || isLoud !== this.isLoudChosen) {
      this.isLoud = this.isLoudChosen = isLoud;
    }
  };
  /** Also switches to the mode of a call. */
  setSpeakerphoneOn = (isLoud: boolean) => {
    expect([this.isInCall, mockOs]).toEqual([true, 'android']);
    this.isLoud = isLoud;
  };
  setKeepScreenOn = (isKept: boolean) => {
    this.isScreenKept = isKept;
  };
  startRingtone = (_sound: string, pattern: number[]) => {
    this.isInCall = false;
    this.isRinging = true;
    this.vibration = pattern.reduce((sum, milliseconds) => sum + milliseconds);
  };
  stopRingtone = () => {
    // True only if the call has started before the ringtone was stopped, so it catches a wrong
    // order in start.
    this.isSilenced ||= this.isRinging && this.isInCall;
    this.isRinging = false;
  };
  startRingback = () => {
    this.isRingingBack = true;
    this.isLoud = mockOs === 'ios' ? this.hasPictures : this.isLoud;
  };
  stopRingback = () => {
    this.isRingingBack = false;
  };
  getIsWiredHeadsetPluggedIn = async () => ({ isWiredHeadsetPluggedIn: false });
}

const mockService = { isRunning: false };
jest.mock('../../../modules/kalvora-native', () => ({
  kalvoraNative: {
    startCallService: async () => Object.assign(mockService, { isRunning: true }),
    stopCallService: async () => Object.assign(mockService, { isRunning: false }),
    // A getter, so that a test can begin a phone call after the module has been loaded.
    get isInPhoneCall() {
      return mockIsInPhoneCall;
    },
  },
  kalvoraAudio: {
    addListener: (_: string, listener: () => void) => {
      mockInterrupt = listener;
    },
  },
}));
let mockIsInPhoneCall = false;
let mockInterrupt = () => {};

let mockOs: 'ios' | 'android' = 'ios';
let mockPhone: MockPackage;
const mockSetAudioMode = jest.fn(async () => {});

jest.mock('expo-audio', () => ({ setAudioModeAsync: () => mockSetAudioMode() }));
jest.mock('react-native-incall-manager', () => ({
  __esModule: true,
  // Read at each use, and thus yields the package that startOn has created last.
  get default() {
    return mockPhone;
  },
}));

let audio: InCallAudio;
let comeToFront: () => void;

function startOn(os: typeof mockOs): void {
  mockOs = os;
  mockPhone = new MockPackage();
  // The system has to be set before the module is loaded, because some of its code runs right
  // then.
  jest.replaceProperty(Platform, 'OS', os);
  const listen = jest.spyOn(AppState, 'addEventListener');
  jest.isolateModules(() => {
    audio = require('./inCallAudio').inCallAudio;
  });
  // The module registers its own listener after its imports have been loaded, so the last one
  // registered is the one to call.
  comeToFront = () => listen.mock.lastCall![1]('active');
}

describe.each(['ios', 'android'] as const)('on %s', (os) => {
  beforeEach(() => startOn(os));

  test('a second caller is heard at the ear, and with a ringtone when the first call has ended', () => {
    const isUndisturbed = { isInCall: true, isSilenced: false, isScreenKept: true, isRinging: false };
    audio.start('audio');
    audio.startRingtone();
    expect(mockPhone).toMatchObject({ ...isUndisturbed, isRingingBack: true });
    audio.stopRingtone();
    expect(mockPhone).toMatchObject({ ...isUndisturbed, isRingingBack: false });
    audio.startRingtone();
    audio.stop();
    // isSilenced is left out from here on: ending the first call sets it on iOS, as it should.
    expect(mockPhone).toMatchObject({ isInCall: false, isRinging: true, isRingingBack: false });
    audio.start('audio');
    expect(mockPhone).toMatchObject({ isInCall: true, isRinging: false });
    // Starting a call doesn't end the request to ring. Until this line the second caller is still
    // heard as a tone in the call.
    audio.stopRingtone();
    audio.stop();
    expect(mockPhone).toMatchObject({ isInCall: false, isRinging: false });
  });

  test('a phone that nobody touches stays awake and vibrates as long as a call rings', () => {
    audio.startRingtone();
    expect(mockPhone).toMatchObject({ isRinging: true, isScreenKept: true });
    // The pattern has 120 steps of 1000 ms, which makes 120,000 ms.
    expect(mockPhone.vibration).toBeGreaterThan(60_000);
    audio.stopRingtone();
    expect(mockPhone).toMatchObject({ isRinging: false, isScreenKept: false });
  });

  test('the app stays awake as long as a call rings or goes on', () => {
    audio.startRingtone();
    expect(mockService.isRunning).toBe(true);
    audio.start('audio');
    audio.stopRingtone();
    // The ringing has ended, but the call alone keeps the service running. The mocked service
    // changes its state at once, so there is nothing to wait for.
    expect(mockService.isRunning).toBe(true);
    audio.stop();
    expect(mockService.isRunning).toBe(false);
  });

  test('the sound goes on when the camera is turned on and off, with the loudspeaker and the earpiece', () => {
    audio.start('audio');
    audio.startRingback();
    expect(mockPhone.isLoud).toBe(false);
    // On Android the package is stopped and started again for this; on iOS it keeps running as a
    // video call, and only the route changes.
    audio.start('video');
    expect(mockPhone.isLoud).toBe(true);
    audio.start('audio');
    expect(mockPhone.isLoud).toBe(false);
    audio.forceSpeaker(true);
    expect(mockPhone.isLoud).toBe(true);
    audio.forceSpeaker(undefined);
    expect(mockPhone).toMatchObject({ isLoud: false, isInCall: true, isSilenced: false });
    audio.stop();
    // Without a call this must not reach the package, whose expectation would fail.
    audio.forceSpeaker(undefined);
  });
});

test('an iPhone’s audio mode is restored after the last call, and one that was not taken', async () => {
  startOn('ios');
  mockSetAudioMode.mockClear();
  audio.start('audio');
  audio.stop();
  // The new call starts before the first one's cleanup has got its answer. The cleanup then finds
  // a call and leaves the audio mode alone.
  audio.start('audio');
  await new Promise(setImmediate);
  expect(mockSetAudioMode).not.toHaveBeenCalled();
  audio.stop();
  await new Promise(setImmediate);
  expect(mockSetAudioMode).toHaveBeenCalledTimes(1);
  audio.startRingtone();
  audio.stopRingtone();
  await new Promise(setImmediate);
  expect(mockSetAudioMode).toHaveBeenCalledTimes(2);
});

test('a call begins at the ear on Android, also when something has asked for the loudspeaker before', () => {
  startOn('android');
  audio.start('audio');
  // The system does what was asked of it earlier.
  mockPhone.isLoud = true;
  // Runs the second choice of the route, 500 ms after the start. The package ignores the repeated
  // choice, since it still believes the earpiece is in use; only the direct
  // setSpeakerphoneOn(false) helps.
  jest.runOnlyPendingTimers();
  expect(mockPhone.isLoud).toBe(false);
});

test('an ordinary phone call takes the sound on Android when it is taken, and not while it rings', () => {
  startOn('android');
  const onTaken = jest.fn();
  audio.onSoundTaken(onTaken);
  audio.start('audio');
  const changeFocus = (eventCode: number) => {
    DeviceEventEmitter.emit('onAudioFocusChange', { eventCode });
    // Long enough for several of the checks that follow each second after a transient loss.
    jest.advanceTimersByTime(5000);
  };
  changeFocus(-1);
  changeFocus(-2);
  // Regaining the sound ends the checks, so the phone call that begins next goes unnoticed until
  // the sound is lost again.
  changeFocus(1);
  mockIsInPhoneCall = true;
  jest.advanceTimersByTime(5000);
  expect(onTaken).not.toHaveBeenCalled();
  changeFocus(-2);
  // The first check reports the call and ends the checks, hence one report in five seconds.
  expect(onTaken).toHaveBeenCalledTimes(1);
});

test('on an iPhone whatever interrupts a call takes its sound', () => {
  startOn('ios');
  const onTaken = jest.fn();
  audio.onSoundTaken(onTaken);
  mockInterrupt();
  expect(onTaken).not.toHaveBeenCalled();
  audio.start('audio');
  mockInterrupt();
  expect(onTaken).toHaveBeenCalledTimes(1);
});

test('the sound of a call, or its ringtone, that Android has ended with the screen is started again', () => {
  startOn('android');
  audio.startRingtone();
  // Android has ended the ringtone behind the module's back; the module still wants it to ring.
  mockPhone.isRinging = false;
  comeToFront();
  expect(mockPhone.isRinging).toBe(true);
  audio.start('video');
  mockPhone.isInCall = false;
  comeToFront();
  // The request to ring still stands, but during a call it must not bring the ringtone back.
  expect(mockPhone).toMatchObject({ isInCall: true, isLoud: true, isRinging: false });
});
