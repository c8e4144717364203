/*
 * Describes one fixed iPhone, so that results don't depend on the machine running the tests.
 */
import type { DeviceInformation } from '../device';

export const device: DeviceInformation = {
  platformName: 'ios',
  osVersion: '26.1',
  manufacturer: 'Apple',
  model: 'iPhone17,2',
  appVersion: '1.0.0',
  getWindowSize: () => ({ width: 390, height: 844 }),
};
