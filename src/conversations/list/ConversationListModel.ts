import type { LegendListRef } from '@legendapp/list/react-native';
import { reaction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { AppStateService } from '../../app/events/AppStateService';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import type { Conversation } from '../../messaging/conversations/Conversation';

const MUTING_INTERVAL_MS = 60_000;

const { ERROR, LOADED, LOADING_MORE, NOT_LOADED } = LOAD_STATES;

/** The rows of one list of conversations, and when the next page is due. */
export class ConversationListModel extends ScreenModel {
  private list: LegendListRef | undefined;

  private readonly isGroup: boolean;
  /** The number of rows when the user last reached the end. An empty list is always at its end. */
  @observed private accessor endReachedWith = 0;
  /** The current rows, and those before the last change. */
  private drawn: readonly Conversation[] = [];
  private drawnBefore: readonly Conversation[] = [];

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
    const { pages } = this.stores.conversationsStore;
    pages.views.add(this);
    this.untilGone(() => pages.views.delete(this));
    // A page may contain nothing that this list shows. The user is then still at the end, and the next page is due.
    const isPageDue = () =>
      this.stores.conversationsStore.state === LOADED &&
      this.endReachedWith === this.conversations.length &&
      !pages.isComplete;
    this.untilGone(reaction(isPageDue, (isDue) => isDue && pages.loadNext(), { fireImmediately: true }));
    this.followMuting();
  }

  private followMuting(): void {
    const timer = setInterval(() => {
      if (ConnectionStore.connectedOverXMPP && !AppStateService.isBackground) {
        this.stores.conversationsStore.renewMuting();
      }
    }, MUTING_INTERVAL_MS);
    this.untilGone(() => clearInterval(timer));
  }

  onListEndReached = (): void => {
    const { pages, state } = this.stores.conversationsStore;
    this.endReachedWith = this.conversations.length;
    // Retry: after a failure a page is only loaded when the user reaches the end again.
    if (state === ERROR) {
      pages.loadNext();
    }
  };

  // Scroll position

  /** React detaches the ref while the screen is covered, and attaches it again only after the new rows are laid out. */
  readonly keepList = (list: LegendListRef | null): void => {
    this.list = list ?? this.list;
  };

  get lowestRow(): Conversation | undefined {
    const list = this.list?.getState();
    // Includes some rows below the screen, so that the list doesn't jump when it ends behind a banner.
    return list && !list.isAtStart ? this.conversations[list.endBuffered] : undefined;
  }

  /**
   * Whether the scroll position is kept relative to this row. Not to one that a new message has moved to the top, as
   * the list would scroll there with it; and not at all at the top, where the user wants to see new rows come.
   */
  isLandmark = (row: Conversation, place: number, rows: readonly Conversation[]): boolean => {
    if (rows !== this.drawn) {
      this.drawnBefore = this.drawn;
      this.drawn = rows;
    }
    const removed = Math.max(0, this.drawnBefore.length - rows.length);
    const isLifted = this.drawnBefore.indexOf(row) - place > removed;
    return !isLifted && !this.list?.getState().isAtStart;
  };
}
