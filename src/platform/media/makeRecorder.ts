import type { LocalFile } from '../storage/files';
import type { Recorder } from './recorder';

/** Records one thing at a time, in the way of the phone or of the browser. */
export function makeRecorder<Recording>(
  begin: (name: string) => Promise<Recording>,
  end: (recording: Recording) => Promise<LocalFile>,
): Recorder {
  let recording: Promise<Recording> | undefined;
  return {
    async start(name) {
      recording = begin(name);
      await recording;
    },
    async stop() {
      const ending = recording;
      recording = undefined;
      // The user may have changed their mind while the recording was still beginning.
      const stopped = await ending;
      if (!stopped) {
        throw new Error('Nothing is being recorded');
      }
      return end(stopped);
    },
  };
}
