/*
 * Starts and stops ringtone and vibration as a pair. Nothing counts the calls, so one `stop` ends
 * it for all.
 */
import { inCallAudio } from '../../platform/calls/inCallAudio';
import { vibration } from '../../platform/notifications/vibration';

const PAUSE_AND_VIBRATION_MS = [1000, 1000];

/** The phone rings for all incoming calls together. */
export const ringing = {
  start(): void {
    inCallAudio.startRingtone();
    vibration.start(PAUSE_AND_VIBRATION_MS, true);
  },
  stop(): void {
    inCallAudio.stopRingtone();
    vibration.stop();
  },
};
