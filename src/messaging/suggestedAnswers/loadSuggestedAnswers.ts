import type { AnyConversation } from '../conversations/AnyConversation';

/** Without them the conversation is shown all the same. */
export async function loadSuggestedAnswers(conversation: AnyConversation): Promise<void> {
  if (conversation.isCSG) {
    await conversation.loadSuggestedAnswers().catch(() => {});
  }
}
