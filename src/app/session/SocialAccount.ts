/*
 * Turns a provider's profile, as the service sends it, into an account model with a name and a
 * picture to show. `deserialize` maps the fields, then asks the shared images store for a custom
 * avatar if the picture has none yet, so the stores must exist before it is called.
 */
import type { SocialProfile } from 'core-client';
import { StoreAwareModel } from '../stores/StoreAwareModel';

/**
 * Leaves out the getters and what is inherited: `name` and `avatar` have no setter, and assigning
 * them would throw.
 */
type Fields = Partial<Record<keyof Omit<SocialAccount, 'name' | 'avatar' | keyof StoreAwareModel>, string>>;

/** The user's account at a social provider, as connected or as given at sign-up. */
export class SocialAccount extends StoreAwareModel {
  readonly userId?: string;
  /** The provider's name. */
  readonly type?: string;
  readonly email?: string;
  readonly displayName?: string;
  readonly firstName?: string;
  readonly lastName?: string;
  readonly pictureUrl?: string;
  readonly profileUrl?: string;

  constructor(fields: Fields = {}) {
    super();
    Object.assign(this, fields);
  }

  get name(): string | undefined {
    if (this.displayName) {
      return this.displayName;
    }
    // Half a name isn't shown: with a first name but no last name, the email stands in.
    return this.firstName && this.lastName ? `${this.firstName} ${this.lastName}` : this.email;
  }

  get avatar(): string | undefined {
    return this.pictureUrl;
  }

  static deserialize(profile: SocialProfile): SocialAccount {
    const account = new SocialAccount({
      userId: profile.app_id,
      type: profile.app_name,
      email: profile.email,
      displayName: profile.display_name,
      firstName: profile.first_name,
      lastName: profile.last_name,
      pictureUrl: profile.picture_url,
      profileUrl: profile.profile_url,
    });
    const { imagesStore } = StoreAwareModel.stores;
    const { pictureUrl } = account;
    if (pictureUrl && !imagesStore.getAvatar(pictureUrl).url) {
      imagesStore.makeCustomAvatar(pictureUrl);
    }
    return account;
  }
}
