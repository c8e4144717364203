import { action } from 'mobx';
import { StorePart } from '../../app/stores/StorePart';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { CsgConversationsStore } from '../CsgConversationsStore';
import type { CsgInboxFilters } from '../filters/CsgInboxFilters';

/** Where a conversation is shown, and where it is counted whatever the filters hide. */
export interface RenderStatus {
  my: boolean;
  unassigned: boolean;
  inboxMy: boolean;
  inboxUnassigned: boolean;
}

const NUMBERS = {
  my: 'myConversationsNumber',
  unassigned: 'unassignedConversationsNumber',
  inboxMy: 'inboxMyConversationsNumber',
  inboxUnassigned: 'inboxUnassignedConversationsNumber',
} as const satisfies Record<keyof RenderStatus, keyof CsgConversationsStore>;

const PLACES = Object.keys(NUMBERS) as (keyof RenderStatus)[];
const NOWHERE: RenderStatus = { my: false, unassigned: false, inboxMy: false, inboxUnassigned: false };

/** Tells in which inbox a conversation stands, and how many stand there: not all of them are loaded. */
export class InboxCounters extends StorePart<
  CsgConversationsStore,
  | (typeof NUMBERS)[keyof RenderStatus]
  | 'conversations'
  | 'getConversationById'
  | 'myConversationsFilters'
  | 'unassignedConversationsFilters'
> {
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

  getConversationRenderStatus(conversation: CsgConversation): RenderStatus {
    if (this.store.getConversationById(conversation.id) !== conversation) {
      return NOWHERE;
    }
    const { isClosed, isMy, isUnassigned } = conversation;
    return {
      my: this.shouldRenderMyConversation(conversation),
      unassigned: this.shouldRenderUnassignedConversation(conversation),
      inboxMy: isMy && !isClosed,
      inboxUnassigned: isUnassigned && !isMy && !isClosed,
    };
  }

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

  /**
   * Those that the service counts among the waiting ones, too, though they stand in the user's own inbox: a note names
   * the user there.
   */
  countMentions(): { all: number; wanted: number } {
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

  @action
  resetState(): void {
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
