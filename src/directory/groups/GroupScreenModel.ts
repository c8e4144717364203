import { ScreenModel } from '../../app/ScreenModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';

/** What all screens of a group begin with. */
export abstract class GroupScreenModel extends ScreenModel {
  protected readonly navigation: ScreenNavigation;

  constructor(navigation: ScreenNavigation) {
    super();
    this.navigation = navigation;
  }

  /** After a restart the route has only a copy of it. */
  get conversation(): Conversation {
    const conversation = this.navigation.params.conversation!;
    return this.stores.conversationsStore.getConversationById(conversation.id) ?? conversation;
  }

  goBack = (): void => this.navigation.goBack();
}
