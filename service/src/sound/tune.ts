import { RATE } from './wav.ts';

/**
 * A short tune instead of a recorded voice. `notes`: frequencies in hertz, each for a third of a second, 0 = silence.
 */
export function tune(notes: number[]): Int16Array {
  const perNote = Math.floor(RATE / 3);
  const samples = new Int16Array(notes.length * perNote);
  notes.forEach((frequency, note) => {
    for (let index = 0; index < perNote; index++) {
      const fade = Math.min(1, index / 400, (perNote - index) / 1600);
      const value = Math.sin((2 * Math.PI * frequency * index) / RATE) * fade * 9000;
      samples[note * perNote + index] = Math.round(value);
    }
  });
  return samples;
}
