import type { ConversationBase } from '../conversations/ConversationBase';
import type { CsgConversation } from '../conversations/CsgConversation';

/** Without them the conversation is shown all the same. */
export async function loadSuggestedAnswers(conversation: ConversationBase): Promise<void> {
  if (conversation.isCSG) {
    await (conversation as CsgConversation).loadSuggestedAnswers().catch(() => {});
  }
}
