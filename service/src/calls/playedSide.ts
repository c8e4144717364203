import type { MediaStreamTrack } from 'werift';
import type { PlayedMedia } from './media/playedMedia.ts';
import { Side } from './side.ts';

/** A side of a call that the service simulates. */
export abstract class PlayedSide extends Side {
  protected heardVoice: MediaStreamTrack | undefined;

  /** Called when the other side's sound has changed. */
  protected onHear(): void {}

  /** `then` is called once sound can be played, but not if the call has ended meanwhile. */
  protected speak(then: (media: PlayedMedia) => void): void {
    this.site.switchboard.inStudio(({ PlayedMedia }) => {
      if (!this.isInCall) {
        return;
      }
      const media = new PlayedMedia((voice) => {
        this.heardVoice = voice;
        this.onHear();
      });
      this.media = media;
      then(media);
    });
  }
}
