import { Vibration } from 'react-native';

export interface PhoneVibration {
  /** The pattern's milliseconds begin with a pause and take turns with vibration. A repeated one goes on until `stop`. */
  start(pattern: number[], isRepeated?: boolean): void;
  stop(): void;
}

export const vibration: PhoneVibration = {
  start: (pattern, isRepeated) => Vibration.vibrate(pattern, isRepeated),
  stop: () => Vibration.cancel(),
};
