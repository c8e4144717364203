import type { Conversation } from '../../messaging/conversations/Conversation';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

/** What all screens of a group begin with. */
export abstract class GroupScreenModel extends NavigatingScreenModel {
  /** After a restart the route has only a copy of it. */
  get conversation(): Conversation {
    const conversation = this.navigation.params.conversation!;
    return this.stores.conversationsStore.getConversationById(conversation.id) ?? conversation;
  }
}
