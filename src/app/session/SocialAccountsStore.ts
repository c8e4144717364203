import { EVENTS } from 'core-client';
import { emptyMap } from '../state/model';
import { StoreAwareModel } from '../stores/StoreAwareModel';
import { getCoreClient } from './coreClient';
import type { SocialAccount } from './SocialAccount';

/** The social accounts that the user has connected, by provider. */
export class SocialAccountsStore extends StoreAwareModel {
  readonly accounts = emptyMap<SocialAccount>();

  constructor() {
    super();
    getCoreClient().then(({ Events }) => Events.on(EVENTS.LOGOUT, () => this.resetState()));
  }

  resetState(): void {
    this.accounts.clear();
  }
}
