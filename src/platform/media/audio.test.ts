/*
 * Runs the real sound, recorder and audio mode modules against a simulated phone. The mocked
 * library writes the players, recorders and modes that the modules ask for into `mockPhone`, which
 * applies the rules of iOS or Android to them. Tests then act as the system, by locking the phone,
 * taking the microphone or reporting a status, and compare what is still playing or recording.
 * Each test starts with freshly loaded modules, since the audio mode is kept in module variables.
 */
import type { AudioMode } from 'expo-audio';
import { Platform } from 'react-native';
import type { audioMode } from './audioMode';
import type { Recorder } from './recorder';
import type { openSound } from './sound';

jest.unmock('./sound').unmock('./recorder');

type Listener = (status: object) => void;

/** What the library makes in its native code. */
class MockShared {
  isReleased = false;
  private readonly listeners: Listener[] = [];

  /**
   * The event's name is ignored, so each listener gets every status.
   */
  addListener(_: string, listener: Listener) {
    this.listeners.push(listener);
    return { remove: () => this.listeners.splice(this.listeners.indexOf(listener), 1) };
  }
  tell(status: object) {
    // A copy, since a listener may remove itself while it is called, and the loop would then skip
    // the next one.
    for (const listener of [...this.listeners]) {
      listener(status);
    }
  }
  release() {
    this.isReleased = true;
  }
}

/** Like Android's player, it goes on playing when it is rewound after its end. */
class MockPlayer extends MockShared {
  playing = false;
  /** The system has stopped it, and an iPhone goes on with it when the app is next opened, however long that takes. */
  isToGoOn = false;
  currentTime = 10;

  turn(isOn: boolean) {
    // Only a change is told, and only after `playing` is set. A listener that pauses the player in
    // response therefore doesn't call itself endlessly.
    if (isOn !== this.playing) {
      this.playing = isOn;
      this.tell({ playing: isOn, currentTime: this.currentTime, duration: 60 });
    }
  }
  hasControls = false;
  setActiveForLockScreen = (hasControls: boolean) => Object.assign(this, { hasControls });
  clearLockScreenControls = () => Object.assign(this, { hasControls: false });
  play = () => this.turn(true);
  pause = () => this.turn(false);
  stopBySystem() {
    // Read before the pause, which clears `playing`. Only a player that was really playing goes on
    // later.
    this.isToGoOn ||= this.playing && mockPhone.os === 'ios';
    this.pause();
  }
  goOn() {
    if (this.isToGoOn && !this.isReleased) {
      this.play();
    }
  }
}

class MockRecorder extends MockShared {
  uri = 'file:///cache/voice.mp4';
  isRecording = false;
  private isPrepared = false;

  constructor() {
    super();
    mockPhone.recorder = this;
  }
  async prepareToRecordAsync() {
    this.isPrepared = true;
  }
  record() {
    // The mode has to allow recording before the recorder starts, not after.
    if (mockPhone.os === 'ios' && !mockPhone.mode.allowsRecording) {
      throw new Error('Recording not allowed');
    }
    this.isRecording = this.isPrepared;
  }
  /** Android has no file for less than a second of sound. The only sign is that the address is missing. */
  async stop() {
    // Read before the flag is reset in the next line.
    const isWell = this.isRecording && !mockPhone.isTooEarly;
    this.isRecording = false;
    this.tell({ isFinished: true, url: this.uri });
    // When it is too early, the spread adds nothing, so Android's answer is just `canRecord:
    // false`. The status told above has the address even then, and can't be relied on.
    return mockPhone.os === 'ios' ? null : { canRecord: false, ...(isWell && { url: this.uri }) };
  }
}

/** The phone as the library's native code treats it. */
const mockPhone = {
  os: 'ios' as 'ios' | 'android',
  mode: {} as Partial<AudioMode>,
  modeChanges: 0,
  isTooEarly: false,
  player: undefined as unknown as MockPlayer,
  recorder: undefined as unknown as MockRecorder,
  /** What else takes the microphone. */
  takers: new Set<() => void>(),
  /** The same as leaving the app. */
  lock() {
    // Android needs both the background mode and controls on the lock screen; for an iPhone the
    // mode is enough.
    const isSilenced = this.os === 'android' && !this.player?.hasControls;
    if (!this.mode.shouldPlayInBackground || isSilenced) {
      this.player?.stopBySystem();
    }
    if (!this.mode.allowsBackgroundRecording && this.recorder) {
      this.recorder.isRecording = false;
    }
  },
};

jest.mock('expo-audio', () => ({
  AudioModule: { AudioRecorder: MockRecorder },
  async setAudioModeAsync(mode: typeof mockPhone.mode) {
    // Recording and playing in the background are only valid together with playing in silent mode.
    if ((mode.allowsRecording || mode.shouldPlayInBackground) && !mode.playsInSilentMode) {
      throw new Error('Invalid audio mode');
    }
    mockPhone.mode = mode;
    mockPhone.modeChanges++;
    // On an iPhone, a mode without recording ends a recording that is under way. A sound's change
    // of the mode must therefore keep that permission.
    if (mockPhone.os === 'ios' && !mode.allowsRecording && mockPhone.recorder) {
      mockPhone.recorder.isRecording = false;
    }
  },
  createAudioPlayer() {
    const player = new MockPlayer();
    mockPhone.player = player;
    // Told later, so that whoever creates the player can first add a listener.
    setTimeout(() => player.tell({ isLoaded: true }));
    return player;
  },
}));

/** The app's own native code, of which each system has another part. */
const mockNative = {
  isInPhoneCall: false,
  addListener(event: string, listener: () => void) {
    expect(event).toBe(mockPhone.os === 'ios' ? 'SoundTaken' : 'MicrophoneTaken');
    mockPhone.takers.add(listener);
    return { remove: () => mockPhone.takers.delete(listener) };
  },
};
// The choice is made when the module is loaded, so the system has to be set before that.
jest.mock('../../../modules/kalvora-native', () =>
  mockPhone.os === 'ios' ? { kalvoraAudio: mockNative } : { kalvoraNative: mockNative },
);

const VOICE = 'https://a.example/voice.mp4';

let app: { openSound: typeof openSound; recorder: Recorder; audioMode: typeof audioMode };

function startOn(os: 'ios' | 'android'): void {
  // The count of mode changes is not reset here; tests that compare it set it to 0 themselves.
  Object.assign(mockPhone, { os, mode: {}, isTooEarly: false, recorder: undefined, takers: new Set() });
  jest.replaceProperty(Platform, 'OS', os);
  jest.isolateModules(() => {
    app = { ...require('./sound'), ...require('./recorder'), ...require('./audioMode') };
  });
}

const onInterrupted = jest.fn();

beforeEach(() => {
  startOn('ios');
  onInterrupted.mockClear();
});

test('a recording plays once', async () => {
  const sound = await app.openSound(VOICE);
  const onEnded = jest.fn();
  sound.play(onEnded);
  mockPhone.player.tell({ didJustFinish: true });
  expect(onEnded).toHaveBeenCalledWith(true);
  expect(mockPhone.player.playing).toBe(false);
  sound.release();
  expect(mockPhone.player.isReleased).toBe(true);
});

test('with the phone on silent, only sounds that the user wants to hear are played', async () => {
  const own = await app.openSound(1);
  own.play();
  // This runs after the pending promises, so that the mode and the player have settled before they
  // are compared.
  await new Promise(setImmediate);
  expect([mockPhone.player.playing, mockPhone.mode.playsInSilentMode]).toEqual([true, false]);
  const recording = await app.openSound(VOICE);
  const { player } = mockPhone;
  // Three ways to end the use that keeps silent mode overridden. Releasing comes last, since the
  // sound is played again after the other two.
  const ends = [() => player.tell({ didJustFinish: true }), recording.pause, recording.release];
  for (const end of ends) {
    recording.play();
    await new Promise(setImmediate);
    expect([player.playing, mockPhone.mode.playsInSilentMode]).toEqual([true, true]);
    end();
    expect([player.playing, mockPhone.mode.playsInSilentMode]).toEqual([false, false]);
  }
});

test('a recording goes on while the user listens to another one, and restores the audio mode', async () => {
  await app.recorder.start('voice_1', onInterrupted);
  // This sound is opened but never played, and releasing it must not take the recording's mode
  // away.
  const heard = await app.openSound(VOICE);
  heard.release();
  expect(mockPhone.recorder.isRecording).toBe(true);
  expect(await app.recorder.stop()).toEqual({
    uri: 'file:///cache/voice.mp4',
    name: 'voice_1.mp4',
    type: 'audio/mp4',
  });
  expect(mockPhone.mode).toMatchObject({ allowsRecording: false, playsInSilentMode: false });
});

test.each(['ios', 'android'] as const)(
  'on %s listening and recording go on while the phone is locked',
  async (os) => {
    startOn(os);
    await app.recorder.start('voice_1', onInterrupted);
    const heard = await app.openSound(VOICE);
    heard.play();
    mockPhone.lock();
    expect([mockPhone.player.playing, mockPhone.recorder.isRecording]).toEqual([true, true]);
  },
);

test.each(['ios', 'android'] as const)(
  'on %s a recording says when something else takes the microphone, and is complete until then',
  async (os) => {
    startOn(os);
    await app.recorder.start('voice_1', onInterrupted);
    // Each listener is called as if the microphone were lost. Stopping afterwards must still yield
    // the file, without a second report.
    for (const take of mockPhone.takers) {
      take();
    }
    expect(await app.recorder.stop()).toMatchObject({ name: 'voice_1.mp4' });
    expect(onInterrupted).toHaveBeenCalledTimes(1);
    expect([mockPhone.recorder.isReleased, mockPhone.takers.size]).toEqual([true, 0]);
  },
);

test.each([
  ['when headphones are unplugged', 10, false],
  ['at its end, of which an iPhone tells only afterwards', 59.9, true],
])('a recording that the system stops has stopped for the app, too: %s', async (_, currentTime, isAtEnd) => {
  const sound = await app.openSound(VOICE);
  // Releasing within the callback also removes the reason for an iPhone to go on with the player.
  const onEnded = jest.fn(() => sound.release());
  sound.play(onEnded);
  const { player } = mockPhone;
  player.currentTime = currentTime;
  player.stopBySystem();
  expect(onEnded.mock.calls).toEqual([[isAtEnd]]);
  player.goOn();
  expect(player.playing).toBe(false);
});

test('a recording that was stopped before it has started fails', async () => {
  startOn('android');
  await app.recorder.start('voice_1', onInterrupted);
  mockPhone.isTooEarly = true;
  await expect(app.recorder.stop()).rejects.toThrow();
  // Android's mode is only set again when something is played. If the failed stop had left its
  // recording counted, this sound would be audible with the phone on silent.
  (await app.openSound(1)).play();
  await new Promise(setImmediate);
  expect(mockPhone.mode.playsInSilentMode).toBe(false);
});

test.each(['ios', 'android'] as const)(
  'a call on %s keeps its sound while other sounds are played',
  async (os) => {
    startOn(os);
    app.audioMode.beginCall();
    mockPhone.modeChanges = 0;
    const sound = await app.openSound(VOICE);
    sound.play();
    sound.release();
    // Both playing and releasing could disturb the call, so neither has reached the player yet.
    expect(mockPhone.player).toMatchObject({ playing: false, isReleased: false });
    expect(mockPhone.modeChanges).toBe(0);
    app.audioMode.endCall();
    // The waiting release runs within `endCall`, so nothing has to be awaited.
    expect(mockPhone.player.isReleased).toBe(true);
    // An iPhone's call has changed the mode, which Android's leaves alone.
    expect(mockPhone.modeChanges).toBe(os === 'ios' ? 1 : 0);
  },
);

test('Android is asked for a mode, and with it for the loudspeaker, only once there is something to hear', async () => {
  startOn('android');
  mockPhone.modeChanges = 0;
  const sound = await app.openSound(1);
  expect(mockPhone.modeChanges).toBe(0);
  mockNative.isInPhoneCall = true;
  sound.play();
  await new Promise(setImmediate);
  expect(mockPhone).toMatchObject({ modeChanges: 0, player: { playing: false } });
  mockNative.isInPhoneCall = false;
  // The second time needs the same mode as the first, so it is not set again and the count stays
  // at 1.
  for (const _ of [1, 2]) {
    sound.play();
    await new Promise(setImmediate);
    mockPhone.player.tell({ didJustFinish: true });
  }
  expect(mockPhone.modeChanges).toBe(1);
});
