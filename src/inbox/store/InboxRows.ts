import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { SortedConversations, type SortedRow } from '../../messaging/stores/SortedConversations';
import type { CsgConversationsStore } from '../CsgConversationsStore';

interface Row extends SortedRow {
  isMy: boolean;
  isPinned: boolean;
  time: number;
}

type Places = Pick<
  CsgConversationsStore,
  'conversations' | 'counters' | 'myConversationsFilters' | 'unassignedConversationsFilters'
>;

/** Before all that are the user's own. */
const START_OF_MINE: Row = { isMy: true, isPinned: true, time: Infinity, number: -1, isUnread: false };

/** First the conversations that wait for somebody, the longest waiting on top, then the user's own, the latest on top. */
export class InboxRows extends SortedConversations<CsgConversation, Row> {
  private readonly places: Places;
  private filters = '';
  private lists: {
    all: readonly CsgConversation[];
    unassigned: readonly CsgConversation[];
    my: readonly CsgConversation[];
  } = { all: [], unassigned: [], my: [] };

  constructor(places: Places) {
    super(places.conversations);
    this.places = places;
  }

  get unassigned(): readonly CsgConversation[] {
    return this.divide().unassigned;
  }

  get my(): readonly CsgConversation[] {
    return this.divide().my;
  }

  private divide() {
    const all = this.conversations;
    // The last one that waits may have become the first of the user's own, in the same place.
    const start = this.placeOf(START_OF_MINE);
    if (all !== this.lists.all || start !== this.lists.unassigned.length) {
      this.lists = { all, unassigned: all.slice(0, start), my: all.slice(start) };
    }
    return this.lists;
  }

  /** Other filters may hide or show any conversation. */
  protected override update(): void {
    const { myConversationsFilters, unassignedConversationsFilters } = this.places;
    const filters = [myConversationsFilters, unassignedConversationsFilters]
      .map(({ closed, selectedChannels, selectedCsgIds }) => [closed, selectedChannels, selectedCsgIds])
      .join(';');
    if (filters !== this.filters) {
      this.filters = filters;
      for (const conversation of this.held.values()) {
        this.changed.add(conversation);
      }
    }
    super.update();
  }

  protected override read(conversation: CsgConversation): Omit<Row, 'number'> | undefined {
    const { counters } = this.places;
    const isMy = counters.shouldRenderMyConversation(conversation);
    if (!isMy && !counters.shouldRenderUnassignedConversation(conversation)) {
      return undefined;
    }
    const { isPinned, lastRegularMessage, unreadMessagesCount } = conversation;
    const time = lastRegularMessage?.timestampRaw ?? Number.MAX_VALUE;
    return { isMy, isPinned, time, isUnread: isMy && unreadMessagesCount > 0 };
  }

  protected override compare(one: Row, other: Row): number {
    const sign = one.isMy ? -1 : 1;
    return (
      Number(one.isMy) - Number(other.isMy) ||
      Number(other.isPinned) - Number(one.isPinned) ||
      sign * (one.time - other.time)
    );
  }
}
