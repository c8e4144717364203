/**
 * Makes the sounds of notifications, which nobody else has any rights to: `npx node scripts/makeSounds.mts`. Each is a few
 * soft strokes on a wooden bar, told apart by their number and their way up or down.
 */
import { writeFileSync } from 'node:fs';
import { RATE, wavOf } from '../service/src/sound/wav.ts';

interface Stroke {
  /** In seconds. */
  at: number;
  frequency: number;
  /** Seconds in which it sinks to a third. */
  decay: number;
  loudness?: number;
}

const sounds: Record<string, Stroke[]> = {
  // A message: two quick ones upwards.
  click_18: [
    { at: 0, frequency: 659.3, decay: 0.06 },
    { at: 0.09, frequency: 880, decay: 0.09 },
  ],
  // A message of the user's own: a single low one, hardly there.
  click_16: [{ at: 0, frequency: 392, decay: 0.035, loudness: 0.6 }],
  // A customer who is waiting for the user: a chord that climbs and rings on.
  tadah_18: [
    { at: 0, frequency: 523.3, decay: 0.12, loudness: 0.7 },
    { at: 0.11, frequency: 659.3, decay: 0.12, loudness: 0.7 },
    { at: 0.22, frequency: 784, decay: 0.14, loudness: 0.7 },
    { at: 0.33, frequency: 1046.5, decay: 0.2, loudness: 0.7 },
  ],
  // A customer who is waiting for anybody: two slow ones downwards.
  tadah_16: [
    { at: 0, frequency: 587.3, decay: 0.14, loudness: 0.8 },
    { at: 0.2, frequency: 440, decay: 0.2, loudness: 0.8 },
  ],
};

const LOUDEST = 9000;
/** A bar is heard for so many times its decay. */
const FADED = 4;
/** Without it a stroke would begin with a crack. */
const ATTACK_SECONDS = 0.004;

function soundOf({ at, frequency, decay, loudness = 1 }: Stroke, time: number): number {
  const age = time - at;
  if (age < 0 || age > FADED * decay) {
    return 0;
  }
  const wave = (multiple: number) => Math.sin(2 * Math.PI * frequency * multiple * age);
  // The overtone of a wooden bar is gone long before its tone.
  const tone = wave(1) * Math.exp(-age / decay) + 0.25 * wave(4) * Math.exp((-age * 5) / decay);
  const ending = Math.min(1, (FADED * decay - age) / 0.02);
  return tone * loudness * Math.min(1, age / ATTACK_SECONDS) * ending;
}

for (const [name, strokes] of Object.entries(sounds)) {
  const end = Math.max(...strokes.map(({ at, decay }) => at + FADED * decay));
  const samples = Int16Array.from({ length: Math.ceil(end * RATE) }, (_, index) =>
    strokes.reduce((sum, stroke) => sum + LOUDEST * soundOf(stroke, index / RATE), 0),
  );
  writeFileSync(`assets/sounds/${name}.wav`, wavOf(samples));
}
