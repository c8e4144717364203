import { Encoder } from '@evan/opus';
import { MediaStreamTrack, RtpHeader, RtpPacket } from 'werift';
import { RATE } from '../../sound/wav.ts';

/** Samples in one packet. */
export const FRAME_SAMPLES = RATE / 50;
/** The same in units of the packets' timestamps, which don't depend on the sample rate. */
const FRAME_STAMPS = 48_000 / 50;

/** Plays samples on a track of its own. */
export class Mouth {
  readonly track = new MediaStreamTrack({ kind: 'audio' });
  private readonly encoder = new Encoder({ channels: 1, sample_rate: RATE, application: 'voip' });
  private said = 0;

  constructor() {
    this.encoder.complexity = 3;
  }

  /** `samples`: those of one packet. */
  say(samples: Int16Array): void {
    const header = new RtpHeader({
      sequenceNumber: this.said & 0xffff,
      timestamp: (this.said * FRAME_STAMPS) >>> 0,
      payloadType: 96,
      marker: this.said === 0,
    });
    this.said++;
    this.track.writeRtp(new RtpPacket(header, Buffer.from(this.encoder.encode(samples))));
  }
}
