import { setAudioModeAsync } from 'expo-audio';
import { Platform } from 'react-native';

/** How many of the app's own sounds and of recordings are being played, and how many recordings are being made. */
const uses = { ownSound: 0, hearing: 0, recording: 0 };
let isInCall = false;
/** The mode that was set last, as text. */
let current: string | undefined;
let waiting: (() => void)[] = [];

/**
 * Call it before a sound is played. Not during a call: a change would switch it to the loudspeaker, or end its sound. On
 * Android each change asks for the loudspeaker, and up to version 10 even an ordinary phone call gets it.
 */
async function apply(): Promise<void> {
  const mode = {
    // The user's music must not stop for a message's sound.
    interruptionMode: 'mixWithOthers',
    // With the phone on silent, the app's own sounds are silent, but not those that the user wants to hear.
    playsInSilentMode: uses.hearing + uses.recording > 0,
    // On iOS a recording stops without it, but with it the app's sounds are played like those of a call.
    allowsRecording: uses.recording > 0,
    // Phones lock themselves while somebody listens or speaks. Otherwise both would stop there, and the library would go
    // on with them whenever the app is opened again.
    shouldPlayInBackground: uses.hearing > 0,
    allowsBackgroundRecording: true,
  } as const;
  const next = JSON.stringify(mode);
  if (!isInCall && next !== current) {
    current = next;
    await setAudioModeAsync(mode).catch((error) => {
      current = undefined;
      throw error;
    });
  }
}

/** An iPhone's mode also decides over the sound of others, such as the user's music. */
function giveBack(): void {
  if (Platform.OS === 'ios') {
    apply().catch(console.error);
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
    current = undefined;
    const operations = waiting;
    waiting = [];
    for (const operation of operations) {
      operation();
    }
    giveBack();
  },
  /** Waits for the end of a running call, which the operation would disturb. */
  afterCall(operation: () => void): void {
    if (isInCall) {
      waiting.push(operation);
    } else {
      operation();
    }
  },
  /** Yields the function that ends this use. */
  async setFor(use: keyof typeof uses): Promise<() => void> {
    uses[use]++;
    const end = () => {
      uses[use]--;
      giveBack();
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
