/** The middle of several runs, in milliseconds: one slow run says more about the machine than about the code. */
export function measure(run: () => void, runs = 15): number {
  for (let warmUp = 0; warmUp < 3; warmUp++) {
    run();
  }
  const times = Array.from({ length: runs }, () => {
    const start = now();
    run();
    return now() - start;
  }).sort((a, b) => a - b);
  return times[Math.floor(runs / 2)]!;
}

/** The same for work that has to wait, each time for something that is prepared before the clock starts. */
export async function measureLater<Prepared>(
  prepare: () => Prepared,
  run: (prepared: Prepared) => Promise<void>,
  runs = 15,
): Promise<number> {
  const times: number[] = [];
  for (let count = -3; count < runs; count++) {
    const prepared = prepare();
    const start = now();
    await run(prepared);
    if (count >= 0) {
      times.push(now() - start);
    }
  }
  times.sort((a, b) => a - b);
  return times[Math.floor(runs / 2)]!;
}

/** Prints one figure as a ratio of two times, or amounts, of the same run, with its goal. */
export function report(what: string, value: number, reference: number, goal: number, unit = 'ms'): void {
  const ratio = value / reference;
  const verdict = ratio <= goal ? 'met' : 'MISSED';
  process.stdout.write(
    `${what}: ${ratio.toFixed(2)} (goal: at most ${goal}, ${verdict}; ${value.toFixed(2)} ${unit} to ${reference.toFixed(2)} ${unit})\n`,
  );
}

/** Jest's own clock counts whole milliseconds. */
function now(): number {
  return Number(process.hrtime.bigint()) / 1e6;
}
