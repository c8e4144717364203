/** So long a task keeps its place. On a dead connection it may not end for minutes. */
const PATIENCE_MS = 10_000;

/** Runs so many tasks at once; the others wait for their turn. */
export function limitConcurrency(count: number) {
  let taken = 0;
  const waiting: (() => void)[] = [];

  return async <Result>(task: () => Promise<Result>): Promise<Result> => {
    if (taken === count) {
      await new Promise<void>((resolve) => waiting.push(resolve));
    } else {
      taken++;
    }
    let hasPlace = true;
    const giveUpPlace = () => {
      const next = hasPlace ? waiting.shift() : undefined;
      if (next) {
        next();
      } else if (hasPlace) {
        taken--;
      }
      hasPlace = false;
    };
    const timer = setTimeout(giveUpPlace, PATIENCE_MS);
    try {
      return await task();
    } finally {
      clearTimeout(timer);
      giveUpPlace();
    }
  };
}
