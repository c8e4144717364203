import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { isNotFound } from '../../app/errors/isNotFound';
import { CustomerScreenModel } from '../CustomerScreenModel';

/** All that is known of a customer. */
export class ParticipantDetailsScreenModel extends CustomerScreenModel {
  get isLoading(): boolean {
    return this.customer.extraDataLoadState === LOAD_STATES.LOADING;
  }

  protected override load(): void {
    this.customer.loadCompanyIfNeeded().catch((error) => {
      // Somebody has deleted the company: the customer has none any more.
      handleApiError({ error, errorHandled: isNotFound(error) });
    });
  }

  onEditParticipantClick = (): void =>
    this.navigation.navigate('ParticipantDetailsEdit', { participant: this.customer });
}
