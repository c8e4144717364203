import { setAudioModeAsync } from 'expo-audio';

/** How often at the moment: a recording that the user hears, and one that the user makes. */
const uses = { hearing: 0, recording: 0 };
let isInCall = false;
let waiting: (() => void)[] = [];

/** During a call the phone's sound belongs to it: a change would put it on the loudspeaker, or end it. */
async function apply(): Promise<void> {
  if (!isInCall) {
    await setAudioModeAsync({
      // Beside the user's music, which must not stop for the sound of a message.
      interruptionMode: 'mixWithOthers',
      // A silent phone is silent for the app's own sounds, but not for what the user has asked to hear.
      playsInSilentMode: uses.hearing + uses.recording > 0,
      // On iOS a recording ends without it, and the app's sounds are those of a call with it.
      allowsRecording: uses.recording > 0,
    });
  }
}

/** How the phone treats the app's sound, which those who play, record and call share. */
export const audioMode = {
  beginCall(): void {
    isInCall = true;
  },
  /** To be called when nothing of the call is left that could still change the mode. */
  endCall(): void {
    isInCall = false;
    const operations = waiting;
    waiting = [];
    for (const operation of operations) {
      operation();
    }
    apply().catch(console.error);
  },
  /** Runs what a running call would not survive. */
  afterCall(operation: () => void): void {
    if (isInCall) {
      waiting.push(operation);
    } else {
      operation();
    }
  },
  setForOwnSound: apply,
  /** Yields the operation that ends it. */
  async setFor(use: keyof typeof uses): Promise<() => void> {
    uses[use]++;
    const end = () => {
      uses[use]--;
      apply().catch(console.error);
    };
    try {
      await apply();
      return end;
    } catch (error) {
      end();
      throw error;
    }
  },
};
