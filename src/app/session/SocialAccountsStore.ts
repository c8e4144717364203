import { emptyMap } from '../state/model';
import { Store } from '../stores/Store';
import type { SocialAccount } from './SocialAccount';

/** The social accounts that the user has connected, by provider. */
export class SocialAccountsStore extends Store {
  readonly accounts = emptyMap<SocialAccount>();

  resetState(): void {
    this.accounts.clear();
  }
}
