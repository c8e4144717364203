import { AccessibilityInfo } from 'react-native';

/** What a system says of a screen or dialog that has just come would cut off what is said before. */
const AFTER_SYSTEM_MS = 1000;

/** Lets the screen reader announce a text, after what it is reading. */
export function readOut(text: string): void {
  setTimeout(
    () => AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true }),
    AFTER_SYSTEM_MS,
  );
}
