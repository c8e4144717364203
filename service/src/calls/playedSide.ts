import type { MediaStreamTrack } from 'werift';
import { act } from '../act.ts';
import type { PlayedMedia } from './media/playedMedia.ts';
import { Side } from './side.ts';
import { openStudio } from './studio.ts';

/** Somebody whom the service plays. */
export abstract class PlayedSide extends Side {
  protected heardVoice: MediaStreamTrack | undefined;

  /** Is given the voice of the other one whenever it is another. */
  protected onHear(): void {}

  /** `then`: there is a mouth to speak with. It doesn't come when the call has ended meanwhile. */
  protected async speak(then: (media: PlayedMedia) => void): Promise<void> {
    const { PlayedMedia } = await openStudio();
    if (this.call.isOver || !this.call.sides.includes(this)) return;
    const media = new PlayedMedia((voice) => {
      this.heardVoice = voice;
      this.onHear();
    });
    this.media = media;
    act(this.site, () => then(media));
  }
}
