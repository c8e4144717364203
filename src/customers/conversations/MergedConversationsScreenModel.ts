import { PageLoader } from '../../app/PageLoader';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { CustomerScreenModel } from '../CustomerScreenModel';

/** All messages between the team and a customer in one read-only view. */
export class MergedConversationsScreenModel extends CustomerScreenModel {
  private readonly older = new PageLoader({
    getRows: () => this.conversation?.messages ?? [],
    isComplete: () => !!this.conversation?.isExploited,
    isReady: () => !!this.conversation,
    loadNext: () => this.customer.getMergedMessages(false),
  });
  readonly onListEndReached = this.older.onEndReached;

  /** Undefined while it is being loaded. */
  get conversation(): CsgConversation | undefined {
    const { isMergedMessagesLoaded, mergedMessagesConversation: merged } = this.customer;
    // No messages, but not all loaded either: the request has failed.
    const isKnown = merged?.messages.length || merged?.isExploited;
    return isMergedMessagesLoaded && merged && isKnown ? merged : undefined;
  }

  protected override load(): void {
    this.loadUntilDone(() => this.customer.getMergedMessages(true));
  }

  protected override onShown(): void {
    super.onShown();
    this.untilGone(this.older.show());
  }
}
