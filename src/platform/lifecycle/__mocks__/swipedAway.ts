/**
 * Lets a test play the swipe that Android reports, through `swipeAway`.
 */
const listeners = new Set<() => void>();

export function swipeAway(): void {
  for (const listener of listeners) {
    listener();
  }
}

export function onSwipedAway(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
