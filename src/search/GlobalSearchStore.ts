import { Store } from '../app/stores/Store';
import type { Message } from '../messaging/messages/Message';

export class GlobalSearchStore extends Store {
  /** The hit that the user opens: the conversation's screen shows it with what was written before and after. */
  searchedMessageSelectedByUserMessage: Message | undefined;

  resetState(): void {
    this.searchedMessageSelectedByUserMessage = undefined;
  }
}
