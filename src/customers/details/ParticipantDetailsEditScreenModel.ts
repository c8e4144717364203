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

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    const { routes } = this.stores.navigationStore.navigationState;
    const above = routes[routes.findIndex(({ key }) => key === navigation.key) + 1];
    // The system may draw the form anew while a company is chosen for its copy.
    this.tempParticipant = above?.params?.participant ?? this.customer.cloneForEditProfile();
    if (!this.tempParticipant.emails.length) {
      this.tempParticipant.addEmail('');
    }
    if (!this.tempParticipant.phones.length) {
      this.tempParticipant.addPhone('');
    }
  }

  get isSaving(): boolean {
    return this.customer.uploadProfileStatus === PROFILE_UPLOAD_STATUS.LOADING;
  }

  onSocialUrlChangeText(network: SocialNetwork, text: string): void {
    this.tempParticipant.socialUrls = { ...this.tempParticipant.socialUrls, [network]: text };
  }

  /** The company that is chosen there belongs to the copy, too. */
  selectParticipantCompany = (): void =>
    this.navigation.navigate('ParticipantCompanies', { participant: this.tempParticipant });

  onSaveParticipantDetailsClick = async (): Promise<void> => {
    if (this.isSaving) {
      return;
    }
    await this.saveAndLeave(
      () => this.customer.saveProfile(this.tempParticipant),
      intl.formatMessage(participantDetailsMessages.errorSaveParticipantData),
    );
  };
}
