/*
 * Turns an array of samples into a timed stream. The shared beat takes one packet's worth at a
 * time and hands it to a `Mouth`, whose track is the voice of this side.
 */
import type { MediaStreamTrack } from 'werift';
import type { Media } from './media.ts';
import { FRAME_SAMPLES, Mouth } from './mouth.ts';
import { everyFrame } from './pace.ts';

/** The sound of a side that the service simulates. */
export class PlayedMedia implements Media {
  readonly silentFor = 0;
  private readonly mouth = new Mouth();
  private readonly onHear: (voice: MediaStreamTrack | undefined) => void;
  private stop = () => {};

  constructor(onHear: (voice: MediaStreamTrack | undefined) => void = () => {}) {
    this.onHear = onHear;
  }

  get voice(): MediaStreamTrack {
    return this.mouth.track;
  }

  /** Replaces what is being played. Without `then` it is repeated. */
  say(samples: Int16Array, then?: () => void): this {
    this.stop();
    let said = 0;
    this.stop = everyFrame(() => {
      // A new frame is all zeros, so a shorter last piece is padded with silence.
      const frame = new Int16Array(FRAME_SAMPLES);
      frame.set(samples.subarray(said, said + FRAME_SAMPLES));
      this.mouth.say(frame);
      said += FRAME_SAMPLES;
      if (said < samples.length) {
        return;
      }
      said = 0;
      if (!then) {
        return;
      }
      // Must come before `then`, which may start the next sound with `say`; stopping afterwards
      // would cut that sound off.
      this.stop();
      then();
    });
    return this;
  }

  hear(voice: MediaStreamTrack | undefined): void {
    this.onHear(voice);
  }

  see(): void {}

  close(): void {
    this.stop();
    this.onHear(undefined);
  }
}
