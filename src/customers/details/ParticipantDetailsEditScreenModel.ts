import { PROFILE_UPLOAD_STATUS } from '../../app/appConstants';
import { intl } from '../../app/language/intl';
import type { Participant } from '../../people/customers/Participant';
import type { SocialNetwork } from '../../people/customers/ParticipantProfile';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { CustomerScreenModel } from '../CustomerScreenModel';
import { participantDetailsMessages } from './texts';

/** A customer's details on a form, which works on a copy until it is saved. */
export class ParticipantDetailsEditScreenModel extends CustomerScreenModel {
  readonly tempParticipant: Participant;
  private readonly original = this.customer;
  /** As the form has found them: an earlier change may still be on its way. */
  private readonly originalDetails = this.original.serializeDetails();

  constructor(navigation: ScreenNavigation<'participant'>) {
    super(navigation);
    this.tempParticipant = navigation.params.participant.cloneForEditProfile();
    if (!this.tempParticipant.emails.length) {
      this.tempParticipant.addEmail('');
    }
    if (!this.tempParticipant.phones.length) {
      this.tempParticipant.addPhone('');
    }
  }

  get isSaving(): boolean {
    return this.original.uploadProfileStatus === PROFILE_UPLOAD_STATUS.LOADING;
  }

  onSocialUrlChangeText(network: SocialNetwork, text: string): void {
    this.tempParticipant.socialUrls = { ...this.tempParticipant.socialUrls, [network]: text };
  }

  /** The company that is chosen there belongs to the copy, too. */
  selectParticipantCompany = (): void => {
    const participant = this.tempParticipant;
    // The system may take the form down meanwhile: drawn anew, it goes on from here.
    this.navigation.setParams({ participant });
    this.navigation.navigate('ParticipantCompanies', { participant });
  };

  onSaveParticipantDetailsClick = async (): Promise<void> => {
    if (this.isSaving) {
      return;
    }
    await this.saveAndLeave(
      () => this.original.saveProfile(this.tempParticipant, this.originalDetails),
      intl.formatMessage(participantDetailsMessages.errorSaveParticipantData),
    );
  };
}
