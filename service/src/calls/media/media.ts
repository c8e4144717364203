import type { MediaStreamTrack } from 'werift';

/** The sound and video of one side of a call. What a side hears is set with `hear`. */
export interface Media {
  readonly voice: MediaStreamTrack;
  /** Milliseconds since the last packet. */
  readonly silentFor: number;
  hear(voice: MediaStreamTrack | undefined): void;
  /** Shows the other side's camera. */
  see(other: Media | undefined): void;
  close(): void;
}
