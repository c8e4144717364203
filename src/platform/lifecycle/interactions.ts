const running = new Set<object>();
const waiting: (() => void)[] = [];

/**
 * Delays work until no animation runs. An animation, such as one of the navigator or a dialog, calls `begin`, and at
 * its end the function that this yields.
 */
export const interactions = {
  begin(): () => void {
    const interaction = {};
    running.add(interaction);
    return () => {
      if (running.delete(interaction) && running.size === 0) {
        for (const step of waiting.splice(0)) {
          step();
        }
      }
    };
  },
  /** Calls it at once when there is no animation. */
  runAfter(step: () => void): void {
    if (running.size === 0) {
      step();
    } else {
      waiting.push(step);
    }
  },
};
