import { reaction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import type { Conversation } from '../../messaging/conversations/Conversation';

const { ERROR, LOADED, LOADING_MORE, NOT_LOADED } = LOAD_STATES;

/** What one list of conversations shows, and when it needs more of them. */
export class ConversationListModel extends ScreenModel {
  private readonly isGroup: boolean;
  /** How many rows there were when the user came to their end. A list without rows is always at its end. */
  @observed private accessor endReachedWith = 0;
  /** How many conversations were here when a page was last asked for. */
  private askedWith: number | undefined;

  constructor(isGroup: boolean) {
    super();
    this.isGroup = isGroup;
  }

  get isLoading(): boolean {
    return !this.stores.conversationsStore.initiallyLoaded;
  }

  get isReloading(): boolean {
    const { state } = this.stores.conversationsStore;
    return state === LOADING_MORE || state === NOT_LOADED;
  }

  get conversations(): readonly Conversation[] {
    const listed = this.stores.conversationsStore.renderedConversationsExtra;
    return this.isGroup ? listed.filter(({ isGroup }) => isGroup) : listed;
  }

  protected override onShown(): void {
    // Also when a page has brought nothing that this list shows: the user is at its end as before.
    const isPageDue = () =>
      this.stores.conversationsStore.state === LOADED && this.endReachedWith === this.conversations.length;
    this.untilGone(reaction(isPageDue, (isDue) => isDue && this.loadNextPage(), { fireImmediately: true }));
  }

  onListEndReached = (): void => {
    this.askedWith = undefined;
    this.endReachedWith = this.conversations.length;
    // After a failure, only the user who comes to the end asks again.
    if (this.stores.conversationsStore.state === ERROR) {
      this.loadNextPage();
    }
  };

  private loadNextPage(): void {
    const { conversationsAmount, renderedConversations } = this.stores.conversationsStore;
    const { length } = renderedConversations;
    // A page without anything new would be followed by the same one for ever.
    if (length > 0 && length < conversationsAmount && length !== this.askedWith) {
      this.askedWith = length;
      this.stores.conversationsStore.getConversations(renderedConversations.at(-1));
    }
  }
}
