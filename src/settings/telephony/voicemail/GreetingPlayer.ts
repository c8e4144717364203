/*
 * Opens a sound by its address, plays it and mirrors its state in observed fields from which the
 * sheet is drawn. Every start first releases the sound before it, so at most one is held. A
 * counter that rises with each release shows when a sound arrives too late to be wanted. Pausing
 * keeps the sound, while its end, closing or a new start releases it.
 */
import { runInAction } from 'mobx';
import { LOAD_STATES, type LoadState } from '../../../app/appConstants';
import { handleApiError } from '../../../app/errors/apiErrors';
import { commonMessages } from '../../../app/language/commonMessages';
import { intl } from '../../../app/language/intl';
import { Model, observed } from '../../../app/state/model';
import { openSound, type Sound } from '../../../platform/media/sound';

const POSITION_INTERVAL_MS = 1000;

/** Plays the greeting in a sheet, as long as that is open. */
export class GreetingPlayer extends Model {
  @observed accessor listenVoicemailVisible = false;
  @observed accessor voicemailPlaying = false;
  /** Seconds. */
  @observed accessor voicemailPlayingTime = 0;
  @observed accessor voicemailDuration = 0;
  @observed accessor voicemailSoundLoadState: LoadState = LOAD_STATES.LOADING;

  private voicemailSound: Sound | undefined;
  private voicemailPlayingInterval: ReturnType<typeof setInterval> | undefined;
  /** Race: only the latest start may play. */
  private starts = 0;

  /** Percent. */
  get voicemailProgress(): number {
    // A duration of 0 gives 0 instead of a division by zero; 15 of 60 seconds give 25. The cap
    // holds when the position runs past the duration.
    const share = this.voicemailDuration && this.voicemailPlayingTime / this.voicemailDuration;
    return Math.min(100, Math.round(share * 100));
  }

  open(url: string): Promise<void> {
    this.listenVoicemailVisible = true;
    return this.startVoicemailPlaying(url);
  }

  close = (): void => {
    this.listenVoicemailVisible = false;
    this.release();
    this.rewind();
  };

  /** Begins at the beginning, also after a pause. */
  async startVoicemailPlaying(url: string): Promise<void> {
    this.release();
    // Read after release has raised it: a start that holds 1 finds 2 if the sheet was closed
    // meanwhile, and releases its sound instead of playing it.
    const start = this.starts;
    // A failure becomes undefined, so that the check below also drops a late one without showing
    // an error.
    const sound = await openSound(url).catch(() => undefined);
    if (start !== this.starts) {
      sound?.release();
    } else if (sound) {
      this.play(sound);
    } else {
      this.voicemailSoundLoadState = LOAD_STATES.ERROR;
      this.close();
      handleApiError({ message: intl.formatMessage(commonMessages.soundNotPlayable) });
    }
  }

  pauseVoicemailPlaying = (): void => {
    clearInterval(this.voicemailPlayingInterval);
    this.voicemailSound?.pause();
    this.voicemailPlaying = false;
  };

  /** Also a sound that is still on its way won't play. */
  release(): void {
    this.starts++;
    clearInterval(this.voicemailPlayingInterval);
    this.voicemailSound?.release();
    this.voicemailSound = undefined;
  }

  private play(sound: Sound): void {
    this.voicemailSound = sound;
    runInAction(() => {
      this.voicemailDuration = sound.duration;
      this.voicemailSoundLoadState = LOAD_STATES.LOADED;
      this.voicemailPlaying = true;
    });
    this.voicemailPlayingInterval = setInterval(() => {
      this.voicemailPlayingTime = sound.position;
    }, POSITION_INTERVAL_MS);
    // At its end the sound is released too, so the next play opens a new one.
    sound.play(() => {
      this.release();
      this.rewind();
    });
  }

  private rewind(): void {
    runInAction(() => {
      this.voicemailPlaying = false;
      this.voicemailPlayingTime = 0;
    });
  }
}
