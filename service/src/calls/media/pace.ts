/** Milliseconds of sound in one packet. */
const FRAME = 20;
/** After a longer pause of the process, overdue packets are skipped. */
const MOST_OVERDUE = 10;

const beats = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;
let due = 0;

function tick(): void {
  const now = performance.now();
  if (now - due > FRAME * MOST_OVERDUE) {
    due = now - FRAME;
  }
  for (; due <= now; due += FRAME) {
    for (const beat of beats) {
      beat();
    }
  }
}

/** Calls `beat` at the rate of the packets, until the returned function is called. */
export function everyFrame(beat: () => void): () => void {
  beats.add(beat);
  if (!timer) {
    due = performance.now();
    timer = setInterval(tick, FRAME);
  }
  return () => {
    beats.delete(beat);
    if (beats.size) {
      return;
    }
    clearInterval(timer);
    timer = undefined;
  };
}
