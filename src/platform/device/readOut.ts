import { AccessibilityInfo } from 'react-native';

/** Tells a text to those who use a screen reader, after what it is reading. */
export function readOut(text: string): void {
  AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
}
