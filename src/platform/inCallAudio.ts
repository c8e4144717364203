import { DeviceEventEmitter } from 'react-native';
import InCallManager from 'react-native-incall-manager';

/** The phone's sound during a call, its ringing, and the screen that goes dark at the ear. */
export interface InCallAudio {
  /** A call with pictures begins on the loudspeaker, one without them at the ear. */
  start(media: 'audio' | 'video'): void;
  stop(): void;
  /** Undefined leaves the choice to the phone, which may have a headset. */
  forceSpeaker(isForced: true | undefined): void;
  /** Rings until it is told to stop. */
  startRingtone(): void;
  stopRingtone(): void;
  /** What a caller hears while the other one's phone rings. */
  startRingback(): void;
  stopRingback(): void;
  turnScreenOff(): void;
  turnScreenOn(): void;
  /** Tells when the phone is held to the ear, and when it is taken away. Yields the operation that ends it. */
  onProximity(listener: (event: { isNear: boolean }) => void): () => void;
}

/** The ringtone that ships with the app. */
const OWN_RINGTONE = '_BUNDLE_';
/** As the phone network has it. */
const USUAL_RINGBACK = '_DTMF_';

export const inCallAudio: InCallAudio = {
  start: (media) => InCallManager.start({ media }),
  stop: () => InCallManager.stop(),
  forceSpeaker: (isForced) => InCallManager.setForceSpeakerphoneOn(isForced as boolean),
  startRingtone: () => InCallManager.startRingtone(OWN_RINGTONE, undefined as never, 'playback', -1),
  stopRingtone: () => InCallManager.stopRingtone(),
  startRingback: () => InCallManager.startRingback(USUAL_RINGBACK),
  stopRingback: () => InCallManager.stopRingback(),
  turnScreenOff: () => InCallManager.turnScreenOff(),
  turnScreenOn: () => InCallManager.turnScreenOn(),
  onProximity(listener) {
    const subscription = DeviceEventEmitter.addListener('Proximity', listener);
    return () => subscription.remove();
  },
};
