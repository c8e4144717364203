import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { Message } from '../messaging/messages/Message';

export class GlobalSearchStore extends StoreAwareModel {
  /** The hit that the user opens: the conversation's screen shows it with what was written before and after. */
  searchedMessageSelectedByUserMessage: Message | undefined;
}
