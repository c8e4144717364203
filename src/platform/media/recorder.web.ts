import type { LocalFile } from '../storage/files';
import { makeRecorder } from './makeRecorder';

interface Recording {
  recorder: MediaRecorder;
  name: string;
}

/** By default the browser may choose an audio format that some phones can't play. */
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

async function end({ recorder, name }: Recording): Promise<LocalFile> {
  const sound = await new Promise<Blob>((resolve) => {
    recorder.ondataavailable = ({ data }) => resolve(data);
    recorder.stop();
    for (const track of recorder.stream.getTracks()) {
      track.stop();
    }
  });
  return { uri: URL.createObjectURL(sound), name, type: 'audio/mp4', size: sound.size };
}

export const recorder = makeRecorder(begin, end);
