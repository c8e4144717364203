/*
 * Mixes the sound of a conference. A single timer serves all seats: at each tick it takes one
 * frame from every ear, then gives each mouth the sum of the others' frames.
 */
import type { MediaStreamTrack } from 'werift';
import { Ear, mixed } from './ear.ts';
import type { Media } from './media.ts';
import { FRAME_SAMPLES, Mouth } from './mouth.ts';
import { everyFrame } from './pace.ts';

/**
 * One member's place in a conference: plays the mixed sound of all others, and passes the member's sound on to them.
 */
export class Seat implements Media {
  readonly silentFor = 0;
  private readonly mixer: Mixer;
  readonly mouth = new Mouth();
  ear: Ear | undefined;
  isMuted = false;

  constructor(mixer: Mixer) {
    this.mixer = mixer;
  }

  get voice(): MediaStreamTrack {
    return this.mouth.track;
  }

  hear(voice: MediaStreamTrack | undefined): void {
    this.ear?.close();
    this.ear = voice && new Ear(voice);
  }

  see(): void {}

  close(): void {
    this.hear(undefined);
    this.mixer.leave(this);
  }
}

export class Mixer {
  private readonly seats = new Set<Seat>();
  private stop: (() => void) | undefined;

  join(): Seat {
    const seat = new Seat(this);
    this.seats.add(seat);
    // The first seat starts the timer and the last to leave stops it, so an empty mixer can be
    // joined again.
    this.stop ??= everyFrame(() => this.mix());
    return seat;
  }

  leave(seat: Seat): void {
    this.seats.delete(seat);
    if (this.seats.size) {
      return;
    }
    this.stop?.();
    this.stop = undefined;
  }

  private mix(): void {
    const sounds = new Map<Seat, Int16Array>();
    for (const seat of this.seats) {
      // Muted seats are read too, or old packets would wait and be heard after unmuting.
      const sound = seat.ear?.next();
      if (sound && !seat.isMuted) {
        sounds.set(seat, sound);
      }
    }
    for (const seat of this.seats) {
      // With A, B and C speaking, A gets B + C, and a silent D gets all three.
      const others = [...sounds].flatMap(([speaker, sound]) => (speaker === seat ? [] : [sound]));
      seat.mouth.say(mixed(others, FRAME_SAMPLES));
    }
  }
}
