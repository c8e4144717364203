/*
 * Loads a customer's details and then their past conversations when the screen is shown, and turns
 * presses on its rows into navigation. The conversation comes from the navigation and the customer
 * from the conversation, both read anew at each use, so no outdated object is kept here.
 */
import { LOAD_STATES } from '../../app/appConstants';
import { reportingOnce } from '../../app/errors/reportingOnce';
import { observed } from '../../app/state/model';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { Participant } from '../../people/customers/Participant';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

/** The customer of a conversation, with links to the other screens about them. */
export class ParticipantInfoScreenModel extends NavigatingScreenModel<'csgConversation'> {
  /**
   * Covers the details alone. It turns false before the past conversations are requested, so the
   * screen need not wait for their number.
   */
  @observed accessor isLoading = true;

  get conversation(): CsgConversation {
    return this.navigation.original('csgConversation');
  }

  get customer(): Participant | undefined {
    return this.conversation.participant;
  }

  /** Empty until it is loaded. */
  get conversationsNumber(): string {
    // A loaded count of zero gives "0", so an empty text means "not known yet" and not "none".
    const { customer } = this;
    return customer?.conversationsLoadState === LOAD_STATES.LOADED ? `${customer.conversationsNumber}` : '';
  }

  protected override onShown(): void {
    const { participantsStore } = this.stores;
    // Kept outside the callback below: if that runs again because the conversations failed, the
    // details are not requested a second time.
    let areDetailsLoaded = false;
    const loadDetails = reportingOnce(async () => {
      await participantsStore.getParticpantDetails(this.conversation.participantId!);
      areDetailsLoaded = true;
    });
    // The customer is looked up when this runs, not when it is defined. Without one there is
    // nothing to request.
    const loadConversations = reportingOnce(
      async () => this.customer && participantsStore.getParticipantConversations(this.customer),
    );
    this.loadUntilDone(async () => {
      try {
        if (!areDetailsLoaded) {
          await loadDetails();
        }
      } finally {
        // Also reached when the details fail, so that a customer who is already known is shown
        // anyway.
        this.isLoading = false;
        // After the details, since loading those can replace the customer's object.
        await loadConversations();
      }
    });
  }

  onProfileClick = (): void => this.openOfCustomer('ParticipantDetails');

  onEventsClick = (): void => this.openOfCustomer('ParticipantEvents');

  onPastConversationsClick = (): void => this.openOfCustomer('ParticipantConversations');

  private openOfCustomer(
    routeName: 'ParticipantDetails' | 'ParticipantEvents' | 'ParticipantConversations',
  ): void {
    const { customer: participant } = this;
    if (participant) {
      this.navigation.navigate(routeName, { participant });
    }
  }

  /**
   * Needs the conversation and not the customer, so unlike the links above it works without one.
   */
  onInternalNotesClick = (): void =>
    this.navigation.navigate('SubConversations', { csgConversation: this.conversation });
}
