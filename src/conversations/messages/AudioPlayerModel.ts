import { action, reaction } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import { SoundService } from '../../notifications/SoundService';
import { openSound, type Sound } from '../../platform/media/sound';

const POSITION_INTERVAL_MS = 1000;

/** Plays one recording, whose address the owner may load only when the user presses "Play". */
export class AudioPlayerModel extends ScreenModel {
  @observed accessor isLoading = false;
  @observed accessor isPlaying = false;
  /** Seconds. */
  @observed accessor currentTime = 0;
  /** Lets the owner load the address and pass it to `setUrl`. */
  onUrlLoading: (() => Promise<void>) | undefined = undefined;

  private url: string;
  private sound: Sound | undefined = undefined;
  private playingInterval: ReturnType<typeof setInterval> | undefined = undefined;

  /** With an address the sound is still loaded only when the user presses "Play". */
  constructor(url = '') {
    super();
    this.url = url;
  }

  protected override onShown(): void {
    this.untilGone(
      reaction(
        () => this.stores.callsStore.isCallHere,
        (isDisturbed) => isDisturbed && this.isPlaying && this.pauseAudio(),
      ),
    );
    this.untilGone(() => {
      this.url = '';
      this.releaseSound();
    });
  }

  /** In per cent. */
  getProgress(duration: number): number {
    return duration > 0 ? Math.min(100, Math.round((this.currentTime / duration) * 10_000) / 100) : 0;
  }

  /** A new address is played at once: it was loaded because the user has pressed "Play". */
  setUrl(url: string): void {
    if (url && url !== this.url) {
      this.url = url;
      this.load();
    }
  }

  onPlayPress = (): void => {
    if (this.sound) {
      this.playAudio(this.sound);
    } else if (this.url) {
      this.load();
    } else {
      this.isLoading = true;
      this.onUrlLoading?.().catch(() => this.endLoading());
    }
  };

  onPausePress = (): void => this.pauseAudio();

  private load(): void {
    const { url } = this;
    this.isLoading = true;
    this.releaseSound();
    openSound(url).then(
      (sound) => {
        if (url !== this.url) {
          // Stale: the player has gone meanwhile, or has got another address.
          sound.release();
          return;
        }
        this.sound = sound;
        this.endLoading();
        if (this.currentTime > 0) {
          sound.setPosition(this.currentTime);
        }
        this.playAudio(sound);
      },
      () => {
        if (url === this.url) {
          this.endLoading();
          handleApiError({ message: intl.formatMessage(commonMessages.soundNotPlayable) });
        }
      },
    );
  }

  private endLoading(): void {
    this.isLoading = false;
  }

  @action
  private playAudio(sound: Sound): void {
    SoundService.playInterruptibleSound(this.pauseAudio);
    this.playingInterval = setInterval(() => {
      this.currentTime = sound.position;
    }, POSITION_INTERVAL_MS);
    sound.play(this.onPlayingEnded);
    this.isPlaying = true;
  }

  /** Also called when another player starts. */
  private pauseAudio = (): void => {
    this.stopPlaying();
    this.sound?.pause();
  };

  private onPlayingEnded = action((success: boolean): void => {
    this.stopPlaying();
    if (success) {
      this.currentTime = 0;
      this.sound?.setPosition(0);
    } else {
      // The user can go on from here, with the file opened anew.
      this.currentTime = this.sound?.position ?? 0;
      this.releaseSound();
    }
  });

  @action
  private stopPlaying(): void {
    SoundService.removeInterruptibleSoundCallback(this.pauseAudio);
    clearInterval(this.playingInterval);
    this.isPlaying = false;
  }

  private releaseSound(): void {
    this.stopPlaying();
    this.sound?.release();
    this.sound = undefined;
  }
}
