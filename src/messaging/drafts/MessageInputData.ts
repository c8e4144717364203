import { Model, saved, savedList } from '../../app/state/model';
import { MessageReference } from '../messages/MessageReference';

/** What the user has begun to write in a conversation. */
export class MessageInputData extends Model {
  @savedList(() => MessageReference) accessor references: readonly MessageReference[] = [];
  @saved accessor text = '';
  @saved accessor galleryOpened = false;
  /** It is to be an internal note. */
  @saved accessor noteActive = false;
  @saved accessor smsActive = false;
  @saved accessor textInputHeight = 0;

  copy(): MessageInputData {
    const { references, text, galleryOpened, noteActive, smsActive, textInputHeight } = this;
    return Object.assign(new MessageInputData(), {
      references: references.map((reference) => new MessageReference(reference)),
      text,
      galleryOpened,
      noteActive,
      smsActive,
      textInputHeight,
    });
  }
}
