import type { ComponentRef, RefObject } from 'react';
import type { View } from 'react-native';
import { hasFocus } from '../../platform/device/focus';
import { timeToRead } from '../../platform/device/screenReader';

export type Banner = ComponentRef<typeof View> | null;

const SHOWN_MS = 5000;
/** How soon a banner may go when the focus has left it. */
const LEFT_MS = 1000;

/**
 * Calls back when a banner has been there long enough to be read, or heard, and nobody is on it with their keyboard.
 * Yields how to stop waiting.
 */
export function whenRead(banner: RefObject<Banner>, onRead: () => void): () => void {
  let isOver = false;
  let timer: ReturnType<typeof setTimeout>;
  const wait = (milliseconds: number) => {
    if (!isOver) {
      timer = setTimeout(() => (hasFocus(banner.current) ? wait(LEFT_MS) : onRead()), milliseconds);
    }
  };
  timeToRead(SHOWN_MS).then(wait);
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}
