import { type AudioPlayer, type AudioStatus, createAudioPlayer } from 'expo-audio';
import { Platform } from 'react-native';
import { kalvoraNative } from '../../../modules/kalvora-native';
import { audioMode } from './audioMode';

/** An iPhone's player has used up what it has loaded, and goes on when there is more. */
const WAITING = 'waitingToPlayAtSpecifiedRate';
const END_SECONDS = 0.5;

/** A loaded sound. Times are in seconds. */
export interface Sound {
  readonly duration: number;
  readonly position: number;
  setPosition(seconds: number): void;
  /**
   * Plays from the current position. `onEnded` gets `false` when the sound has stopped before its end: after an error, or
   * since the phone has stopped it, as for a call or when headphones are unplugged. Release it then, and open it anew:
   * otherwise the phone may go on with it by itself.
   */
  play(onEnded?: (success: boolean) => void): void;
  /** Keeps the position. */
  pause(): void;
  /** Stops the sound, which can't be used afterwards. */
  release(): void;
}

/** Opens one of the app's own sounds (`require`), or a recording at a web address. Fails when it can't be played. */
export async function openSound(source: number | string): Promise<Sound> {
  if (typeof source === 'number') {
    return soundOf(await load(source));
  }
  const endUse = await audioMode.setFor('hearing');
  try {
    return soundOf(await load(source), endUse);
  } catch (error) {
    endUse();
    throw error;
  }
}

function load(source: number | string): Promise<AudioPlayer> {
  return new Promise((resolve, reject) => {
    // Otherwise on iOS the end of any sound, or the release of the last player, would also end a call's sound. On Android
    // with it, the user's music would stay silent.
    const player = createAudioPlayer(source, { keepAudioSessionActive: Platform.OS === 'ios' });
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
 * `endUse`: of the audio mode, for a recording, which is played with the phone on silent, too. Called as soon as the
 * playing ends, since the app's own sounds would also be heard until then.
 */
function soundOf(player: AudioPlayer, endUse?: () => void): Sound {
  const isRecording = endUse !== undefined;
  let onEnded: ((success: boolean) => void) | undefined;
  /** The system plays it, which it may stop by itself. */
  let isHeard = false;
  /** Race: counts each play and pause, so that a late change of the audio mode is ignored. */
  let turn = 0;
  const start = () => {
    if (isRecording && Platform.OS === 'android') {
      // Out of sight, Android silences whoever doesn't show controls in the tray.
      player.setActiveForLockScreen(true, { title: 'Kalvora' });
    }
    player.play();
  };
  const stop = () => {
    turn++;
    isHeard = false;
    player.pause();
    if (isRecording && Platform.OS === 'android') {
      player.clearLockScreenControls();
    }
    endUse?.();
    endUse = undefined;
  };
  const end = (success: boolean) => {
    // Otherwise Android would go on playing when the position is reset.
    stop();
    const report = onEnded;
    onEnded = undefined;
    report?.(success);
  };
  const listening = listen(player, ({ currentTime, didJustFinish, duration, error, playing, ...status }) => {
    if (didJustFinish || error) {
      end(!error);
    } else if (playing) {
      // Race: it may have been paused since.
      isHeard = player.playing;
    } else if (isHeard && status.timeControlStatus !== WAITING && !player.playing) {
      // At its end, too, an iPhone may first tell that it has stopped.
      end(duration - currentTime < END_SECONDS);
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
      if (endUse) {
        start();
        return;
      }
      if (!isRecording && kalvoraNative?.isInPhoneCall) {
        // To set the mode can put the phone call on the loudspeaker.
        return;
      }
      const own = ++turn;
      audioMode.setFor(isRecording ? 'hearing' : 'ownSound').then(
        (endOwnUse) => {
          if (own === turn) {
            endUse = endOwnUse;
            start();
          } else {
            endOwnUse();
          }
        },
        () => own === turn && end(false),
      );
    },
    pause: stop,
    release() {
      onEnded = undefined;
      listening.remove();
      stop();
      audioMode.afterCall(() => player.release());
    },
  };
}
