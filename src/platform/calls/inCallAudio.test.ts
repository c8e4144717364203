import { AppState, Platform } from 'react-native';
import type { InCallAudio } from './inCallAudio';

jest.unmock('./inCallAudio');

/**
 * The package behaves as its native code does. On iOS stopping anything, even the ringtone, permanently ends the sound
 * of a running call; on Android a second start has no effect, and the ringtone ends the call's sound.
 */
class MockPackage {
  isInCall = false;
  isRinging = false;
  isSilenced = false;
  isLoud = false;
  private hasPictures = false;

  start = ({ media }: { media: string }) => {
    if (!this.isInCall) {
      this.isInCall = true;
      this.hasPictures = media === 'video';
      this.setForceSpeakerphoneOn(undefined);
    }
  };
  stop = () => {
    this.isSilenced ||= this.isInCall && mockOs === 'ios';
    this.isInCall = false;
  };
  /** `false` means the earpiece, on Android even with a headset. */
  setForceSpeakerphoneOn = (isForced: boolean | undefined) => {
    expect(this.isInCall).toBe(true);
    expect([isForced, mockOs]).not.toEqual([false, 'android']);
    this.isLoud = isForced ?? this.hasPictures;
  };
  startRingtone = () => {
    this.isInCall = false;
    this.isRinging = true;
  };
  stopRingtone = () => {
    this.isSilenced ||= this.isRinging && this.isInCall;
    this.isRinging = false;
  };
  startRingback = () => {
    this.isLoud = mockOs === 'ios' ? this.hasPictures : this.isLoud;
  };
  getIsWiredHeadsetPluggedIn = async () => ({ isWiredHeadsetPluggedIn: false });
}

const mockService = { isRunning: false };
jest.mock('../../../modules/kalvora-native', () => ({
  kalvoraNative: {
    startCallService: async () => Object.assign(mockService, { isRunning: true }),
    stopCallService: async () => Object.assign(mockService, { isRunning: false }),
  },
}));

let mockOs: 'ios' | 'android' = 'ios';
let mockPhone: MockPackage;
const mockSetAudioMode = jest.fn(async () => {});

jest.mock('expo-audio', () => ({ setAudioModeAsync: () => mockSetAudioMode() }));
jest.mock('react-native-incall-manager', () => ({
  __esModule: true,
  get default() {
    return mockPhone;
  },
}));

let audio: InCallAudio;
let comeToFront: () => void;

function startOn(os: typeof mockOs): void {
  mockOs = os;
  mockPhone = new MockPackage();
  jest.replaceProperty(Platform, 'OS', os);
  const listen = jest.spyOn(AppState, 'addEventListener');
  jest.isolateModules(() => {
    audio = require('./inCallAudio').inCallAudio;
  });
  comeToFront = () => listen.mock.lastCall![1]('active');
}

describe.each(['ios', 'android'] as const)('on %s', (os) => {
  beforeEach(() => startOn(os));

  test('a call keeps its sound while another one rings, whose ringtone is played afterwards', () => {
    audio.start('audio');
    audio.startRingtone();
    expect(mockPhone).toMatchObject({ isInCall: true, isRinging: false });
    audio.stop();
    expect(mockPhone).toMatchObject({ isInCall: false, isRinging: true });
    audio.start('audio');
    expect(mockPhone).toMatchObject({ isInCall: true, isRinging: false });
    audio.stopRingtone();
    audio.stop();
    expect(mockPhone).toMatchObject({ isInCall: false, isRinging: false });
  });

  test('the app stays awake as long as a call rings or goes on', () => {
    audio.startRingtone();
    expect(mockService.isRunning).toBe(true);
    audio.start('audio');
    audio.stopRingtone();
    expect(mockService.isRunning).toBe(true);
    audio.stop();
    expect(mockService.isRunning).toBe(false);
  });

  test('the sound goes on when the camera is turned on and off, with the loudspeaker and the earpiece', () => {
    audio.start('audio');
    audio.startRingback();
    expect(mockPhone.isLoud).toBe(false);
    audio.start('video');
    expect(mockPhone.isLoud).toBe(true);
    audio.start('audio');
    expect(mockPhone.isLoud).toBe(false);
    audio.forceSpeaker(true);
    expect(mockPhone.isLoud).toBe(true);
    audio.forceSpeaker(undefined);
    expect(mockPhone).toMatchObject({ isLoud: false, isInCall: true, isSilenced: false });
    audio.stop();
    audio.forceSpeaker(undefined);
  });

  test('the audio mode for the app’s own sounds is restored only after the last call', async () => {
    mockSetAudioMode.mockClear();
    audio.start('audio');
    audio.stop();
    audio.start('audio');
    await new Promise(setImmediate);
    expect(mockSetAudioMode).not.toHaveBeenCalled();
    audio.stop();
    await new Promise(setImmediate);
    expect(mockSetAudioMode).toHaveBeenCalledTimes(1);
  });
});

test('the sound of a call, or its ringtone, that Android has ended with the screen is started again', () => {
  startOn('android');
  audio.startRingtone();
  mockPhone.isRinging = false;
  comeToFront();
  expect(mockPhone.isRinging).toBe(true);
  audio.start('video');
  mockPhone.isInCall = false;
  comeToFront();
  expect(mockPhone).toMatchObject({ isInCall: true, isLoud: true, isRinging: false });
});
