import { useEffect } from 'react';
import { Platform, type ViewProps } from 'react-native';
import { readOut } from '../../platform/device/readOut';

const liveRegion: ViewProps = Platform.OS === 'web' ? { accessibilityLiveRegion: 'polite' } : {};

/**
 * Reads out what has appeared without the user's doing. Phones say nothing by themselves of a view that comes together
 * with its text; the browser does, for the view that gets these properties. The same text is read again with another
 * `occasion`.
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
