import type { Conversation } from '../../messaging/conversations/Conversation';
import { MentionInputModel } from '../composer/MentionInputModel';

/** A reply that is being written. */
export class SubConversationInputModel extends MentionInputModel {
  private readonly tell: (text: string) => void;

  constructor(subConversation: Conversation, tell: (text: string) => void) {
    super(draftKeyOf(subConversation));
    this.tell = tell;
  }

  protected override onTyped(text: string): void {
    this.tell(text);
  }

  /** What is written goes along when a new subtopic becomes one that the service knows. */
  moveTo(created: Conversation): void {
    const key = draftKeyOf(created);
    if (this.canSend) {
      this.stores.messageInputDataStore.setMessageDataForConversationByJid(key, this.draft.copy());
      this.clearText();
    }
    this.setConversationJid(key);
  }
}

/** The subtopics that are only being begun share one address. */
function draftKeyOf({ isNew, jid, parentConversationId, parentConversationMsgId }: Conversation): string {
  return isNew ? `${parentConversationId}/${parentConversationMsgId}` : (jid?.bare ?? '');
}
