import { action } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { isLoading } from '../../app/loadStates';
import { StorePart } from '../../app/stores/StorePart';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { liveEvents } from '../../messaging/stores/liveEvents';
import type { CsgConversationsStore } from '../CsgConversationsStore';
import type { CsgInboxFilters } from '../filters/CsgInboxFilters';

/** Where a conversation is shown, and where it is counted whatever the filters hide. */
interface RenderStatus {
  unassigned: boolean;
  inboxMy: boolean;
  inboxUnassigned: boolean;
}

const NUMBERS = {
  unassigned: 'unassignedConversationsNumber',
  inboxMy: 'inboxMyConversationsNumber',
  inboxUnassigned: 'inboxUnassignedConversationsNumber',
} as const satisfies Record<keyof RenderStatus, keyof CsgConversationsStore>;

const PLACES = Object.keys(NUMBERS) as (keyof RenderStatus)[];
const NOWHERE: RenderStatus = { unassigned: false, inboxMy: false, inboxUnassigned: false };

/** Many may be taken at once. */
const RECOUNT_DELAY_MS = 2000;
/** By then the service has ended an offer that has run out here. */
const OFFER_END_DELAY_MS = 4000;

/**
 * Tells in which inbox a conversation stands, and how many stand there. The user's own are all here, so they count
 * themselves; but filters keep some away. Of those that wait only the first pages are here. What isn't here is counted by
 * the service with each page, and what happens from then on is followed. When nobody knows whether the last count had a
 * change already, the service counts again.
 */
export class InboxCounters extends StorePart<
  CsgConversationsStore,
  | (typeof NUMBERS)[keyof RenderStatus]
  | 'conversations'
  | 'downloads'
  | 'getConversationById'
  | 'myConversationsFilters'
  | 'renderedMyConversations'
  | 'renderedUnassignedConversations'
  | 'unassignedConversationsFilters'
  | 'unassignedConversationsNumberState'
  | 'unassignedConversationsState'
> {
  /** How often the service has counted those that wait: what was there before is in it. */
  countNumber = 0;
  private recount: ReturnType<typeof setTimeout> | undefined;

  // Where it stands

  shouldFilterConversation({ channel, csgId, isClosed, isMy }: CsgConversation): boolean {
    const { myConversationsFilters, unassignedConversationsFilters } = this.store;
    const filters = isMy ? myConversationsFilters : unassignedConversationsFilters;
    // The filter for closed conversations exists only in the user's own inbox.
    return isClosed !== (isMy && filters.closed) || !isWanted({ channel, csgId }, filters);
  }

  shouldRenderMyConversation(conversation: CsgConversation): boolean {
    const { isMy, lastMessage, manuallyDownloaded } = conversation;
    return !manuallyDownloaded && isMy && !!lastMessage && !this.shouldFilterConversation(conversation);
  }

  shouldRenderUnassignedConversation(conversation: CsgConversation): boolean {
    const { firstMessage, isMy, isUnassigned, manuallyDownloaded } = conversation;
    return (
      !manuallyDownloaded &&
      isUnassigned &&
      !isMy &&
      !!firstMessage &&
      !this.shouldFilterConversation(conversation)
    );
  }

  private getConversationRenderStatus(conversation: CsgConversation): RenderStatus {
    if (this.store.getConversationById(conversation.id) !== conversation) {
      return NOWHERE;
    }
    const { isClosed, isMy, isUnassigned } = conversation;
    return {
      unassigned: this.shouldRenderUnassignedConversation(conversation),
      inboxMy: isMy && !isClosed,
      inboxUnassigned: isUnassigned && !isMy && !isClosed,
    };
  }

  // What happens

  /** Carries out what brings a conversation into an inbox or takes it out, and counts it there. */
  @action
  follow(conversation: CsgConversation, change: () => void): void {
    const before = this.getConversationRenderStatus(conversation);
    // A change may be made of others, which are counted with it.
    this.keep(change);
    const now = this.getConversationRenderStatus(conversation);
    for (const place of PLACES) {
      this.store[NUMBERS[place]] += Number(now[place]) - Number(before[place]);
    }
  }

  /** The same for what the service's own count has in it already. */
  @action
  keep(change: () => void): void {
    const numbers = PLACES.map((place) => this.store[NUMBERS[place]]);
    change();
    PLACES.forEach((place, index) => {
      this.store[NUMBERS[place]] = numbers[index]!;
    });
  }

  // What the service counts

  /** Those that wait were counted with a page of them; `whole` is their number without filters. */
  @action
  takeCountOfWaiting(count: number, whole = count): void {
    // Race: events that came before the answer are part of its count, and must not change it again.
    liveEvents.applyWaiting();
    const { all, wanted } = this.countMentions();
    this.store.unassignedConversationsNumber = count - wanted;
    this.store.inboxUnassignedConversationsNumber = whole - all;
    this.store.unassignedConversationsNumberState = LOAD_STATES.LOADED;
    this.countNumber += 1;
  }

  /** The user's own have come. `whole` is their number without filters, which keep some away. */
  @action
  takeCountOfMine(whole?: number): void {
    liveEvents.applyWaiting();
    this.store.inboxMyConversationsNumber = whole ?? this.store.renderedMyConversations.length;
  }

  /**
   * Those that the service counts among the waiting ones, too, though they stand in the user's own inbox: a note names
   * the user there.
   */
  private countMentions(): { all: number; wanted: number } {
    const mentions = [...this.store.conversations.values()].filter(
      ({ isClosed, isMy, isUnassigned }) => isMy && isUnassigned && !isClosed,
    );
    const wanted = mentions.filter((one) => isWanted(one, this.store.unassignedConversationsFilters));
    return { all: mentions.length, wanted: wanted.length };
  }

  /** Carries out what brings or takes some of these, which the last count of the waiting ones has had in it. */
  @action
  leaveOutMentions(change: () => void): void {
    const before = this.countMentions();
    change();
    const now = this.countMentions();
    this.store.inboxUnassignedConversationsNumber += before.all - now.all;
    this.store.unassignedConversationsNumber += before.wanted - now.wanted;
  }

  /** A conversation has changed hands, and nobody knows whether the last count had it: the service counts again. */
  recountLater(delay = RECOUNT_DELAY_MS): void {
    const { renderedUnassignedConversations, unassignedConversationsNumber, unassignedConversationsState } =
      this.store;
    const { myConversationsFilters, unassignedConversationsFilters } = this.store;
    const areAllHere =
      !myConversationsFilters.appliedFiltersNumber &&
      !unassignedConversationsFilters.appliedFiltersNumber &&
      !isLoading(unassignedConversationsState) &&
      renderedUnassignedConversations.length === unassignedConversationsNumber;
    if (!areAllHere) {
      this.recount ??= setTimeout(() => {
        this.recount = undefined;
        this.store.downloads.countAgain().catch(() => {});
      }, delay);
    }
  }

  /** Race: until the service has ended an offer that has run out here, its count lacks the conversation. */
  recountAfterOffer(): void {
    this.stopRecount();
    this.recountLater(OFFER_END_DELAY_MS);
  }

  private stopRecount(): void {
    clearTimeout(this.recount);
    this.recount = undefined;
  }

  @action
  resetState(): void {
    this.stopRecount();
    for (const place of PLACES) {
      this.store[NUMBERS[place]] = 0;
    }
  }
}

function isWanted(
  { channel, csgId }: Pick<CsgConversation, 'channel' | 'csgId'>,
  filters: CsgInboxFilters,
): boolean {
  return (
    (!filters.channels.size || filters.isChannelSelected(channel ?? 'chat')) &&
    (!filters.csgIds.size || filters.isCsgSelected(csgId ?? ''))
  );
}
