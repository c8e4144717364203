import { type AudioPlayer, type AudioStatus, createAudioPlayer } from 'expo-audio';

/** One sound that is ready to play. Times are in seconds. */
export interface Sound {
  readonly duration: number;
  readonly position: number;
  setPosition(seconds: number): void;
  /** Plays on from the position. Calls back when the sound has ended, with whether it played well. */
  play(onEnded?: (success: boolean) => void): void;
  /** Keeps the position. */
  pause(): void;
  /** Ends the playing, too, and makes the sound unusable. */
  release(): void;
}

/** Opens one of the app's own sounds (`require`) or a web address. Fails when the sound can't be played. */
export function openSound(source: number | string): Promise<Sound> {
  return new Promise((resolve, reject) => {
    const player = createAudioPlayer(source);
    const loading = listen(player, ({ isLoaded, error }) => {
      if (error) {
        loading.remove();
        player.remove();
        reject(new Error(error));
      } else if (isLoaded) {
        loading.remove();
        resolve(soundOf(player));
      }
    });
  });
}

function listen(player: AudioPlayer, listener: (status: AudioStatus) => void) {
  return player.addListener('playbackStatusUpdate', listener);
}

function soundOf(player: AudioPlayer): Sound {
  let onEnded: ((success: boolean) => void) | undefined;
  listen(player, ({ didJustFinish, error }) => {
    if (didJustFinish || error) {
      const report = onEnded;
      onEnded = undefined;
      report?.(!error);
    }
  });
  return {
    get duration() {
      return player.duration;
    },
    get position() {
      return player.currentTime;
    },
    setPosition: (seconds) => void player.seekTo(seconds).catch(console.error),
    play(onEndedNext) {
      onEnded = onEndedNext;
      player.play();
    },
    pause: () => player.pause(),
    release() {
      onEnded = undefined;
      player.remove();
    },
  };
}
