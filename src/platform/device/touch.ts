import type { GestureResponderEvent } from 'react-native';
import { screenReader } from './screenReader';

/** React Native's own. */
const LONG_PRESS_MS = 500;

/**
 * When the finger came down that has pressed something, as `performance.now()` tells the time. Undefined if nobody has
 * touched the screen: a screen reader or a keyboard has pressed it.
 */
export function touchBegan(event: GestureResponderEvent): number | undefined {
  const { identifier, touches } = event.nativeEvent;
  if (screenReader.touches || !touches) {
    return undefined;
  }
  // Only the touches' own times tell how long it took: an iPhone's have another clock, which rests while it sleeps.
  const { mostRecentTimeStamp, touchBank } = event.touchHistory;
  const { startTimeStamp, touchActive } = touchBank[Number(identifier)]!;
  return performance.now() - (touchActive ? LONG_PRESS_MS : mostRecentTimeStamp - startTimeStamp);
}

/** For the browser's form. */
export function letTestsWait(_view: unknown, _milliseconds: number): void {}
