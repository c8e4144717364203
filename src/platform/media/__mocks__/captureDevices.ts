/*
 * Grants every request and opens no settings, unless a test overrides it.
 */
import type { CaptureDevices } from '../captureDevices';

export const captureDevices = {
  request: jest.fn<ReturnType<CaptureDevices['request']>, Parameters<CaptureDevices['request']>>(
    async () => 'granted',
  ),
  openSettings: jest.fn(async () => {}),
} satisfies CaptureDevices;
