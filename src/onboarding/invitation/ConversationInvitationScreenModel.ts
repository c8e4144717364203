import type { Invitation } from 'core-client';
import { createCustomError, handleApiError, isRefusal } from '../../app/errors/apiErrors';
import { isLoading } from '../../app/loadStates';
import { getCoreClient } from '../../app/session/coreClient';
import { LoginStatus } from '../../app/session/LoginStatus';
import { observed } from '../../app/state/model';
import { askBeforeLosingUnsent } from '../../messaging/unsent/askBeforeLosingUnsent';
import { Participant } from '../../people/customers/Participant';
import { guestInvitations } from '../../shell/links/guestInvitations';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import { ConversationInviteFormModel } from './ConversationInviteFormModel';

/** Brings whoever has opened an invitation link into the conversation: as the user they are, or as a guest. */
export class ConversationInvitationScreenModel extends NavigatingScreenModel {
  /** Asks a guest for what is missing. Until it is there, the invitation is still being looked at. */
  @observed accessor form: ConversationInviteFormModel | undefined;
  @observed accessor shouldDisplayInviteConfirmationModal = false;

  private invitation!: Invitation;
  private invitedParticipantDetails: Participant | undefined;
  /** Somebody was here as a guest by this invitation, and an account has been signed in to since. */
  private wasGuestBefore = false;
  /** By which that guest has come into other conversations. */
  private otherTokens: readonly string[] = [];

  protected override onShown(): void {
    this.open().catch(this.giveUp);
  }

  /** Takes the conversation into the account that is signed in. */
  addGuestToConversation = async (): Promise<void> => {
    try {
      await this.join();
    } catch (error) {
      // The question stays, to be answered again.
      handleApiError({ error, errorHandled: true });
      return;
    }
    this.shouldDisplayInviteConfirmationModal = false;
    this.settleGuest();
    this.openList();
  };

  dontAddGuestToConversation = (): void => {
    if (this.wasGuestBefore) {
      // This question came without a link: the guest has left for this account, and stays in it.
      this.hideConfirmationInviteModal();
      return;
    }
    this.shouldDisplayInviteConfirmationModal = false;
    askBeforeLosingUnsent(
      () => void this.logoutUserAndRedirectToInviteForm().catch(this.giveUp),
      this.hideConfirmationInviteModal,
    );
  };

  hideConfirmationInviteModal = (): void => {
    this.shouldDisplayInviteConfirmationModal = false;
    this.forgetGuest();
    this.stores.navigationStore.reset();
  };

  private async open(): Promise<void> {
    const { token = '' } = this.navigation.params;
    const { InviteService } = await getCoreClient();
    const guest = this.stores.userStore.userIsGuest ? undefined : await guestInvitations.read();
    this.wasGuestBefore = guest?.tokens.includes(token) ?? false;
    this.otherTokens = guest?.tokens.filter((other) => this.wasGuestBefore && other !== token) ?? [];
    this.invitation = await this.whileHere(InviteService.getConversationInviteInfo(token));
    const { email, id, loginStatus, userIsGuest } = this.stores.userStore;
    const { invitee_email, invitee_id } = this.invitation;
    const isInvited =
      // An invitation by SMS names no address, and a customer may have several.
      (userIsGuest && id === invitee_id) ||
      email === invitee_email ||
      (this.wasGuestBefore && email.toLowerCase() === guest?.email.toLowerCase());
    if (loginStatus !== LoginStatus.LOGGED_IN) {
      await this.manageIfUserIsNotSignIn();
    } else if (!isInvited) {
      // Also an invitation for a colleague: whoever signs out loses what is half written.
      this.shouldDisplayInviteConfirmationModal = true;
    } else {
      if (this.invitation.invitee_type !== 'USER') {
        await this.join();
      }
      this.settleGuest();
      this.openConversation();
    }
  }

  /** The conversation becomes that of whoever is signed in, with all others that they had as a guest. */
  private async join(): Promise<void> {
    const { InviteService } = await getCoreClient();
    for (const token of this.otherTokens) {
      try {
        const { invite_token } = await this.whileHere(InviteService.getConversationInviteInfo(token));
        await this.whileHere(InviteService.joinToConversationFromInviteLink(invite_token));
      } catch (error) {
        // One that is no longer valid keeps nobody from the rest.
        if (!isRefusal(error)) {
          throw error;
        }
      }
    }
    await this.whileHere(InviteService.joinToConversationFromInviteLink(this.invitation.invite_token));
  }

  private settleGuest(): void {
    this.stores.userStore.userIsGuest ? this.keepGuest() : this.forgetGuest();
  }

  private keepGuest(): void {
    const { token = '' } = this.navigation.params;
    guestInvitations.keep(token, this.stores.userStore.email);
  }

  private forgetGuest(): void {
    if (this.wasGuestBefore) {
      guestInvitations.forget();
    }
  }

  /** The user is the one who is invited. */
  private openConversation(): void {
    const { conversationsStore, navigationStore } = this.stores;
    const conversation = conversationsStore.getConversationById(this.invitation.conversation_id);
    if (conversation) {
      navigationStore.dispatch(
        resetAction(navigateAction('Conversations'), navigateAction('Conversation', { conversation })),
      );
    } else {
      this.openList();
    }
  }

  /** The conversation shows up there as soon as it is loaded. */
  private openList(): void {
    const { conversationsStore, navigationStore } = this.stores;
    const { conversation_id: conversationId } = this.invitation;
    if (conversationId && !this.otherTokens.length) {
      conversationsStore
        .downloadConversationById(conversationId, false)
        .catch((error) => handleApiError({ error, errorHandled: true }));
    } else {
      // A chat with the inviter is in the list alone; one that is being loaded may not have it yet.
      conversationsStore
        .waitUntil(() => !isLoading(conversationsStore.state))
        .then(() => conversationsStore.getConversations())
        .catch(() => {});
    }
    navigationStore.dispatch(resetAction(navigateAction('Conversations', { conversationId })));
  }

  private async logoutUserAndRedirectToInviteForm(): Promise<void> {
    // Nobody is signed out for an invitation that leads nowhere.
    await this.getGuestParticipantInformation();
    await this.whileHere(this.stores.userStore.logout());
    await this.manageIfUserIsNotSignIn();
  }

  private async manageIfUserIsNotSignIn(): Promise<void> {
    const participant = await this.getGuestParticipantInformation();
    const { company_name, invitee_email, invitee_type } = this.invitation;
    if (invitee_type !== 'USER' && participant.hasMail && participant.firstName) {
      await this.whileHere(this.loginGuestWithToken());
      this.stores.navigationStore.reset();
      return;
    }
    this.form = new ConversationInviteFormModel({
      participant,
      companyName: company_name,
      userEmail: invitee_email,
      loginGuestWithToken: this.loginGuestWithToken,
      navigation: this.navigation,
    });
  }

  private async getGuestParticipantInformation(): Promise<Participant> {
    if (!this.invitedParticipantDetails) {
      const { Csg } = await getCoreClient();
      const record = await this.whileHere(Csg.getParticipantDetails(this.invitation.invitee_id));
      this.invitedParticipantDetails = Participant.deserialize(record);
    }
    return this.invitedParticipantDetails;
  }

  private loginGuestWithToken = async (): Promise<void> => {
    const { invitee_id, token } = this.invitation;
    await this.stores.userStore.handleLoginGuestWithUsingToken(token, invitee_id);
    this.keepGuest();
  };

  /** Stale response: another link may have been opened meanwhile, and the work is cancelled. */
  private async whileHere<Result>(work: Promise<Result>): Promise<Result> {
    const result = await work;
    if (!this.navigation.isOnTop) {
      throw createCustomError({ cancelled: true });
    }
    return result;
  }

  private giveUp = (error: unknown): void => {
    if (isRefusal(error)) {
      this.forgetGuest();
    }
    if (this.navigation.isOnTop) {
      handleApiError({ error });
      this.stores.navigationStore.reset();
    }
  };
}
