import type { MediaStreamTrack } from 'werift';
import { RATE, wavOf } from '../../sound/wav.ts';
import { Ear, mixed } from './ear.ts';
import { FRAME_SAMPLES } from './mouth.ts';
import { everyFrame } from './pace.ts';

/** A forgotten call must not fill the disk. */
const LONGEST_SECONDS = 15 * 60;

/** Records the sound of one or more sides. */
export class Recorder {
  private readonly frames: Int16Array[] = [];
  private readonly stop: () => void;
  private ears = new Map<MediaStreamTrack, Ear>();

  constructor() {
    this.stop = everyFrame(() => {
      if (this.seconds >= LONGEST_SECONDS) {
        return;
      }
      const sounds = [...this.ears.values()].flatMap((ear) => ear.next() ?? []);
      this.frames.push(mixed(sounds, FRAME_SAMPLES));
    });
  }

  get seconds(): number {
    return (this.frames.length * FRAME_SAMPLES) / RATE;
  }

  /** Records only these tracks from now on. */
  follow(voices: MediaStreamTrack[]): void {
    const before = this.ears;
    this.ears = new Map(voices.map((voice) => [voice, before.get(voice) ?? new Ear(voice)]));
    for (const [voice, ear] of before) {
      if (!this.ears.has(voice)) {
        ear.close();
      }
    }
  }

  /** Yields the recording as a WAV file. */
  finish(): Uint8Array {
    this.stop();
    this.follow([]);
    const samples = new Int16Array(this.frames.length * FRAME_SAMPLES);
    this.frames.forEach((frame, index) => {
      samples.set(frame, index * FRAME_SAMPLES);
    });
    return wavOf(samples);
  }
}
