import type { CaptureDevices } from './captureDevices';

/** The browser asks by itself, and shows where the user can change the answer. */
export const captureDevices: CaptureDevices = {
  request: async () => 'granted',
  openSettings: async () => {},
};
