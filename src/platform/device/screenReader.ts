import { AccessibilityInfo, Platform } from 'react-native';

/** Enough to hear what was being read, then the text, and to go there. */
const TIME_TO_LISTEN_MS = 30_000;

let isOn = false;

export const screenReader = {
  /**
   * VoiceOver presses what has its focus by touching the screen there. TalkBack, browsers and keyboards press the button
   * itself, whatever lies over it.
   */
  get touches(): boolean {
    return isOn && Platform.OS === 'ios';
  },
};

/** How long a text has to stay that most people have read after so many milliseconds. */
export async function timeToRead(milliseconds: number): Promise<number> {
  if (Platform.OS === 'web') {
    return milliseconds;
  }
  // Android's users can set how long they need.
  const needed = await AccessibilityInfo.getRecommendedTimeoutMillis(milliseconds);
  return isOn ? Math.max(needed, TIME_TO_LISTEN_MS) : needed;
}

// The browser doesn't tell, and React Native's form for it says that one is on.
if (Platform.OS !== 'web') {
  const follow = (isRunning: boolean) => {
    isOn = isRunning;
  };
  AccessibilityInfo.isScreenReaderEnabled().then(follow, () => {});
  AccessibilityInfo.addEventListener('screenReaderChanged', follow);
}
