import { AccessibilityInfo } from 'react-native';

/** Lets the screen reader announce a text, after what it is reading. */
export function readOut(text: string): void {
  AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
}
