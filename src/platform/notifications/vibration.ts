import { Platform, Vibration } from 'react-native';

export interface PhoneVibration {
  /**
   * The pattern has pauses and vibrations in turn, in milliseconds, beginning with a pause. A repeated one goes on
   * until `stop`.
   */
  start(pattern: number[], isRepeated?: boolean): void;
  stop(): void;
}

export const vibration: PhoneVibration = {
  start(pattern, isRepeated) {
    // iOS has vibrations of a fixed length, and only the pauses can be chosen.
    const pauses = pattern.filter((_, place) => place % 2 === 0);
    Vibration.vibrate(Platform.OS === 'ios' ? pauses : pattern, isRepeated);
  },
  stop: () => Vibration.cancel(),
};
