import {
  AudioModule,
  type AudioRecorder,
  type RecordingOptions,
  requestRecordingPermissionsAsync,
} from 'expo-audio';
import { Platform } from 'react-native';
import type { LocalFile } from '../storage/files';
import { audioMode } from './audioMode';
import { makeRecorder } from './makeRecorder';

/** Records the microphone into an MPEG-4 file. */
export interface Recorder {
  /** The name is the file's, without its ending. */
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
}

async function begin(name: string): Promise<Recording> {
  const { granted } = await requestRecordingPermissionsAsync();
  if (!granted) {
    throw new Error('The microphone may not be used');
  }
  await audioMode.setForMicrophone();
  // The type has the options of each system apart, the class takes those of the present one.
  const options = { ...FORMAT, fileName: name } as unknown as RecordingOptions;
  const started = new AudioModule.AudioRecorder(options);
  await started.prepareToRecordAsync();
  started.record();
  return { recorder: started, name: `${name}${FORMAT.extension}` };
}

async function end({ recorder, name }: Recording): Promise<LocalFile> {
  await recorder.stop();
  await audioMode.setForPlaying();
  return { uri: recorder.uri!, name, type: 'audio/mp4' };
}

export const recorder = makeRecorder(begin, end);
