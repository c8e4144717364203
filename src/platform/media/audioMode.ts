import { setAudioModeAsync } from 'expo-audio';

/** How many recordings are being played, and how many are being made. */
const uses = { hearing: 0, recording: 0 };
let isInCall = false;
let waiting: (() => void)[] = [];

/** Not during a call: a change would switch it to the loudspeaker, or end its sound. */
async function apply(): Promise<void> {
  if (!isInCall) {
    await setAudioModeAsync({
      // The user's music must not stop for a message's sound.
      interruptionMode: 'mixWithOthers',
      // With the phone on silent, the app's own sounds are silent, but not those that the user wants to hear.
      playsInSilentMode: uses.hearing + uses.recording > 0,
      // On iOS a recording stops without it, but with it the app's sounds are played like those of a call.
      allowsRecording: uses.recording > 0,
    });
  }
}

/** The phone's audio mode, which is shared by players, recorders and calls. */
export const audioMode = {
  beginCall(): void {
    isInCall = true;
  },
  /** Call it when the call's own sound has completely ended, since that can still change the mode. */
  endCall(): void {
    isInCall = false;
    const operations = waiting;
    waiting = [];
    for (const operation of operations) {
      operation();
    }
    apply().catch(console.error);
  },
  /** Waits for the end of a running call, which the operation would disturb. */
  afterCall(operation: () => void): void {
    if (isInCall) {
      waiting.push(operation);
    } else {
      operation();
    }
  },
  setForOwnSound: apply,
  /** Yields the function that ends this use. */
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
