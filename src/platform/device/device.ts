/*
 * Gathers what is known about the phone and the app. All of it is read once, when the module is
 * loaded, except for the window's size, which is asked for at each call.
 */
import * as Application from 'expo-application';
import * as Device from 'expo-device';
import { Dimensions, Platform } from 'react-native';
import appSettings from '../../../app.json';

export interface DeviceInformation {
  platformName: 'android' | 'ios' | 'web';
  /**
   * Empty when it is unknown, as is the model.
   */
  osVersion: string;
  /** Undefined when it is unknown. */
  manufacturer: string | undefined;
  /** The maker's own name of the model, such as "iPhone17,2". */
  model: string;
  appVersion: string;
  getWindowSize(): { width: number; height: number };
}

export const device: DeviceInformation = {
  platformName: Platform.OS as DeviceInformation['platformName'],
  osVersion: Device.osVersion ?? '',
  manufacturer: Device.manufacturer ?? undefined,
  model: Device.modelId ?? Device.modelName ?? '',
  appVersion: Application.nativeApplicationVersion ?? appSettings.expo.version,
  // Read anew each time, because turning the phone or splitting the screen changes it.
  getWindowSize() {
    const { width, height } = Dimensions.get('window');
    return { width, height };
  },
};
