import type { Id } from 'core-client';
import { action } from 'mobx';
import { saved, savedModel } from '../../app/state/model';
import { randomUUID } from '../../platform/device/randomUUID';
import { joinTexts, type TextWithMentions, WrittenText } from './WrittenText';

class SentText extends WrittenText {
  @saved accessor id: Id = '';
  @saved accessor isNote = false;
  @saved accessor isSms = false;
}

/** What the user has begun to write in a conversation. */
export class MessageInputData extends WrittenText {
  @saved accessor galleryOpened = false;
  /** The camera or the phone's library is open, and Android may end the app meanwhile. */
  @saved accessor isPhotoAwaited = false;
  /** The text is to be sent as an internal note. */
  @saved accessor noteActive = false;
  @saved accessor smsActive = false;
  @saved accessor textInputHeight = 0;
  /** Was sent, and doesn't stand among the messages yet: until then it is kept here alone. */
  @savedModel(() => SentText) private accessor leaving: SentText | null | undefined;
  /** Has come back, though it may have arrived: sent again as it is, it is still the same one. */
  @savedModel(() => SentText) private accessor returned: SentText | null | undefined;

  /** Every chat that is opened gets one. */
  override get isTransient(): boolean {
    const { galleryOpened, isLeaving, isPhotoAwaited, noteActive, smsActive, text } = this;
    return !text && !isLeaving && !isPhotoAwaited && !galleryOpened && !noteActive && !smsActive;
  }

  get isLeaving(): boolean {
    return !!this.leaving;
  }

  isReturned(id: Id | undefined): boolean {
    return !!this.returned && this.returned.id === id && this.returned.text === this.text;
  }

  /** Empties the draft, and yields what is to be sent. */
  @action
  take(): TextWithMentions & { id: Id } {
    const { noteActive: isNote, smsActive: isSms, text, references, returned } = this;
    const isSame = returned?.text === text && returned.isNote === isNote && returned.isSms === isSms;
    const id = isSame ? returned.id : randomUUID();
    this.leaving = Object.assign(new SentText(), { id, isNote, isSms, text, references });
    this.returned = null;
    this.text = '';
    this.references = [];
    return { id, text, references };
  }

  /** The text is sent, or stands among the messages with its failure: it need not come back into the field. */
  letGo(): void {
    this.leaving = null;
  }

  /** What could not be sent stands there again, before what was written since. */
  @action
  takeBack(): void {
    if (this.leaving) {
      const { text, references } = joinTexts(this.leaving, this);
      this.returned = this.leaving;
      // The user may have gone on writing to the customer, who is not to read it.
      this.noteActive ||= this.leaving.isNote;
      this.leaving = null;
      this.text = text;
      this.references = references;
    }
  }

  /** The app has ended before it could be sent. */
  override recoverState(): void {
    this.takeBack();
  }
}
