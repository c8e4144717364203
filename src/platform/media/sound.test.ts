/*
 * Tests the real `openSound` with a mocked player, whose status the tests tell by hand, and reads
 * the audio mode from the calls of `setAudioModeAsync`. Those calls and the state of `audioMode`
 * carry over from one test to the next.
 */
import { setAudioModeAsync } from 'expo-audio';
import { audioMode } from './audioMode';
import { openSound } from './sound';

jest.unmock('./sound');

type Listener = (status: object) => void;

/** Plays on when it is set back after its end, as Android's player does. */
class MockPlayer {
  isToPlay = false;
  private readonly listeners: Listener[] = [];

  addListener(_: string, listener: Listener) {
    this.listeners.push(listener);
    return { remove: () => this.listeners.splice(this.listeners.indexOf(listener), 1) };
  }
  tell(status: object) {
    // Goes through a copy, since a listener may remove itself while it is told, as the one in
    // `load` does.
    for (const listener of [...this.listeners]) {
      listener(status);
    }
  }
  play() {
    this.isToPlay = true;
  }
  pause() {
    this.isToPlay = false;
  }
  remove() {}
}

let mockPlayer: MockPlayer;

jest.mock('expo-audio', () => ({
  setAudioModeAsync: jest.fn(async () => {}),
  createAudioPlayer() {
    mockPlayer = new MockPlayer();
    // Delayed, because `load` adds its listener only after it has got the player.
    setTimeout(() => mockPlayer.tell({ isLoaded: true }));
    return mockPlayer;
  },
}));

const playsWhenSilent = () => jest.mocked(setAudioModeAsync).mock.lastCall![0].playsInSilentMode;

test('a recording plays once', async () => {
  const sound = await openSound('https://a.example/voice.mp4');
  const onEnded = jest.fn();
  sound.play(onEnded);
  mockPlayer.tell({ didJustFinish: true });
  expect(onEnded).toHaveBeenCalledWith(true);
  expect(mockPlayer.isToPlay).toBe(false);
  sound.release();
});

test('a silent phone plays what the user has asked for, and nothing else', async () => {
  // One of the app's own sounds sets no mode when it is opened, so the last call is still an
  // earlier one.
  await openSound(1);
  expect(playsWhenSilent()).toBe(false);
  const recording = await openSound('https://a.example/voice.mp4');
  expect(playsWhenSilent()).toBe(true);
  recording.release();
  expect(playsWhenSilent()).toBe(false);
});

test('on iOS a call keeps its own mode, with the microphone', async () => {
  audioMode.setInCall(true);
  // Forgets the earlier calls, so that only those of opening and releasing count.
  jest.mocked(setAudioModeAsync).mockClear();
  (await openSound('https://a.example/voice.mp4')).release();
  expect(setAudioModeAsync).not.toHaveBeenCalled();
});
