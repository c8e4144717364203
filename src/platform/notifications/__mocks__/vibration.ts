/*
 * Notes how `start` is called, with the real method's parameter types.
 */
import type { PhoneVibration } from '../vibration';

export const vibration = { start: jest.fn<void, Parameters<PhoneVibration['start']>>() };
