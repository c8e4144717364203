/*
 * Holds which conversations an inbox shows, by channel, by group and by open or closed state.
 * Everything is observable and changed through actions, so lists and checkmarks follow by
 * themselves. One instance can take over the values of another, which allows editing a draft apart
 * from the filters in force.
 */
import type { Id } from 'core-client';
import { action, compareShallow, computed } from 'mobx';
import { emptyMap, Model, observed } from '../../app/state/model';
import type { ConversationChannel } from '../../messaging/conversations/conversationChannel';

/** The filters of one inbox. Without any, it shows all open conversations. */
export class CsgInboxFilters extends Model {
  /** Both are used as sets, in the order in which the user has selected them. */
  readonly channels = emptyMap<true>();
  readonly csgIds = emptyMap<true>();
  /** Shows closed conversations instead of open ones. */
  @observed accessor closed = false;

  /**
   * Each change of the map builds a new array; the shallow comparison keeps observers quiet if it
   * has the same channels in the same order.
   */
  @computed({ equals: compareShallow }) get selectedChannels(): ConversationChannel[] {
    return [...this.channels.keys()] as ConversationChannel[];
  }

  @computed({ equals: compareShallow }) get selectedCsgIds(): Id[] {
    return [...this.csgIds.keys()];
  }

  /**
   * Every selected entry counts as one, and so does the closed state: two channels, one group and
   * closed make 4.
   */
  get appliedFiltersNumber(): number {
    return this.channels.size + this.csgIds.size + Number(this.closed);
  }

  isChannelSelected(channel: ConversationChannel): boolean {
    return this.channels.has(channel);
  }

  @action addChannel(channel: ConversationChannel): void {
    this.channels.set(channel, true);
  }

  @action removeChannel(channel: ConversationChannel): void {
    this.channels.delete(channel);
  }

  isCsgSelected(csgId: Id): boolean {
    return this.csgIds.has(csgId);
  }

  @action addCsg(csgId: Id): void {
    this.csgIds.set(csgId, true);
  }

  @action removeCsg(csgId: Id): void {
    this.csgIds.delete(csgId);
  }

  @action applyClosedFilter(): void {
    this.closed = true;
  }

  @action removeClosedFilter(): void {
    this.closed = false;
  }

  /**
   * Copies the entries into its own maps, so the two instances stay independent afterwards. As one
   * action, observers see all three changes together.
   */
  @action applyFilters({ closed, channels, csgIds }: CsgInboxFilters): void {
    this.closed = closed;
    this.channels.replace(channels);
    this.csgIds.replace(csgIds);
  }

  @action clear(): void {
    this.closed = false;
    this.channels.clear();
    this.csgIds.clear();
  }
}
