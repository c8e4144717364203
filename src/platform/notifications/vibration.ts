import { Platform, Vibration } from 'react-native';

export interface PhoneVibration {
  /** The pattern's milliseconds begin with a pause and take turns with vibration. A repeated one goes on until `stop`. */
  start(pattern: number[], isRepeated?: boolean): void;
  stop(): void;
}

export const vibration: PhoneVibration = {
  start(pattern, isRepeated) {
    // iOS knows only pauses, between vibrations whose length is its own.
    const pauses = pattern.filter((_, place) => place % 2 === 0);
    Vibration.vibrate(Platform.OS === 'ios' ? pauses : pattern, isRepeated);
  },
  stop: () => Vibration.cancel(),
};
