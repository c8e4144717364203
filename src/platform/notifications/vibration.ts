import { Vibration } from 'react-native';
import { kalvoraNative } from '../../../modules/kalvora-native';

export interface PhoneVibration {
  /** Vibrates once, unless the phone is on silent. An iPhone's vibrations have a length of their own. */
  start(milliseconds: number): void;
}

export const vibration: PhoneVibration = {
  start(milliseconds) {
    // Android itself would ask only for what is named a notification, which React Native's vibrations aren't.
    if (!kalvoraNative?.isOnSilent) {
      Vibration.vibrate(milliseconds);
    }
  },
};
