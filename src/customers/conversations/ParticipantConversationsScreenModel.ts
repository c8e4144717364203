/*
 * Loads a customer's conversations, first the latest and then page by page as the list is
 * scrolled. The customer object holds the conversations and their load state, so screens for the
 * same customer share them, and this model mostly derives its answers from there.
 */
import { when } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { PageLoader } from '../../app/PageLoader';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { Participant } from '../../people/customers/Participant';
import { CustomerScreenModel } from '../CustomerScreenModel';

/** All of a customer's conversations with the team, also the closed ones. */
export class ParticipantConversationsScreenModel extends CustomerScreenModel {
  private readonly pages = new PageLoader({
    getRows: () => this.conversations ?? [],
    // With 3 of 4 conversations present another page is wanted, with 4 of 4 it is not. The
    // comparison also ends paging if more are present than the number says.
    isComplete: () => this.customer.conversations.size >= this.customer.conversationsNumber,
    isReady: () => !!this.conversations,
    loadNext: async () => (await this.stores.participantsStore.expandConversations(this.customer)).length > 0,
  });
  /**
   * Has to stay below pages, because fields are initialized in order.
   */
  readonly onEndReached = this.pages.onEndReached;

  /** Undefined while they are being loaded. */
  get conversations(): CsgConversation[] | undefined {
    const { conversationsLoadState, renderedConversations } = this.customer;
    return conversationsLoadState === LOAD_STATES.LOADED ? renderedConversations : undefined;
  }

  protected override onShown(): void {
    super.onShown();
    this.untilGone(this.pages.show());
  }

  protected override load(): void {
    // The customer is read once, so that repeated attempts load the same one.
    const { customer } = this;
    this.loadUntilDone(() => this.loadLatest(customer));
  }

  private async loadLatest(customer: Participant): Promise<void> {
    // A function, since "when" has to read the state again after each change.
    const isLoading = () => customer.conversationsLoadState === LOAD_STATES.LOADING;
    if (isLoading()) {
      // Duplicate: the previous screen is already loading them.
      await when(() => !isLoading());
      // The other screen's load may have failed, and then this one makes its own request.
      if (this.conversations) {
        return;
      }
    }
    await this.stores.participantsStore.getParticipantConversations(customer);
  }

  onViewAllClick = (): void =>
    this.navigation.navigate('ParticipantMergedConversations', { participant: this.customer });
}
