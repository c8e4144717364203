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

/** What one list of conversations shows, and when it needs more of them. */
export class ConversationListModel extends ScreenModel {
  private list: LegendListRef | undefined;

  private readonly isGroup: boolean;
  /** How many rows there were when the user came to their end. A list without rows is always at its end. */
  @observed private accessor endReachedWith = 0;
  /** The rows as they stand now, and as they stood before. */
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
    // A page may bring nothing that this list shows. The user is then still at its end, and the next page is due.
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
    // After a failure, only the user who comes to the end asks again.
    if (state === ERROR) {
      pages.loadNext();
    }
  };

  // Where the user is

  /** React takes the list away while its screen is covered, and gives it back only once the new rows are in place. */
  readonly keepList = (list: LegendListRef | null): void => {
    this.list = list ?? this.list;
  };

  get lowestRow(): Conversation | undefined {
    const list = this.list?.getState();
    // With some below the screen: the list would slip if it ended where a banner covers it for a while.
    return list && !list.isAtStart ? this.conversations[list.endBuffered] : undefined;
  }

  /**
   * Whether the row is one by which the list stays where the user has scrolled it. A row that a message lifts to the top
   * would take the user along, and who reads the top wants to see it come.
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
