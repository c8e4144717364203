import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { CustomerScreenModel } from '../CustomerScreenModel';

/** What the team and a customer have ever written to each other, in one view to read. */
export class MergedConversationsScreenModel extends CustomerScreenModel {
  private isExpanding = false;

  /** None while it is being loaded. */
  get conversation(): CsgConversation | undefined {
    const { isMergedMessagesLoaded, mergedMessagesConversation: merged } = this.customer;
    // Without an answer nobody knows yet that nothing was said.
    const isKnown = merged?.messages.length || merged?.isExploited;
    return isMergedMessagesLoaded && merged && isKnown ? merged : undefined;
  }

  protected override load(): void {
    this.loadUntilDone(() => this.customer.getMergedMessages(true));
  }

  /** The list asks once for what lies beyond its edge, and then waits for it. */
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
