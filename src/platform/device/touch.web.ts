import type { GestureResponderEvent } from 'react-native';

let began = 0;
const follow = () => {
  began = performance.now();
};
document.addEventListener('pointerdown', follow, true);

/** The browser also tells of clicks that keyboards and screen readers make, and counts none for them. */
export function touchBegan(event: GestureResponderEvent): number | undefined {
  // The return key hands over the browser's own event on what is no <button>, such as a tab or a switch.
  const { detail } = (event.nativeEvent ?? event) as unknown as UIEvent;
  return detail === 0 ? undefined : began;
}

/** On a busy machine frames come late, and then many at once. */
const FRAMES_DIFFER_MS = 100;

/**
 * A test in the browser is quicker than people, but waits until a button rests. So what takes no taps for the moment
 * moves, by less than anybody can see.
 */
export function letTestsWait(view: unknown, milliseconds: number): void {
  const duration = milliseconds + FRAMES_DIFFER_MS;
  const movement = (view as HTMLElement | null)?.animate({ translate: ['0.1px', '0'] }, duration);
  if (movement) {
    // It would else rest for some frames before it begins.
    movement.startTime = performance.now();
  }
}
