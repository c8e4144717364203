import { DeviceEventEmitter } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import { kalvoraNative } from '../../../modules/kalvora-native';
import { audioMode } from '../media/audioMode';

/** The phone's sound during a call, its ringing, and the screen that goes dark at the ear. */
export interface InCallAudio {
  /** A call with pictures begins on the loudspeaker, one without them at the ear. */
  start(media: 'audio' | 'video'): void;
  stop(): void;
  /** Undefined leaves the choice to the phone, which may have a headset. */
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

function setInCall(isNow: boolean): void {
  isInCall = isNow;
  audioMode.setInCall(isNow);
  ringIfWanted();
}

function ringIfWanted(): void {
  if (isToRing && !isInCall) {
    InCallManager.startRingtone(OWN_SOUND, undefined as never, 'default', -1);
  } else {
    InCallManager.stopRingtone();
  }
}

export const inCallAudio: InCallAudio = {
  start(media) {
    setInCall(true);
    InCallManager.start({ media });
    kalvoraNative?.startCallService().catch(console.error);
  },
  stop() {
    InCallManager.stop();
    kalvoraNative?.stopCallService().catch(console.error);
    setInCall(false);
  },
  forceSpeaker: (isForced) => InCallManager.setForceSpeakerphoneOn(isForced as boolean),
  startRingtone() {
    isToRing = true;
    ringIfWanted();
  },
  stopRingtone() {
    isToRing = false;
    ringIfWanted();
  },
  startRingback: () => InCallManager.startRingback(OWN_SOUND),
  stopRingback: () => InCallManager.stopRingback(),
  turnScreenOff: () => InCallManager.turnScreenOff(),
  turnScreenOn: () => InCallManager.turnScreenOn(),
  onProximity(listener) {
    const subscription = DeviceEventEmitter.addListener('Proximity', listener);
    return () => subscription.remove();
  },
};
