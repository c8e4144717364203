import type { MediaStreamTrack } from 'werift';
import type { PlayedMedia } from './media/playedMedia.ts';
import { Side } from './side.ts';

/** Somebody whom the service plays. */
export abstract class PlayedSide extends Side {
  protected heardVoice: MediaStreamTrack | undefined;

  /** Is given the voice of the other one whenever it is another. */
  protected onHear(): void {}

  /** `then`: there is a mouth to speak with. It doesn't come when the call has ended meanwhile. */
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
