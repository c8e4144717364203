import { type ComponentRef, useLayoutEffect, useRef } from 'react';
import type { Text } from 'react-native';
import { moveFocus, nameScreen } from '../../platform/device/focus';
import { readOut } from '../../platform/device/readOut';

/** Of the screen that the user has before them. */
let shown: { text: string; heading: ComponentRef<typeof Text> | null } | undefined;
/** The screen has come without it, since it is still loading. */
let isAwaited = false;

/**
 * Names the screen. Yields the `ref` of the text that shows the title; one that stands in a field, or nowhere, goes
 * without.
 */
export function useScreenTitle(text: string) {
  const heading = useRef<ComponentRef<typeof Text>>(null);
  // Ends when the screen is covered, and runs again when it is uncovered.
  useLayoutEffect(() => {
    if (!text) {
      return;
    }
    const title = { text, heading: heading.current };
    shown = title;
    nameScreen(text);
    if (isAwaited) {
      startAtTitle();
    }
    return () => {
      if (shown === title) {
        shown = undefined;
        nameScreen('');
      }
    };
  }, [text]);
  return heading;
}

/** Lets a screen that has just come be read out from its title on, unless the user is somewhere already. */
export function startAtTitle(): void {
  isAwaited = !shown;
  if (shown && !moveFocus(shown.heading)) {
    readOut(shown.text);
  }
}
