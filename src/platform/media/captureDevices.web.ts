import type { CaptureDevices } from './captureDevices';

/** The browser asks by itself, and says where it keeps the answer. */
export const captureDevices: CaptureDevices = {
  request: async () => 'granted',
  openSettings: async () => {},
};
