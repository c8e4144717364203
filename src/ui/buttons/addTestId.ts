import { buildSettings } from '../../app/buildSettings';

/** Lets tests of the whole app find a control, in builds that are made for them. */
export function addTestId(label = ''): { accessibilityLabel?: string; testID?: string } {
  return buildSettings.TEST_IDS ? { accessibilityLabel: label, testID: label } : {};
}
