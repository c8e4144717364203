/*
 * Supplies the rows of a conversation list and has further pages loaded when its end is reached.
 * The lists of all conversations and of groups use the same `pages` of the store, and the groups
 * are filtered out of what is loaded, so a page may add no row to them. While shown, a model
 * stands in `pages.views`, and the first one there renews the muting for the others.
 */
import { LOAD_STATES } from '../../app/appConstants';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { AppStateService } from '../../app/events/AppStateService';
import { ScreenModel } from '../../app/ScreenModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { PagedRows } from '../../ui/lists/PagedRows';

const MUTING_INTERVAL_MS = 60_000;

const { LOADING_MORE, NOT_LOADED } = LOAD_STATES;

/** One list of conversations: all of them, or the groups. */
export class ConversationListModel extends ScreenModel {
  private readonly isGroup: boolean;
  /**
   * Functions rather than values: the constructor sets `isGroup` only after this field has been
   * created.
   */
  readonly rows = new PagedRows<Conversation>({
    getRows: () => this.conversations,
    isComplete: () => this.stores.conversationsStore.pages.isComplete,
    isReady: () => this.stores.conversationsStore.pages.isReady,
    loadNext: () => this.stores.conversationsStore.pages.loadNext(),
  });
  /**
   * Has to stay below `rows`, as fields are set in their order.
   */
  readonly onListEndReached = this.rows.onEndReached;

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

  /** At the top of all conversations the next page does, which is the first one. */
  get lowestRow(): Conversation | undefined {
    return this.isGroup || !this.rows.isAtStart ? this.rows.lowestRow : undefined;
  }

  protected override onShown(): void {
    const { views } = this.stores.conversationsStore.pages;
    views.add(this);
    this.untilGone(() => views.delete(this));
    this.untilGone(this.rows.show());
    this.followMuting();
  }

  private followMuting(): void {
    const { conversationsStore } = this.stores;
    const timer = setInterval(() => {
      // One list asks for all that are shown.
      const [first] = conversationsStore.pages.views;
      // When the first list is hidden, the next one takes over at its own next tick. A tick
      // without a connection or in the background is dropped, not made up for later.
      if (first === this && ConnectionStore.connectedOverXMPP && !AppStateService.isBackground) {
        conversationsStore.renewMuting();
      }
    }, MUTING_INTERVAL_MS);
    this.untilGone(() => clearInterval(timer));
  }
}
