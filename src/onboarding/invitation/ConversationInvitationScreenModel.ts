import type { Invitation } from 'core-client';
import { createCustomError, handleApiError } from '../../app/errors/apiErrors';
import { isLoading } from '../../app/loadStates';
import { getCoreClient } from '../../app/session/coreClient';
import { LoginStatus } from '../../app/session/LoginStatus';
import { observed } from '../../app/state/model';
import { askBeforeLosingUnsent } from '../../messaging/unsent/askBeforeLosingUnsent';
import { Participant } from '../../people/customers/Participant';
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
    this.openList();
  };

  dontAddGuestToConversation = (): void => {
    this.shouldDisplayInviteConfirmationModal = false;
    askBeforeLosingUnsent(
      () => void this.logoutUserAndRedirectToInviteForm().catch(this.giveUp),
      this.hideConfirmationInviteModal,
    );
  };

  hideConfirmationInviteModal = (): void => {
    this.shouldDisplayInviteConfirmationModal = false;
    this.stores.navigationStore.reset();
  };

  private async open(): Promise<void> {
    const { token = '' } = this.navigation.params;
    const { InviteService } = await getCoreClient();
    this.invitation = await this.whileHere(InviteService.getConversationInviteInfo(token));
    const { email, loginStatus } = this.stores.userStore;
    if (loginStatus !== LoginStatus.LOGGED_IN) {
      await this.manageIfUserIsNotSignIn();
    } else if (email !== this.invitation.invitee_email) {
      // Also an invitation for a colleague: whoever signs out loses what is half written.
      this.shouldDisplayInviteConfirmationModal = true;
    } else {
      if (this.invitation.invitee_type !== 'USER') {
        await this.join();
      }
      this.openConversation();
    }
  }

  /** The conversation becomes that of whoever is signed in. */
  private async join(): Promise<void> {
    const { InviteService } = await getCoreClient();
    await this.whileHere(InviteService.joinToConversationFromInviteLink(this.invitation.invite_token));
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
    if (conversationId) {
      conversationsStore
        .downloadConversationById(conversationId, false)
        .catch((error) => handleApiError({ error, errorHandled: true }));
    } else {
      // A chat with the inviter, which is in the list alone; one that is being loaded may not have it yet.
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

  private loginGuestWithToken = (): Promise<void> => {
    const { invitee_id, token } = this.invitation;
    return this.stores.userStore.handleLoginGuestWithUsingToken(token, invitee_id);
  };

  /** Another link may be opened while this one waits for an answer, which then changes nothing any more. */
  private async whileHere<Result>(work: Promise<Result>): Promise<Result> {
    const result = await work;
    if (!this.navigation.isOnTop) {
      throw createCustomError({ cancelled: true });
    }
    return result;
  }

  private giveUp = (error: unknown): void => {
    if (this.navigation.isOnTop) {
      handleApiError({ error });
      this.stores.navigationStore.reset();
    }
  };
}
