import { computed } from 'mobx';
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
  private readonly filters = computed(() => {
    const { myConversationsFilters, unassignedConversationsFilters } = this.places;
    return [myConversationsFilters, unassignedConversationsFilters]
      .map(({ closed, selectedChannels, selectedCsgIds }) => [closed, selectedChannels, selectedCsgIds])
      .join(';');
  });
  private appliedFilters = '';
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
      const { my, unassigned } = this.lists;
      this.lists = {
        all,
        unassigned: keepOrCut(unassigned, all, 0, start),
        my: keepOrCut(my, all, start, all.length),
      };
    }
    return this.lists;
  }

  /** Other filters may hide or show any conversation. */
  protected override update(): void {
    const filters = this.filters.get();
    if (filters !== this.appliedFilters) {
      this.appliedFilters = filters;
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
    if (one.isMy !== other.isMy) {
      return one.isMy ? 1 : -1;
    }
    if (one.isPinned !== other.isPinned) {
      return one.isPinned ? -1 : 1;
    }
    return one.isMy ? other.time - one.time : one.time - other.time;
  }
}

/** The part of all rows; the former one when it is the same, so that one inbox isn't drawn anew for the other. */
function keepOrCut<Item>(
  former: readonly Item[],
  all: readonly Item[],
  start: number,
  end: number,
): readonly Item[] {
  let same = 0;
  while (start + same < end && all[start + same] === former[same]) {
    same += 1;
  }
  return same === former.length && start + same === end ? former : all.slice(start, end);
}
