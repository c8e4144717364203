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

/**
 * A test in the browser is quicker than people, but waits until a button has stayed in its place for a frame. So what
 * takes no taps for the moment moves with each frame, by less than anybody can see. With the time it wouldn't: after a
 * busy moment, two frames have the same.
 */
export function letTestsWait(view: unknown, milliseconds: number): void {
  const area = view as HTMLElement | null;
  // Without a box of its own it can't move.
  const box = area && getComputedStyle(area).display === 'contents' ? area.parentElement : area;
  const movement = box?.animate({ translate: ['0.1px', '0'] }, milliseconds);
  if (!movement) {
    return;
  }
  movement.pause();
  const end = performance.now() + milliseconds;
  let frames = 0;
  const move = () => {
    if (performance.now() < end) {
      movement.currentTime = ++frames % milliseconds;
      requestAnimationFrame(move);
    } else {
      movement.finish();
    }
  };
  move();
}
