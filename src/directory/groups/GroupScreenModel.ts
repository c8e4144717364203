import type { Conversation } from '../../messaging/conversations/Conversation';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

/** What all screens of a group begin with. */
export abstract class GroupScreenModel extends NavigatingScreenModel<'conversation'> {
  get conversation(): Conversation {
    return this.navigation.original('conversation');
  }
}
