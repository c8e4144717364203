import { AccessibilityInfo, Platform } from 'react-native';

let isOn = false;

/**
 * VoiceOver presses what has its focus by touching the screen there. TalkBack, browsers and keyboards press the button
 * itself, whatever lies over it.
 */
export const screenReader = {
  get touches(): boolean {
    return isOn;
  },
};

if (Platform.OS === 'ios') {
  const follow = (isRunning: boolean) => {
    isOn = isRunning;
  };
  AccessibilityInfo.isScreenReaderEnabled().then(follow, () => {});
  AccessibilityInfo.addEventListener('screenReaderChanged', follow);
}
