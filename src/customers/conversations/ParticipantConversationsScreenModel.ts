import { reaction, when } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { Participant } from '../../people/customers/Participant';
import { CustomerScreenModel } from '../CustomerScreenModel';

const { LOADED, LOADING, LOADING_MORE } = LOAD_STATES;

/** All of a customer's conversations with the team, also those that are over. */
export class ParticipantConversationsScreenModel extends CustomerScreenModel {
  private isExpanding = false;

  /** None while they are being loaded. */
  get conversations(): CsgConversation[] | undefined {
    const { conversationsLoadState, renderedConversations } = this.customer;
    const isLoaded = conversationsLoadState === LOADED || conversationsLoadState === LOADING_MORE;
    return isLoaded ? renderedConversations : undefined;
  }

  protected override onShown(): void {
    // Another screen may load the customer anew, and that one has none yet.
    this.untilGone(
      reaction(
        () => this.customer,
        (customer) => this.loadUntilDone(() => this.load(customer)),
        { fireImmediately: true },
      ),
    );
  }

  private async load(customer: Participant): Promise<void> {
    const isLoading = () => customer.conversationsLoadState === LOADING;
    if (isLoading()) {
      // The screen from which the user comes has asked for them.
      await when(() => !isLoading());
      if (this.conversations) {
        return;
      }
    }
    await this.stores.participantsStore.getParticipantConversations(customer);
  }

  onEndReached = async (): Promise<void> => {
    if (this.conversations?.length && !this.isExpanding) {
      this.isExpanding = true;
      await this.stores.participantsStore.expandConversations(this.customer);
      this.isExpanding = false;
    }
  };

  onViewAllClick = (): void =>
    this.navigation.navigate('ParticipantMergedConversations', { participant: this.customer });
}
