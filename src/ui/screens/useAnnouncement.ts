import { useEffect } from 'react';
import { readOut } from '../../platform/device/readOut';

/**
 * Lets the screen reader announce a text that has appeared by itself. The same text is announced again with another
 * `occasion`.
 */
export function useAnnouncement(text: string, occasion?: object): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    if (text) {
      readOut(text);
    }
  }, [text, occasion]);
}
