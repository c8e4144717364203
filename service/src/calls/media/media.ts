import type { MediaStreamTrack } from 'werift';

/** What somebody in a call says and hears. Who hears whom is a matter of whose voice is handed to whom. */
export interface Media {
  readonly voice: MediaStreamTrack;
  /** Milliseconds since anything came from there. */
  readonly silentFor: number;
  hear(voice: MediaStreamTrack | undefined): void;
  /** Shows the other one's camera. */
  see(other: Media | undefined): void;
  close(): void;
}
