import type { InCallAudio } from '../inCallAudio';

/** What the phone does at the moment. */
export const phoneAudio = {
  isRinging: false,
  isRingingBack: false,
  isInCall: false,
  isSpeakerForced: false,
  isScreenOff: false,
};

const listeners = new Set<(event: { isNear: boolean }) => void>();

/** Holds the phone to the ear, or takes it away. */
export function setNear(isNear: boolean): void {
  for (const listener of listeners) {
    listener({ isNear });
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
} satisfies InCallAudio;
