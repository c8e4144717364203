/*
 * Keeps the last half second of a track, one frame per tick, and works out loudness and pitch only
 * when `heard` is read.
 */
import type { MediaStreamTrack } from 'werift';
import { RATE } from '../../sound/wav.ts';
import { Ear } from './ear.ts';
import { everyFrame } from './pace.ts';

/** Half a second. */
const REMEMBERED_FRAMES = 25;

export interface Heard {
  /** 0 = silence; a voice is above 1000. */
  loudness: number;
  /** Of a single tone, in hertz. */
  pitch: number;
}

/** Measures the current sound of a track. */
export class Listener {
  private readonly ear: Ear;
  private readonly stop: () => void;
  private frames: Int16Array[] = [];

  constructor(voice: MediaStreamTrack) {
    this.ear = new Ear(voice);
    this.stop = everyFrame(() => {
      // A missing packet counts as silence, so a track that stops fades to 0 within 25 frames.
      this.frames = [...this.frames, this.ear.next() ?? new Int16Array(RATE / 50)].slice(-REMEMBERED_FRAMES);
    });
  }

  get heard(): Heard {
    const samples = this.frames.flatMap((frame) => [...frame]);
    if (!samples.length) {
      return { loudness: 0, pitch: 0 };
    }
    const energy = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length;
    // A tone crosses zero upwards once per period: 200 rises in half a second make 400 hertz.
    const rises = samples.filter((sample, index) => index > 0 && samples[index - 1]! < 0 && sample >= 0);
    return {
      loudness: Math.round(Math.sqrt(energy)),
      pitch: Math.round((rises.length * RATE) / samples.length),
    };
  }

  close(): void {
    this.stop();
    this.ear.close();
  }
}
