import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { CustomerScreenModel } from '../CustomerScreenModel';

/** All messages between the team and a customer in one read-only view. */
export class MergedConversationsScreenModel extends CustomerScreenModel {
  private isExpanding = false;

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

  /** The list reports its end only once, so a failed page is retried here. */
  onListEndReached = (): void => {
    if (!this.isExpanding) {
      this.isExpanding = true;
      this.loadUntilDone(async () => {
        await this.customer.getMergedMessages(false);
        this.isExpanding = false;
      });
    }
  };
}
