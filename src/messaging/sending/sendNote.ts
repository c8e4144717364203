import type { Id } from 'core-client';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { CsgConversation } from '../conversations/CsgConversation';
import type { TextToSend } from './sendText';

/** Begins an internal note about a customer's conversation, which only colleagues read. Yields its message's id. */
export async function sendNote(
  conversation: CsgConversation,
  { id, text: body, references }: TextToSend,
): Promise<Id | undefined> {
  const { conversationsStore } = StoreAwareModel.stores;
  const { messageId } = await conversationsStore.createSubConversation(conversation, undefined, {
    id,
    body,
    references,
  });
  return messageId;
}
