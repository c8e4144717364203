import { useEffect } from 'react';
import { Platform, type ViewProps } from 'react-native';
import { readOut } from '../../platform/device/readOut';

const liveRegion: ViewProps = Platform.OS === 'web' ? { accessibilityLiveRegion: 'polite' } : {};

/**
 * Lets the screen reader announce a text that has appeared by itself. Phones don't do that for a view that appears
 * together with its text; the browser does for a view with the returned properties. The same text is announced again
 * with another `occasion`.
 */
export function useAnnouncement(text: string, occasion?: object): ViewProps {
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    if (text && Platform.OS !== 'web') {
      readOut(text);
    }
  }, [text, occasion]);
  return liveRegion;
}
