import { useLayoutEffect, useRef } from 'react';
import { getFocused, moveFocus } from '../../platform/device/focus';
import { startAtTitle } from './useScreenTitle';

/**
 * Keeps where the user is while something covers it, and leads those back there who use a screen reader or keys. What
 * is gone by then is replaced by the screen's title, with which also a new screen begins: `startsAtTitle`.
 */
export function useKeptPlace(isCovered: boolean, startsAtTitle = false): void {
  const place = useRef<{ was?: ReturnType<typeof getFocused> } | undefined>(startsAtTitle ? {} : undefined);
  // While drawing: what comes takes the focus as soon as it is there.
  if (isCovered && !place.current) {
    place.current = { was: getFocused() };
  }
  useLayoutEffect(() => {
    if (!isCovered && place.current) {
      const { was } = place.current;
      place.current = undefined;
      if (!moveFocus(was)) {
        startAtTitle();
      }
    }
  }, [isCovered]);
}
