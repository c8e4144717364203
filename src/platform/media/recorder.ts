import { AudioModule, type AudioRecorder, type RecordingOptions } from 'expo-audio';
import { Platform } from 'react-native';
import { kalvoraAudio, kalvoraNative } from '../../../modules/kalvora-native';
import type { LocalFile } from '../storage/files';
import { audioMode } from './audioMode';
import { makeRecorder } from './makeRecorder';

/**
 * Records the microphone into an MPEG-4 file, also while the phone is locked. The user must have allowed it, and no call
 * may use it.
 */
export interface Recorder {
  /**
   * `name`: of the file, without its extension. `onInterrupted`: something else has taken the microphone, such as an
   * ordinary phone call. Stop the recording then: it has all that was said until now, and would go on with a hole.
   */
  start(name: string, onInterrupted: () => void): Promise<void>;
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
  /** Lets go of the microphone, whatever has failed. */
  release: () => void;
}

async function begin(name: string, onInterrupted: () => void): Promise<Recording> {
  const endAudioMode = await audioMode.setFor('recording');
  // The type has separate options for each system, but the class takes those of the current one.
  const options = { ...FORMAT, fileName: name } as unknown as RecordingOptions;
  let recorder: AudioRecorder | undefined;
  // The library doesn't tell: on an iPhone it pauses the recording, and Android lets it go on without a sound.
  const watch =
    kalvoraAudio?.addListener('SoundTaken', onInterrupted) ??
    kalvoraNative?.addListener('MicrophoneTaken', onInterrupted);
  const release = () => {
    watch?.remove();
    recorder?.release();
    endAudioMode();
  };
  try {
    recorder = new AudioModule.AudioRecorder(options);
    // The user can end it in Android's tray, and a system whose media service fails ends it, too.
    recorder.addListener('recordingStatusUpdate', onInterrupted);
    await recorder.prepareToRecordAsync();
    recorder.record();
    return { recorder, name: `${name}${FORMAT.extension}`, release };
  } catch (error) {
    release();
    throw error;
  }
}

async function end({ recorder, name, release }: Recording): Promise<LocalFile> {
  try {
    // iOS yields nothing, Android the recording's address, which is missing when nothing was recorded yet.
    const answer = (await recorder.stop()) as { url?: string } | null | undefined;
    if (answer && !answer.url) {
      throw new Error('Nothing was recorded');
    }
    return { uri: recorder.uri!, name, type: 'audio/mp4' };
  } finally {
    release();
  }
}

export const recorder = makeRecorder(begin, end);
