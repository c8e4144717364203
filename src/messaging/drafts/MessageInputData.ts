import { action } from 'mobx';
import { saved, savedModel } from '../../app/state/model';
import { joinTexts, type TextWithMentions, WrittenText } from './WrittenText';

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
  @savedModel(() => WrittenText) private accessor leaving: WrittenText | null | undefined;

  get isLeaving(): boolean {
    return !!this.leaving;
  }

  /** Empties the draft, and yields what is to be sent. */
  @action
  take(): TextWithMentions {
    const { text, references } = this;
    this.leaving = Object.assign(new WrittenText(), { text, references });
    this.text = '';
    this.references = [];
    return { text, references };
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
