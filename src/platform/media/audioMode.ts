import { type AudioMode, setAudioModeAsync } from 'expo-audio';
import { Platform } from 'react-native';

let isInCall = false;
let heardRecordings = 0;

/** Always beside the user's music, which must not stop for the sound of a message. */
const set = (mode: Partial<AudioMode>) => setAudioModeAsync({ interruptionMode: 'mixWithOthers', ...mode });

/** A silent phone is silent for the app's own sounds, but not for what the user has asked to hear. */
async function setForPlaying(): Promise<void> {
  // iOS has one mode for all sound, and a call would lose its microphone in this one.
  if (!(isInCall && Platform.OS === 'ios')) {
    await set({ playsInSilentMode: heardRecordings > 0 });
  }
}

/** How the phone treats the app's sound, which those who play, record and call share. */
export const audioMode = {
  setInCall(isNow: boolean): void {
    isInCall = isNow;
  },
  setForPlaying,
  /** Yields the operation that ends it. */
  async setForRecordingHeard(): Promise<() => void> {
    heardRecordings++;
    await setForPlaying();
    return () => {
      heardRecordings--;
      setForPlaying().catch(console.error);
    };
  },
  /** To be followed by `setForPlaying`: while recording is allowed, iOS plays sounds through the earpiece. */
  setForMicrophone: () => set({ allowsRecording: true, playsInSilentMode: true }),
};
