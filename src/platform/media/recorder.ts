import { AudioModule, type AudioRecorder, type RecordingOptions } from 'expo-audio';
import { Platform } from 'react-native';
import type { LocalFile } from '../storage/files';
import { audioMode } from './audioMode';
import { makeRecorder } from './makeRecorder';

/** Records the microphone into an MPEG-4 file. The user must have allowed it, and no call may use it. */
export interface Recorder {
  /** `name`: of the file, without its extension. */
  start(name: string): Promise<void>;
  stop(): Promise<LocalFile>;
}

const FORMAT = {
  extension: '.mp4',
  bitRate: 128_000,
  numberOfChannels: 2,
  sampleRate: 44_100,
  audioEncoder: 'aac',
  outputFormat: Platform.OS === 'ios' ? 'aac ' : 'mpeg4',
  audioQuality: 127,
};

interface Recording {
  recorder: AudioRecorder;
  name: string;
  endAudioMode: () => void;
}

async function begin(name: string): Promise<Recording> {
  const endAudioMode = await audioMode.setFor('recording');
  try {
    // The type has separate options for each system, but the class takes those of the current one.
    const options = { ...FORMAT, fileName: name } as unknown as RecordingOptions;
    const started = new AudioModule.AudioRecorder(options);
    await started.prepareToRecordAsync();
    started.record();
    return { recorder: started, name: `${name}${FORMAT.extension}`, endAudioMode };
  } catch (error) {
    endAudioMode();
    throw error;
  }
}

async function end({ recorder, name, endAudioMode }: Recording): Promise<LocalFile> {
  // iOS yields nothing, Android the recording's address, which is missing when nothing was recorded yet.
  const answer = (await recorder.stop().finally(endAudioMode)) as { url?: string } | null | undefined;
  if (answer && !answer.url) {
    throw new Error('Nothing was recorded');
  }
  return { uri: recorder.uri!, name, type: 'audio/mp4' };
}

export const recorder = makeRecorder(begin, end);
