import { getRecordingPermissionsAsync, requestRecordingPermissionsAsync } from 'expo-audio';
import { getCameraPermissionsAsync, requestCameraPermissionsAsync } from 'expo-image-picker';
import { Linking } from 'react-native';

export type CaptureDevice = 'microphone' | 'camera';

/** The permissions for the microphone and the camera. */
export interface CaptureDevices {
  /** Asks the user. "blocked": they have refused before, and the system doesn't ask again. */
  request(device: CaptureDevice): Promise<'granted' | 'denied' | 'blocked'>;
  /** Opens the system's settings for the app, where the user can grant it. */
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
    // Not asked when the answer is known: the question puts the app into the background for a moment.
    if (former.granted || (await request()).granted) {
      return 'granted';
    }
    return former.canAskAgain ? 'denied' : 'blocked';
  },
  openSettings: () => Linking.openSettings(),
};
