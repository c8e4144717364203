import { buildSettings } from '../../app/buildSettings';

/** A label by which end-to-end tests find a control, only in builds for tests. */
export function addTestId(label = ''): { accessibilityLabel?: string; testID?: string } {
  return buildSettings.TEST_IDS ? { accessibilityLabel: label, testID: label } : {};
}
