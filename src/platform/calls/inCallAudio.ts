import { AppRegistry, AppState, DeviceEventEmitter, Platform } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import { kalvoraNative } from '../../../modules/kalvora-native';
import { audioMode } from '../media/audioMode';

/** The phone's sound during a call, its ringing, and the screen that goes dark at the ear. */
export interface InCallAudio {
  /**
   * A call with pictures is heard on the loudspeaker, one without them at the ear, and both in a headset if there is
   * one. Called again when the camera is turned on or off.
   */
  start(media: 'audio' | 'video'): void;
  stop(): void;
  /** Also when there is a headset. Undefined leaves the choice to the phone. */
  forceSpeaker(isForced: true | undefined): void;
  /** Rings until it is told to stop, though not while a call goes on, which would lose its sound to the ringing. */
  startRingtone(): void;
  stopRingtone(): void;
  /** What a caller hears while the other one's phone rings: to be called after `start`, and ended by `stop`, too. */
  startRingback(): void;
  stopRingback(): void;
  turnScreenOff(): void;
  turnScreenOn(): void;
  /** Tells when the phone is held to the ear, and when it is taken away. Yields the operation that ends it. */
  onProximity(listener: (event: { isNear: boolean }) => void): () => void;
}

/** The sounds in `assets/sounds`, which the package knows by their names. */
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
 * The package learns only when it starts whether there are pictures, and on iOS a stop would silence the call. So it
 * always starts with pictures there, after which `false` means what a call without them wants: the ear or a headset.
 */
function startCallSound(): void {
  InCallManager.start({ media: Platform.OS === 'ios' ? 'video' : media });
  chooseRoute();
}

/** Also for a call that only rings: the app has to hear that the other one has given up. */
function serveCalls(): void {
  const isServed = isInCall || isToRing;
  (isServed ? kalvoraNative?.startCallService() : kalvoraNative?.stopCallService())?.catch(console.error);
}

/** Only during a call: the phone would else go into its mode for calls, and stay there. */
function chooseRoute(): void {
  if (isInCall) {
    const otherwise = Platform.OS === 'ios' && media === 'audio' ? false : undefined;
    InCallManager.setForceSpeakerphoneOn((isSpeakerForced || otherwise) as boolean);
  }
}

// Android ends all this when it draws the app anew, and starts no service while the app is out of sight. What goes on
// already is not begun again.
AppState.addEventListener('change', (state) => {
  if (Platform.OS === 'android' && state === 'active') {
    isInCall ? startCallSound() : ringIfWanted();
    serveCalls();
  }
});

// The call service runs this task, which has nothing to do but last: meanwhile Android lets the app's timers go on.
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
    // On iOS `stop` brings back what it has found at the start, which can be the sound of a call. The package does one
    // thing after the other, and answers once that is done.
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
    // On iOS it goes back to the way in which the package has started.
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
