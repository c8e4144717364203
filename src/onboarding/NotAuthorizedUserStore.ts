import { StoreAwareModel } from '../app/stores/StoreAwareModel';

export class NotAuthorizedUserStore extends StoreAwareModel {
  /** Where an open single sign-on leads once its user has signed in. */
  ssoPathToNavigateAfterAuth = '';
}
