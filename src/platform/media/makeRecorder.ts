import type { LocalFile } from '../storage/files';
import type { Recorder } from './recorder';

/** A longer recording would be too large to send. One can go on unnoticed while the phone is locked. */
export const LONGEST_SECONDS = 600;

/** A recorder for one recording at a time, with the platform's own functions. */
export function makeRecorder<Recording>(
  begin: (name: string, onInterrupted: () => void) => Promise<Recording>,
  end: (recording: Recording) => Promise<LocalFile>,
): Recorder {
  let recording: Promise<Recording> | undefined;
  return {
    async start(name, onInterrupted) {
      const started = begin(name, () => started === recording && onInterrupted());
      recording = started;
      await started;
    },
    async stop() {
      const ending = recording;
      recording = undefined;
      // Race: the user may stop the recording while it is still starting.
      const stopped = await ending;
      if (!stopped) {
        throw new Error('Nothing is being recorded');
      }
      return end(stopped);
    },
  };
}
