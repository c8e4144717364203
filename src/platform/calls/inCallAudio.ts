import { AppRegistry, AppState, DeviceEventEmitter, Platform } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import { kalvoraNative } from '../../../modules/kalvora-native';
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
  /** Rings until it is stopped. Not during a call, which would lose its sound. */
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
}

/** The package's name for the sounds in `assets/sounds`. */
const OWN_SOUND = '_BUNDLE_';

let isInCall = false;
let isToRing = false;
let media: 'audio' | 'video' = 'audio';
let isSpeakerForced = false;

function ringIfWanted(): void {
  if (isToRing && !isInCall) {
    InCallManager.startRingtone(OWN_SOUND, undefined as never, 'default', -1);
  } else {
    InCallManager.stopRingtone();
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
}

/** Also while a call only rings: the app has to receive the event when the caller hangs up. */
function serveCalls(): void {
  const isServed = isInCall || isToRing;
  (isServed ? kalvoraNative?.startCallService() : kalvoraNative?.stopCallService())?.catch(console.error);
}

/** Only during a call: otherwise the phone would switch to its call mode, and stay there. */
function chooseRoute(): void {
  if (isInCall) {
    const otherwise = Platform.OS === 'ios' && media === 'audio' ? false : undefined;
    InCallManager.setForceSpeakerphoneOn((isSpeakerForced || otherwise) as boolean);
  }
}

// Android ends all this when it destroys the app's screen, and doesn't let the app start a service in the background.
// So it is started again when the user comes back; what still runs is not affected.
AppState.addEventListener('change', (state) => {
  if (Platform.OS === 'android' && state === 'active') {
    isInCall ? startCallSound() : ringIfWanted();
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
    audioMode.beginCall();
    ringIfWanted();
    startCallSound();
    serveCalls();
  },
  stop() {
    if (!isInCall) {
      return;
    }
    isInCall = false;
    isSpeakerForced = false;
    InCallManager.stop();
    ringIfWanted();
    serveCalls();
    // Race: on iOS `stop` restores the mode from before the start, which can be the one of another call. The package
    // handles one request after the other, so this answer comes when it is done.
    InCallManager.getIsWiredHeadsetPluggedIn()
      .catch(console.error)
      .then(() => isInCall || audioMode.endCall());
  },
  forceSpeaker(isForced) {
    isSpeakerForced = Boolean(isForced);
    chooseRoute();
  },
  startRingtone() {
    isToRing = true;
    ringIfWanted();
    serveCalls();
  },
  stopRingtone() {
    isToRing = false;
    ringIfWanted();
    serveCalls();
  },
  startRingback() {
    InCallManager.startRingback(OWN_SOUND);
    // On iOS the ringback resets the route.
    chooseRoute();
  },
  stopRingback: () => InCallManager.stopRingback(),
  turnScreenOff: () => InCallManager.turnScreenOff(),
  turnScreenOn: () => InCallManager.turnScreenOn(),
  onProximity(listener) {
    const subscription = DeviceEventEmitter.addListener('Proximity', listener);
    return () => subscription.remove();
  },
};
