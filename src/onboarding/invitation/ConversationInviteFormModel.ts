import { handleApiError, isUnanswered } from '../../app/errors/apiErrors';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Participant } from '../../people/customers/Participant';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';

interface Invited {
  /** The invited person, as the company knows them. */
  participant: Participant;
  companyName: string;
  userEmail: string;
  /** They can only come in with their account, so that nobody is there twice. */
  userAlreadyExist: boolean;
  loginGuestWithToken: () => Promise<void>;
  navigation: ScreenNavigation;
}

/** Lets a guest complete who they are and come in, or sign in instead. */
export class ConversationInviteFormModel extends StoreAwareModel {
  @observed accessor participantFirstName = '';
  @observed accessor participantEmail = '';
  @observed accessor emailValid = true;

  private readonly invited: Invited;

  constructor(invited: Invited) {
    super();
    this.invited = invited;
  }

  get companyName(): string {
    return this.invited.companyName;
  }

  get userAlreadyExist(): boolean {
    return this.invited.userAlreadyExist;
  }

  get asksFirstName(): boolean {
    return !this.userAlreadyExist && !this.invited.participant.firstName;
  }

  get asksEmail(): boolean {
    return !this.userAlreadyExist && !this.invited.participant.hasMail;
  }

  onFirstNameChange = (firstName: string): void => {
    this.participantFirstName = firstName;
  };

  onEmailChange = (typed: string): void => {
    this.participantEmail = typed.trim();
  };

  /** Guests are known by their e-mail address, so that nobody comes in without one. */
  handleJoinToConversation = async (): Promise<void> => {
    const saved = await this.saveParticipantData();
    this.emailValid = !saved || saved.hasMail;
    if (saved?.hasMail) {
      try {
        await this.invited.loginGuestWithToken();
        this.stores.navigationStore.reset();
      } catch (error) {
        handleApiError({ error, errorHandled: true });
      }
    }
  };

  redirectUserToSignInPageWithFilledEmail = (): void => {
    const { navigation, participant, userEmail: email } = this.invited;
    const firstName = participant.firstName ?? '';
    const lastName = participant.lastName ?? '';
    navigation.navigate('Login', { guestUserInvitationParams: { email, firstName, lastName } });
  };

  /**
   * Yields the person as the service knows them now, unless it hasn't answered about the address. Another try begins with
   * what was known before this one.
   */
  private async saveParticipantData(): Promise<Participant | undefined> {
    const { participant } = this.invited;
    const completed = participant.cloneForEditProfile();
    if (this.participantFirstName) {
      completed.firstName = this.participantFirstName;
    }
    if (this.participantEmail) {
      completed.addEmail(this.participantEmail);
    }
    try {
      await participant.cloneForEditProfile().saveProfile(completed);
      return completed;
    } catch (error) {
      handleApiError({ error });
      return isUnanswered(error) && this.asksEmail ? undefined : participant;
    }
  }
}
