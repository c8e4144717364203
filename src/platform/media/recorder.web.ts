import type { Recorder } from './recorder';

interface Recording {
  recorder: MediaRecorder;
  name: string;
}

let recording: Promise<Recording> | undefined;

/** The browser would else choose a sound in the file that some phones don't play. */
const AAC = 'audio/mp4;codecs=mp4a.40.2';

async function begin(name: string): Promise<Recording> {
  const microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
  const started = new MediaRecorder(microphone, {
    mimeType: MediaRecorder.isTypeSupported(AAC) ? AAC : 'audio/mp4',
    audioBitsPerSecond: 128_000,
  });
  started.start();
  return { recorder: started, name: `${name}.mp4` };
}

function end(recorder: MediaRecorder): Promise<Blob> {
  return new Promise((resolve) => {
    recorder.ondataavailable = ({ data }) => resolve(data);
    recorder.stop();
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
    const ending = recording;
    recording = undefined;
    const stopped = await ending;
    if (!stopped) {
      throw new Error('Nothing is being recorded');
    }
    const sound = await end(stopped.recorder);
    return { uri: URL.createObjectURL(sound), name: stopped.name, type: 'audio/mp4', size: sound.size };
  },
};
