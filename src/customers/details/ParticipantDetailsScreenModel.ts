import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { CustomerScreenModel } from '../CustomerScreenModel';

/** What the service says of a company that somebody has deleted: the customer has none any more. */
const NOT_FOUND = 404;

/** All that is known of a customer. */
export class ParticipantDetailsScreenModel extends CustomerScreenModel {
  get isLoading(): boolean {
    return this.customer.extraDataLoadState === LOAD_STATES.LOADING;
  }

  protected override load(): void {
    this.customer.loadCompanyIfNeeded().catch((error) => {
      handleApiError({ error, errorHandled: error.code === NOT_FOUND });
    });
  }

  onEditParticipantClick = (): void =>
    this.navigation.navigate('ParticipantDetailsEdit', { participant: this.customer });
}
