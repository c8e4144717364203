/*
 * Vibrates through the browser's own API, and does nothing where that is missing.
 */
import type { PhoneVibration } from './vibration';

export const vibration: PhoneVibration = { start: (milliseconds) => void navigator.vibrate?.(milliseconds) };
