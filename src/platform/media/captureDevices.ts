import { getRecordingPermissionsAsync, requestRecordingPermissionsAsync } from 'expo-audio';
import { getCameraPermissionsAsync, requestCameraPermissionsAsync } from 'expo-image-picker';
import { Linking } from 'react-native';

export type CaptureDevice = 'microphone' | 'camera';

/** What the user must allow before the app may hear or see anything. */
export interface CaptureDevices {
  /** Asks the user. "blocked": they have refused before, and the system asks them no more. */
  request(device: CaptureDevice): Promise<'granted' | 'denied' | 'blocked'>;
  /** Opens the system's settings of the app, where the user can change their mind. */
  openSettings(): Promise<void>;
}

const ASKING = {
  microphone: [getRecordingPermissionsAsync, requestRecordingPermissionsAsync],
  camera: [getCameraPermissionsAsync, requestCameraPermissionsAsync],
} as const;

export const captureDevices: CaptureDevices = {
  async request(device) {
    const [get, request] = ASKING[device];
    const former = await get();
    // To ask takes the app out of the front for a moment, also when the answer is known.
    if (former.granted || (await request()).granted) {
      return 'granted';
    }
    return former.canAskAgain ? 'denied' : 'blocked';
  },
  openSettings: () => Linking.openSettings(),
};
