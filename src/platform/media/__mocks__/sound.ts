/*
 * Opens silent sounds that never end by themselves. Each one is kept in a shared list, where a
 * test finds it, reads its state and ends it.
 */
import type { Sound } from '../sound';

/** A sound that a test has opened; `end` simulates its end. */
export interface FakeSound extends Sound {
  source: number | string;
  isPlaying: boolean;
  isReleased: boolean;
  position: number;
  end(success?: boolean): void;
}

/**
 * It grows with each opening until a test empties it.
 */
export const openedSounds: FakeSound[] = [];

export const openSound = jest.fn(async (source: number | string): Promise<Sound> => {
  // Pausing and releasing keep the callback, so a later `end` still reports to it.
  let onEnded: ((success: boolean) => void) | undefined;
  const sound: FakeSound = {
    source,
    duration: 60,
    position: 0,
    isPlaying: false,
    isReleased: false,
    setPosition(seconds) {
      sound.position = seconds;
    },
    play(next) {
      onEnded = next;
      sound.isPlaying = true;
    },
    pause() {
      sound.isPlaying = false;
    },
    release() {
      sound.isPlaying = false;
      sound.isReleased = true;
    },
    end(success = true) {
      sound.isPlaying = false;
      onEnded?.(success);
    },
  };
  openedSounds.push(sound);
  return sound;
});
