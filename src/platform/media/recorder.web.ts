/*
 * Records the microphone with the browser's `MediaRecorder`. `makeRecorder` holds what `begin`
 * yields and hands it to `end`, which waits for the sound and wraps it in an object URL.
 */
import type { LocalFile } from '../storage/files';
import { LONGEST_SECONDS, makeRecorder } from './makeRecorder';

interface Recording {
  recorder: MediaRecorder;
  name: string;
  sound: Promise<Blob>;
}

/** By default the browser may choose an audio format that some phones can't play. */
const AAC = 'audio/mp4;codecs=mp4a.40.2';

async function begin(name: string, onInterrupted: () => void): Promise<Recording> {
  const microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
  const started = new MediaRecorder(microphone, {
    mimeType: MediaRecorder.isTypeSupported(AAC) ? AAC : 'audio/mp4',
    audioBitsPerSecond: 128_000,
  });
  // Started without a time slice, the recorder delivers its data once, after it has stopped. The
  // promise keeps it, even if that happens before `end` is called.
  const sound = new Promise<Blob>((resolve) => {
    started.ondataavailable = ({ data }) => resolve(data);
  });
  // It ends by itself when the microphone is unplugged.
  started.onstop = onInterrupted;
  started.start();
  setTimeout(() => started.state !== 'inactive' && started.stop(), LONGEST_SECONDS * 1000);
  return { recorder: started, name: `${name}.mp4`, sound };
}

async function end({ recorder, name, sound }: Recording): Promise<LocalFile> {
  // It may have ended by itself, after 600 seconds for example.
  if (recorder.state !== 'inactive') {
    recorder.stop();
  }
  // Stopping the recorder alone would leave the microphone in use.
  for (const track of recorder.stream.getTracks()) {
    track.stop();
  }
  const { size } = await sound;
  return { uri: URL.createObjectURL(await sound), name, type: 'audio/mp4', size };
}

export const recorder = makeRecorder(begin, end);
