import { MentionInputModel } from '../composer/MentionInputModel';

/** A reply that is being written. Nothing of it outlives the screen. */
export class SubConversationInputModel extends MentionInputModel {
  private readonly tell: (text: string) => void;

  constructor(tell: (text: string) => void) {
    super();
    this.tell = tell;
  }

  protected override onTyped(text: string): void {
    this.tell(text);
  }
}
