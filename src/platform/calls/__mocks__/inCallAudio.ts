import type { InCallAudio } from '../inCallAudio';

/** The current state of the phone. */
export const phoneAudio = {
  isRinging: false,
  isRingingBack: false,
  isInCall: false,
  isSpeakerForced: false,
  isScreenOff: false,
};

const listeners = new Set<(event: { isNear: boolean }) => void>();

/** Simulates the proximity sensor: the phone is held to the ear, or taken away. */
export function setNear(isNear: boolean): void {
  for (const listener of listeners) {
    listener({ isNear });
  }
}

const soundListeners = new Set<() => void>();

/** Simulates an ordinary phone call that is taken during a call of the app. */
export function takeSound(): void {
  for (const listener of soundListeners) {
    listener();
  }
}

const set = (change: Partial<typeof phoneAudio>) => () => void Object.assign(phoneAudio, change);

export const inCallAudio = {
  start: jest.fn<void, Parameters<InCallAudio['start']>>(set({ isInCall: true })),
  stop: set({ isInCall: false, isSpeakerForced: false, isRingingBack: false }),
  forceSpeaker: (isForced) => set({ isSpeakerForced: Boolean(isForced) })(),
  startRingtone: set({ isRinging: true }),
  stopRingtone: set({ isRinging: false }),
  startRingback: set({ isRingingBack: true }),
  stopRingback: set({ isRingingBack: false }),
  turnScreenOff: set({ isScreenOff: true }),
  turnScreenOn: set({ isScreenOff: false }),
  onProximity(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
  onSoundTaken(listener) {
    soundListeners.add(listener);
    return () => soundListeners.delete(listener);
  },
} satisfies InCallAudio;
