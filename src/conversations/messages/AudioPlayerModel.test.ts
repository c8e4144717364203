/*
 * Tests `AudioPlayerModel` with mock sounds: those opened are collected in `openedSounds`, where a
 * test sets the position or ends the sound by hand. Fake timers drive the interval that reads the
 * position. Most tests use `open`, whose player gets its address only after the first press on
 * "Play", and then `settled` to let the loading finish.
 */
import { observable, runInAction } from 'mobx';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { openedSounds, openSound } from '../../platform/media/__mocks__/sound';
import { setStores } from '../../testing/stores';
import { AudioPlayerModel } from './AudioPlayerModel';

/**
 * Observable, so that the model's reaction notices when a call starts.
 */
const callsStore = observable({ isCallHere: false });
setStores({ callsStore } as never);

/**
 * Lets pending promises finish without moving the clock on.
 */
const settled = () => jest.advanceTimersByTimeAsync(0);

beforeEach(() => {
  jest.useFakeTimers();
  openedSounds.length = 0;
});
afterEach(() => jest.useRealTimers());

/** A player whose owner loads the address on request. */
function open(url: string) {
  const player = new AudioPlayerModel();
  // Goes the long way on the first press: `onUrlLoading`, then `setUrl`, which loads and plays.
  player.onUrlLoading = async () => player.setUrl(url);
  return { player, leave: player.show() };
}

test('only one player plays at a time, and each resumes where it was paused', async () => {
  const { player: one } = open('one');
  const { player: other } = open('other');
  one.onPlayPress();
  expect(one.isLoading).toBe(true);
  await settled();
  const [sound] = openedSounds;
  expect(one).toMatchObject({ isLoading: false, isPlaying: true });
  sound!.position = 15;
  // The position is read once a second, so the 15 isn't known to the player before this.
  await jest.advanceTimersByTimeAsync(1000);
  // 15 of 60 seconds are 25%, 15 of 10 are capped at 100, and a duration of 0 gives 0 instead of a
  // division by zero.
  expect([one.getProgress(60), one.getProgress(10), one.getProgress(0)]).toEqual([25, 100, 0]);

  other.onPlayPress();
  await settled();
  expect([one.isPlaying, sound!.isPlaying, other.isPlaying]).toEqual([false, false, true]);
  // A paused player keeps its sound, so it goes on at once, without `settled`.
  one.onPlayPress();
  expect([one.isPlaying, sound!.position, other.isPlaying]).toEqual([true, 15, false]);

  sound!.end();
  expect([one.isPlaying, one.currentTime, sound!.position]).toEqual([false, 0, 0]);
  expect(openSound).toHaveBeenCalledTimes(2);
});

test('a recording that a call or the phone has stopped goes on where it was', async () => {
  const { player } = open('one');
  player.onPlayPress();
  await settled();
  runInAction(() => Object.assign(callsStore, { isCallHere: true }));
  expect([player.isPlaying, openedSounds[0]!.isPlaying]).toEqual([false, false]);
  // The end of the call doesn't resume the sound; the user has to press "Play" again.
  runInAction(() => Object.assign(callsStore, { isCallHere: false }));

  player.onPlayPress();
  openedSounds[0]!.position = 15;
  // An end without success keeps the 15 seconds but releases the sound. The next press therefore
  // opens a second one and moves it to 15.
  openedSounds[0]!.end(false);
  expect([player.isPlaying, player.currentTime, openedSounds[0]!.isReleased]).toEqual([false, 15, true]);
  player.onPlayPress();
  await settled();
  expect([player.isPlaying, openedSounds[1]!.position]).toEqual([true, 15]);
});

test('race: a sound that is loaded after its player has gone is released', async () => {
  const { player, leave } = open('one');
  player.onPlayPress();
  // Leaving empties the player's address, so the sound that arrives later no longer matches it.
  leave();
  await settled();
  expect(openedSounds).toMatchObject([{ isReleased: true, isPlaying: false }]);
  expect(player.isPlaying).toBe(false);
});

test('a sound is loaded only once the user wants to hear it', async () => {
  const player = new AudioPlayerModel('one');
  player.show();
  // The same address again is ignored.
  player.setUrl('one');
  await settled();
  expect(openedSounds).toHaveLength(0);
  player.onPlayPress();
  await settled();
  // Another address stops the old sound at once and plays the new one without a further press.
  player.setUrl('two');
  expect(player.isPlaying).toBe(false);
  await settled();
  expect(openedSounds).toMatchObject([{ isReleased: true }, { source: 'two', isPlaying: true }]);
});

test('leaving stops the sound', async () => {
  const { player, leave } = open('one');
  player.onPlayPress();
  await settled();
  leave();
  expect(openedSounds).toMatchObject([{ isReleased: true }]);
  // The interval that reads the position must be gone too.
  expect(jest.getTimerCount()).toBe(0);
});

test('a sound that can’t be played shows an alert, and can be retried', async () => {
  const { player } = open('one');
  openSound.mockRejectedValueOnce(new Error('Format'));
  player.onPlayPress();
  await settled();
  expect(player.isLoading).toBe(false);
  expect(dialogs.alert).toHaveBeenCalledWith('Error', "Sorry, we can't play this sound");
  player.onPlayPress();
  await settled();
  expect(player.isPlaying).toBe(true);
  openedSounds[0]!.end(false);
  player.onPlayPress();
  await settled();
  expect(openedSounds).toMatchObject([{ isReleased: true }, { isPlaying: true }]);

  player.onPausePress();
  const { player: other } = open('');
  // Here the address itself can't be loaded, so no sound is opened, and the spinner still has to
  // end.
  other.onUrlLoading = () => Promise.reject(new Error('Offline'));
  other.onPlayPress();
  await settled();
  expect(other.isLoading).toBe(false);
});
