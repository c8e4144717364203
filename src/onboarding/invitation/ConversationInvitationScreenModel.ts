import type { Failure, Invitation } from 'core-client';
import { SESSION_REFUSED } from 'core-client/wire';
import { createCustomError, handleApiError, isUnanswered } from '../../app/errors/apiErrors';
import { isLoading } from '../../app/loadStates';
import { getCoreClient } from '../../app/session/coreClient';
import { LoginStatus } from '../../app/session/LoginStatus';
import { observed } from '../../app/state/model';
import { askBeforeLosingUnsent } from '../../messaging/unsent/askBeforeLosingUnsent';
import { Participant } from '../../people/customers/Participant';
import { guestInvitation } from '../../people/user/guestInvitation';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { fromOutsideAction, navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import { ConversationInviteFormModel } from './ConversationInviteFormModel';

const RETRY_MS = 3000;

/** Brings whoever has opened an invitation link into the conversation: as the user they are, or as a guest. */
export class ConversationInvitationScreenModel extends NavigatingScreenModel {
  /** Asks a guest for what is missing. Until it is there, the invitation is still being looked at. */
  @observed accessor form: ConversationInviteFormModel | undefined;
  @observed accessor shouldDisplayInviteConfirmationModal = false;

  private invitation!: Invitation;
  private invitedParticipantDetails: Participant | undefined;
  /** For the service. */
  private isWaiting = false;

  protected override onShown(): void {
    this.open().catch(this.giveUp);
  }

  /** Takes the conversation into the account that is signed in, with all others that the invited person has. */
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
    this.stores.navigationStore.leaveLink();
  };

  private async open(): Promise<void> {
    const { conversationsStore, userStore } = this.stores;
    const { token = '' } = this.navigation.params;
    const { InviteService } = await getCoreClient();
    this.invitation = await this.whileHere(InviteService.getConversationInviteInfo(token));
    // Race: a session that is just found to have expired opens the invitation anew.
    await this.whileHere(userStore.inTurn(async () => {}));
    const { email, id, loginStatus, userIsGuest } = userStore;
    const { conversation_id, invitee_email, invitee_id, invitee_type } = this.invitation;
    // An invitation by SMS names no address, and a customer may have several.
    const isInvited = (userIsGuest && id === invitee_id) || email === invitee_email;
    if (loginStatus !== LoginStatus.LOGGED_IN) {
      await this.manageIfUserIsNotSignIn();
    } else if (isInvited && invitee_type !== 'USER') {
      await this.join();
      this.openConversation();
    } else if (isInvited || conversationsStore.getConversationById(conversation_id)) {
      this.openConversation();
    } else {
      // Also an invitation for a colleague: whoever signs out loses what is half written.
      this.shouldDisplayInviteConfirmationModal = true;
    }
  }

  private async join(): Promise<void> {
    const { InviteService } = await getCoreClient();
    try {
      await this.whileHere(InviteService.joinToConversationFromInviteLink(this.invitation.invite_token));
    } catch (error) {
      // An expired session opens the invitation anew.
      throw (error as Failure).code === SESSION_REFUSED ? createCustomError({ cancelled: true }) : error;
    }
  }

  /** The user is the one who is invited, or is in the conversation already. */
  private openConversation(): void {
    const { conversationsStore, navigationStore } = this.stores;
    const conversation = conversationsStore.getConversationById(this.invitation.conversation_id);
    if (conversation) {
      navigationStore.dispatch(
        fromOutsideAction(navigateAction('Conversations'), navigateAction('Conversation', { conversation })),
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
      // A chat with the inviter is in the list alone; one that is being loaded may not have it yet.
      conversationsStore
        .waitUntil(() => !isLoading(conversationsStore.state))
        .then(() => conversationsStore.getConversations())
        .catch(() => {});
    }
    if (this.navigation.params.cameFromOutside) {
      this.goBack();
    } else {
      navigationStore.dispatch(resetAction(navigateAction('Conversations', { conversationId })));
    }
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
    const { guestUserInvitationParams: expired } = this.navigation.params;
    if (invitee_type !== 'USER' && !expired && participant.hasMail && participant.firstName) {
      await this.whileHere(this.loginGuestWithToken());
      this.stores.navigationStore.reset();
      return;
    }
    this.form = new ConversationInviteFormModel({
      participant,
      companyName: company_name,
      userEmail: expired?.email ?? invitee_email,
      // Without an address, somebody else's account has come in, and nobody knows who this is.
      userAlreadyExist: !!expired || (invitee_type === 'USER' && !!invitee_email),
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
    const { invite_token, invitee_id, token } = this.invitation;
    await this.stores.userStore.handleLoginGuestWithUsingToken(token, invitee_id);
    guestInvitation.keep(invite_token);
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
    if (!this.navigation.isOnTop) {
      return;
    }
    if (isUnanswered(error)) {
      // Retry: the user is told once, and can leave.
      handleApiError({ error, errorHandled: this.isWaiting });
      this.isWaiting = true;
      const timer = setTimeout(() => this.onShown(), RETRY_MS);
      this.untilGone(() => clearTimeout(timer));
    } else if (!handleApiError({ error })) {
      this.stores.navigationStore.leaveLink();
    }
  };
}
