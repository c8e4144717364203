import { Decoder } from '@evan/opus';
import type { MediaStreamTrack } from 'werift';
import { RATE } from '../../sound/wav.ts';

/** Jitter buffer: packets that came early and wait for their turn. More would only add delay. */
const MOST_WAITING = 5;

/** Decodes the packets of a track into samples. */
export class Ear {
  private readonly decoder = new Decoder({ channels: 1, sample_rate: RATE });
  private readonly stop: () => void;
  private waiting: Int16Array[] = [];

  constructor(track: MediaStreamTrack) {
    const { unSubscribe } = track.onReceiveRtp.subscribe(({ payload }) => this.take(payload));
    this.stop = unSubscribe;
  }

  next(): Int16Array | undefined {
    return this.waiting.shift();
  }

  close(): void {
    this.stop();
    this.waiting = [];
  }

  private take(payload: Uint8Array): void {
    if (!payload.length) {
      return;
    }
    try {
      // Copied, since the decoder reuses its memory for the next packet.
      this.waiting.push(new Int16Array(this.decoder.decode(payload).slice().buffer));
      if (this.waiting.length > MOST_WAITING) {
        this.waiting.shift();
      }
    } catch {
      // Fallback: silence for a broken packet.
    }
  }
}

/** Mixes the sounds into one. */
export function mixed(sounds: Int16Array[], length: number): Int16Array {
  const mix = new Int16Array(length);
  for (let index = 0; index < length; index++) {
    let value = 0;
    for (const sound of sounds) {
      value += sound[index] ?? 0;
    }
    mix[index] = Math.max(-32768, Math.min(32767, value));
  }
  return mix;
}
