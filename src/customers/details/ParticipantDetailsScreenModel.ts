import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { isNotFound } from '../../app/errors/isNotFound';
import { CustomerScreenModel } from '../CustomerScreenModel';

/** A customer's details. */
export class ParticipantDetailsScreenModel extends CustomerScreenModel {
  get isLoading(): boolean {
    return this.customer.extraDataLoadState === LOAD_STATES.LOADING;
  }

  protected override load(): void {
    this.customer.loadCompanyIfNeeded().catch((error) => {
      // A colleague has deleted the company, so the customer has none any more.
      handleApiError({ error, errorHandled: isNotFound(error) });
    });
  }

  onEditParticipantClick = (): void =>
    this.navigation.navigate('ParticipantDetailsEdit', { participant: this.customer });
}
