import { AudioModule, type AudioRecorder, type RecordingOptions } from 'expo-audio';
import { Platform } from 'react-native';
import { kalvoraAudio, kalvoraNative } from '../../../modules/kalvora-native';
import type { LocalFile } from '../storage/files';
import { audioMode } from './audioMode';
import { LONGEST_SECONDS, makeRecorder } from './makeRecorder';

/**
 * Records the microphone into an MPEG-4 file, also while the phone is locked. The user must have allowed it, and no call
 * may use it.
 */
export interface Recorder {
  /**
   * `name`: of the file, without its extension. `onInterrupted`: the recording can't go on, mostly since an ordinary
   * phone call or another app has taken the microphone. Stop it then: it has all that was said until now.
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
  /** What was recorded has gone with the system's media service. */
  isLost: boolean;
  /** Lets go of the microphone, whatever has failed. */
  release: () => void;
}

async function begin(name: string, onInterrupted: () => void): Promise<Recording> {
  const endAudioMode = await audioMode.setFor('recording');
  // The library doesn't tell: on an iPhone it pauses the recording, and Android lets it go on without a sound.
  const watch =
    kalvoraAudio?.addListener('SoundTaken', onInterrupted) ??
    kalvoraNative?.addListener('MicrophoneTaken', onInterrupted);
  let recorder: AudioRecorder | undefined;
  const release = () => {
    watch?.remove();
    recorder?.release();
    endAudioMode();
  };
  try {
    // The type has separate options for each system, but the class takes those of the current one.
    const options = { ...FORMAT, fileName: name } as unknown as RecordingOptions;
    recorder = new AudioModule.AudioRecorder(options);
    const recording = { recorder, name: `${name}${FORMAT.extension}`, isLost: false, release };
    // It has ended by itself: it is as long as it may be, or the user has ended it in Android's tray.
    recorder.addListener('recordingStatusUpdate', ({ url }) => {
      recording.isLost = !url;
      onInterrupted();
    });
    await recorder.prepareToRecordAsync();
    recorder.record({ forDuration: LONGEST_SECONDS });
    return recording;
  } catch (error) {
    release();
    throw error;
  }
}

async function end(recording: Recording): Promise<LocalFile> {
  const { recorder, name, isLost, release } = recording;
  try {
    // iOS yields nothing, Android the recording's address, which is missing when nothing was recorded yet.
    const answer = (await recorder.stop()) as { url?: string } | null | undefined;
    if (isLost || (answer && !answer.url)) {
      throw new Error('Nothing was recorded');
    }
    return { uri: recorder.uri!, name, type: 'audio/mp4' };
  } finally {
    release();
  }
}

export const recorder = makeRecorder(begin, end);
