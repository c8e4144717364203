import { PROFILE_UPLOAD_STATUS } from '../../app/appConstants';
import { intl } from '../../app/language/intl';
import type { Participant } from '../../people/customers/Participant';
import type { SocialNetwork } from '../../people/customers/ParticipantProfile';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { CustomerScreenModel } from '../CustomerScreenModel';
import { participantDetailsMessages } from './texts';

/** The form with a customer's details. It works on a copy until it is saved. */
export class ParticipantDetailsEditScreenModel extends CustomerScreenModel {
  readonly tempParticipant: Participant;
  private readonly original = this.customer;
  /** The details when the form was opened. Race: an earlier change may still be being saved. */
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

  protected override get entered() {
    return this.tempParticipant.serializeDetails();
  }

  get isSaving(): boolean {
    return this.original.uploadProfileStatus === PROFILE_UPLOAD_STATUS.LOADING;
  }

  onSocialUrlChangeText(network: SocialNetwork, text: string): void {
    this.tempParticipant.socialUrls = { ...this.tempParticipant.socialUrls, [network]: text };
  }

  /** Selecting a company changes the copy, too. */
  selectParticipantCompany = (): void => {
    const participant = this.tempParticipant;
    // Android may destroy the form meanwhile. When it is drawn again, it starts with this copy.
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
