import { AppRegistry, AppState, DeviceEventEmitter, Platform } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import { kalvoraAudio, kalvoraNative } from '../../../modules/kalvora-native';
import { audioMode } from '../media/audioMode';

/** The phone's sound during a call, the ringtone, and the proximity sensor. */
export interface InCallAudio {
  /**
   * Video calls use the loudspeaker, others the earpiece, and both a headset if there is one. Call it again when the
   * camera is turned on or off.
   */
  start(media: 'audio' | 'video'): void;
  stop(): void;
  /** Forces the loudspeaker, also with a headset. Undefined leaves the choice to the phone. */
  forceSpeaker(isForced: true | undefined): void;
  /**
   * Rings and vibrates until it is stopped, as loudly as the phone's user has set it. During a call the user hears a tone
   * in it instead: a ringtone would end the call's sound, and an iPhone doesn't vibrate then.
   */
  startRingtone(): void;
  stopRingtone(): void;
  /** The sound while the other phone rings. Call it after `start`; `stop` ends it, too. */
  startRingback(): void;
  stopRingback(): void;
  turnScreenOff(): void;
  turnScreenOn(): void;
  /**
   * Calls the listener when the phone is held to the ear, and when it is taken away. Yields the function that
   * unsubscribes.
   */
  onProximity(listener: (event: { isNear: boolean }) => void): () => void;
  /**
   * Calls the listener when an ordinary phone call, or on an iPhone anything else, has taken the sound of the app's call:
   * the two sides no longer hear each other. Yields the function that unsubscribes.
   */
  onSoundTaken(listener: () => void): () => void;
}

/** The package's name for the sounds in `assets/sounds`. */
const OWN_SOUND = '_BUNDLE_';

/**
 * Pauses and vibrations in turn, in milliseconds. They are played once, so they last longer than any call rings. An
 * iPhone vibrates for a moment after each of them.
 */
const VIBRATION = new Array(120).fill(1000);

/** The sound is lost, and will come back. */
const AUDIOFOCUS_LOSS_TRANSIENT = -2;

/** Android begins the mode of a call only after a moment. */
const MODE_CHANGE_MS = 500;

let isInCall = false;
let isToRing = false;
let isToRingBack = false;
let media: 'audio' | 'video' = 'audio';
let isSpeakerForced = false;

/** Plays what has to be heard now: a ringtone, or in a call the sound of a phone that rings. */
function playTones(): void {
  if (!isInCall) {
    // A locked iPhone would be silent. A call keeps the screen on by itself.
    InCallManager.setKeepScreenOn(isToRing);
    isToRing
      ? InCallManager.startRingtone(OWN_SOUND, VIBRATION, 'default', -1)
      : InCallManager.stopRingtone();
  } else if (isToRing || isToRingBack) {
    InCallManager.startRingback(OWN_SOUND);
    // On iOS the ringback resets the route.
    chooseRoute();
  } else {
    InCallManager.stopRingback();
  }
}

/**
 * The package decides only at its start whether it is a video call, and on iOS stopping it would silence the call. So
 * there it always starts as a video call, after which `false` selects what a call without video needs: the earpiece or
 * a headset.
 */
function startCallSound(): void {
  InCallManager.start({ media: Platform.OS === 'ios' ? 'video' : media });
  chooseRoute();
  setTimeout(chooseRoute, MODE_CHANGE_MS);
}

/** Also while a call only rings: the app has to receive the event when the caller hangs up. */
function serveCalls(): void {
  const isServed = isInCall || isToRing;
  (isServed ? kalvoraNative?.startCallService() : kalvoraNative?.stopCallService())?.catch(console.error);
}

/** Only during a call: otherwise the phone would switch to its call mode, and stay there. */
function chooseRoute(): void {
  if (!isInCall) {
    return;
  }
  const otherwise = Platform.OS === 'ios' && media === 'audio' ? false : undefined;
  InCallManager.setForceSpeakerphoneOn((isSpeakerForced || otherwise) as boolean);
  if (Platform.OS === 'android' && media === 'audio' && !isSpeakerForced) {
    // The package hasn't noticed it when Android turns the loudspeaker on as soon as the call's mode begins, because the
    // app has asked for it before: expo-audio does with each change of its mode.
    InCallManager.setSpeakerphoneOn(false);
  }
}

/** The phone's sound belongs to the calls from the first ring on. */
function beginUse(): void {
  audioMode.beginCall();
  serveCalls();
}

function endUse(): void {
  serveCalls();
  // Race: on iOS the package restores the mode from before its start, which can be the one of another call, or of a
  // recording that has ended. It handles one request after the other, so this answer comes when it is done.
  InCallManager.getIsWiredHeadsetPluggedIn()
    .catch(console.error)
    .then(() => isInCall || isToRing || audioMode.endCall());
}

/**
 * A phone call takes the sound as soon as it rings, and others do for a voice message. But only a call that was taken
 * silences the app's.
 */
function onPhoneCallTaken(listener: () => void): () => void {
  let checks: ReturnType<typeof setInterval> | undefined;
  const subscription = DeviceEventEmitter.addListener('onAudioFocusChange', ({ eventCode }) => {
    clearInterval(checks);
    if (eventCode === AUDIOFOCUS_LOSS_TRANSIENT) {
      checks = setInterval(() => {
        if (!isInCall) {
          clearInterval(checks);
        } else if (kalvoraNative?.isInPhoneCall !== false) {
          clearInterval(checks);
          listener();
        }
      }, 1000);
    }
  });
  return () => {
    clearInterval(checks);
    subscription.remove();
  };
}

// Android ends all this when it destroys the app's screen, and doesn't let the app start a service in the background.
// So it is started again when the user comes back; what still runs is not affected.
AppState.addEventListener('change', (state) => {
  if (Platform.OS === 'android' && state === 'active' && (isInCall || isToRing)) {
    // What rings may only have vibrated out of sight.
    isInCall ? startCallSound() : InCallManager.stopRingtone();
    playTones();
    serveCalls();
  }
});

// The call service runs this task, which never ends. Meanwhile Android doesn't stop the app's timers.
AppRegistry.registerHeadlessTask('Call', () => () => new Promise(() => {}));

export const inCallAudio: InCallAudio = {
  start(nextMedia) {
    if (Platform.OS === 'android' && isInCall && media !== nextMedia) {
      InCallManager.stop();
    }
    media = nextMedia;
    isInCall = true;
    beginUse();
    // First what rings: on iOS its end would silence the call.
    InCallManager.stopRingtone();
    startCallSound();
    playTones();
  },
  stop() {
    if (isInCall) {
      isInCall = false;
      isToRingBack = false;
      isSpeakerForced = false;
      InCallManager.stop();
      playTones();
      endUse();
    }
  },
  forceSpeaker(isForced) {
    isSpeakerForced = Boolean(isForced);
    chooseRoute();
  },
  startRingtone() {
    isToRing = true;
    beginUse();
    playTones();
  },
  stopRingtone() {
    if (isToRing) {
      isToRing = false;
      playTones();
      endUse();
    }
  },
  startRingback() {
    isToRingBack = true;
    playTones();
  },
  stopRingback() {
    isToRingBack = false;
    playTones();
  },
  turnScreenOff: () => InCallManager.turnScreenOff(),
  turnScreenOn: () => InCallManager.turnScreenOn(),
  onProximity(listener) {
    const subscription = DeviceEventEmitter.addListener('Proximity', listener);
    return () => subscription.remove();
  },
  onSoundTaken(listener) {
    if (Platform.OS === 'android') {
      return onPhoneCallTaken(listener);
    }
    const subscription = kalvoraAudio?.addListener('SoundTaken', () => isInCall && listener());
    return () => subscription?.remove();
  },
};
