/*
 * Records the microphone as one MP4 sound. `start` leaves its promise in `recording` at once, so a
 * `stop` during the browser's permission prompt waits for the recording and then ends it.
 */
import type { Recorder } from './recorder';

interface Recording {
  recorder: MediaRecorder;
  name: string;
}

let recording: Promise<Recording> | undefined;

async function begin(name: string): Promise<Recording> {
  const microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
  const started = new MediaRecorder(microphone, { mimeType: 'audio/mp4', audioBitsPerSecond: 128_000 });
  started.start();
  return { recorder: started, name: `${name}.mp4` };
}

function end(recorder: MediaRecorder): Promise<Blob> {
  return new Promise((resolve) => {
    // `begin` sets no time slice, so the whole sound arrives in one event after the stop.
    recorder.ondataavailable = ({ data }) => resolve(data);
    recorder.stop();
    // The browser keeps the microphone in use until its tracks are stopped too.
    for (const track of recorder.stream.getTracks()) {
      track.stop();
    }
  });
}

export const recorder: Recorder = {
  async start(name) {
    recording = begin(name);
    await recording;
  },
  async stop() {
    const stopped = await recording;
    recording = undefined;
    if (!stopped) {
      throw new Error('Nothing is being recorded');
    }
    const sound = await end(stopped.recorder);
    return { uri: URL.createObjectURL(sound), name: stopped.name, type: 'audio/mp4', size: sound.size };
  },
};
