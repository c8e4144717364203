import { Asset } from 'expo-asset';
import type { InCallAudio } from './inCallAudio';

function repeating(sound: number) {
  let player: HTMLAudioElement | undefined;
  const stop = () => {
    player?.pause();
    player = undefined;
  };
  const start = () => {
    stop();
    player = new Audio(Asset.fromModule(sound).uri);
    player.loop = true;
    // The browser blocks sound before the user has touched the page.
    player.play().catch(() => {});
  };
  return { start, stop };
}

const ringtone = repeating(require('../../../assets/sounds/incallmanager_ringtone.mp3'));
const ringback = repeating(require('../../../assets/sounds/incallmanager_ringback.mp3'));

/** Vibrations and pauses in turn, in milliseconds, as many as a browser takes. */
const VIBRATION = new Array(99).fill(1000);

/** A browser chooses the output by itself, and has no earpiece. */
export const inCallAudio: InCallAudio = {
  start() {},
  stop() {},
  forceSpeaker() {},
  startRingtone() {
    ringtone.start();
    navigator.vibrate?.(VIBRATION);
  },
  stopRingtone() {
    ringtone.stop();
    navigator.vibrate?.(0);
  },
  startRingback: ringback.start,
  stopRingback: ringback.stop,
  turnScreenOff() {},
  turnScreenOn() {},
  onProximity: () => () => {},
  onSoundTaken: () => () => {},
};
