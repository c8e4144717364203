import type { Conversation } from '../../messaging/conversations/Conversation';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

/** The base of all screens about a group. */
export abstract class GroupScreenModel extends NavigatingScreenModel<'conversation'> {
  get conversation(): Conversation {
    return this.navigation.original('conversation');
  }
}
