const running = new Set<object>();
const waiting: (() => void)[] = [];

/**
 * Lets a step wait until the screen stands still. Whoever moves something over the screen, such as the navigator
 * or a dialog, calls `begin` and, when the movement has ended, the operation that it yields.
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
  /** Runs the step at once when nothing moves. */
  runAfter(step: () => void): void {
    if (running.size === 0) {
      step();
    } else {
      waiting.push(step);
    }
  },
};
