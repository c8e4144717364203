/*
 * Tests the player against mocks of the sound and the dialogs. Each sound that is opened lands in
 * openedSounds, where a test moves its position, ends it or looks whether it was released. Fake
 * timers drive the polling of the position.
 */
import { dialogs } from '../../../platform/dialogs/__mocks__/dialogs';
import { openedSounds, openSound } from '../../../platform/media/__mocks__/sound';
import { GreetingPlayer } from './GreetingPlayer';

beforeEach(() => {
  jest.useFakeTimers();
  // The list is shared by the tests; it is emptied so that index 0 is the first sound of the
  // current test.
  openedSounds.length = 0;
});

afterEach(() => jest.useRealTimers());

test('the greeting plays with its progress to the end, and begins anew after a pause', async () => {
  const player = new GreetingPlayer();
  await player.open('greeting');
  expect(player).toMatchObject({ voicemailPlaying: true, voicemailDuration: 60, voicemailProgress: 0 });
  // 15 of 60 seconds are 25 percent, but the player notices only when its one-second interval
  // fires.
  openedSounds[0]!.position = 15;
  jest.advanceTimersByTime(1000);
  expect(player.voicemailProgress).toBe(25);

  player.pauseVoicemailPlaying();
  expect(openedSounds[0]!.isPlaying).toBe(false);
  await player.startVoicemailPlaying('greeting');
  expect(openedSounds.map(({ isReleased }) => isReleased)).toEqual([true, false]);
  openedSounds[1]!.end();
  expect(player).toMatchObject({ voicemailPlaying: false, voicemailPlayingTime: 0, voicemailProgress: 0 });
});

test('nothing plays once the sheet is closed, and a sound that fails closes it', async () => {
  const player = new GreetingPlayer();
  const opening = player.open('greeting');
  // Closes while the sound is still being opened, so it arrives too late to play.
  player.close();
  await opening;
  expect(openedSounds[0]).toMatchObject({ isPlaying: false, isReleased: true });

  openSound.mockRejectedValueOnce(new Error('404'));
  await player.open('greeting');
  expect(player.listenVoicemailVisible).toBe(false);
  jest.runAllTimers();
  expect(dialogs.alert).toHaveBeenCalledWith('Error', "Sorry, we can't play this sound");
});
