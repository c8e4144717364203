import { type AudioPlayer, type AudioStatus, createAudioPlayer } from 'expo-audio';
import { audioMode } from './audioMode';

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

/**
 * Opens one of the app's own sounds (`require`), or a recording at a web address that the user wants to hear. Fails
 * when the sound can't be played.
 */
export async function openSound(source: number | string): Promise<Sound> {
  if (typeof source === 'number') {
    await audioMode.setForOwnSound();
    return soundOf(await load(source));
  }
  const endHearing = await audioMode.setFor('hearing');
  try {
    return soundOf(await load(source), endHearing);
  } catch (error) {
    endHearing();
    throw error;
  }
}

function load(source: number | string): Promise<AudioPlayer> {
  return new Promise((resolve, reject) => {
    // Otherwise the end of any sound would also end that of a call on iOS, as would the release of the last player.
    const player = createAudioPlayer(source, { keepAudioSessionActive: true });
    const loading = listen(player, ({ isLoaded, error }) => {
      if (error) {
        loading.remove();
        audioMode.afterCall(() => player.release());
        reject(new Error(error));
      } else if (isLoaded) {
        loading.remove();
        resolve(player);
      }
    });
  });
}

function listen(player: AudioPlayer, listener: (status: AudioStatus) => void) {
  return player.addListener('playbackStatusUpdate', listener);
}

/**
 * `endHearing`: of a recording, which is heard on a silent phone, too. This lasts no longer than the playing, since the
 * app's own sounds would be heard as well.
 */
function soundOf(player: AudioPlayer, endHearing?: () => void): Sound {
  const isRecording = endHearing !== undefined;
  let onEnded: ((success: boolean) => void) | undefined;
  /** Counts how often it was played or paused, for a change of the mode that comes late. */
  let turn = 0;
  const stop = () => {
    turn++;
    player.pause();
    endHearing?.();
    endHearing = undefined;
  };
  const end = (success: boolean) => {
    // Otherwise Android plays on as soon as the position is set back.
    stop();
    const report = onEnded;
    onEnded = undefined;
    report?.(success);
  };
  listen(player, ({ didJustFinish, error }) => {
    if (didJustFinish || error) {
      end(!error);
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
      if (!isRecording || endHearing) {
        player.play();
        return;
      }
      const own = ++turn;
      audioMode.setFor('hearing').then(
        (endUse) => {
          if (own === turn) {
            endHearing = endUse;
            player.play();
          } else {
            endUse();
          }
        },
        () => own === turn && end(false),
      );
    },
    pause: stop,
    release() {
      onEnded = undefined;
      stop();
      audioMode.afterCall(() => player.release());
    },
  };
}
