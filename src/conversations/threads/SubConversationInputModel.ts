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
}

/** A subtopic's draft is stored under the message that it answers, since a new subtopic has no id yet. */
function draftKeyOf({ jid, parentConversationId, parentConversationMsgId }: Conversation): string {
  return parentConversationMsgId ? `${parentConversationId}/${parentConversationMsgId}` : (jid?.bare ?? '');
}
