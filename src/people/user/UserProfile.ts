import type { Id, Provider } from 'core-client';
import { runInAction } from 'mobx';
import { AVATAR_UPLOAD_STATUS, PROFILE_UPLOAD_STATUS } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { mergeChanges } from '../../app/records/mergeChanges';
import { readRecords } from '../../app/records/readRecords';
import { getCoreClient } from '../../app/session/coreClient';
import { SocialAccount } from '../../app/session/SocialAccount';
import { StorePart } from '../../app/stores/StorePart';
import { UserPhone } from '../phones/UserPhone';
import { Person } from '../team/Person';
import { phoneChanges } from './phoneChanges';
import type { UserStore } from './UserStore';

const AVATAR_SIZE = '192x192';

interface Profile {
  readonly email: string;
  readonly position: string;
  readonly phones: readonly UserPhone[];
}

/** The user's profile, and the ways to sign in. */
export class UserProfile extends StorePart<
  UserStore,
  'ask' | 'email' | 'id' | 'phones' | 'position' | 'save' | 'uploadAvatarStatus' | 'uploadProfileStatus'
> {
  /**
   * Saves what a form holds. The service takes the profile only whole. Race: the user may have edited it on another
   * device meanwhile, so only what differs from `original`, with which the form was filled, is changed in the latest
   * record.
   */
  async saveUserProfile(profile: Profile, original: Profile = this.store): Promise<void> {
    this.store.uploadProfileStatus = PROFILE_UPLOAD_STATUS.LOADING;
    try {
      const before = recordOf(original);
      const user = await this.store.save(({ User }) => User.getUserData(['phones']));
      const phones = Person.deserializePhones(user.phones);
      const latest = { email: user.email ?? '', position: user.title ?? '', phones };
      const merged = mergeChanges(before, recordOf(profile), recordOf(latest));
      const { email, position } = merged;
      const edited = readRecords(Object.values(merged.phones), UserPhone.deserialize);
      const answer = await this.store.save(({ User }) =>
        User.updateUserData({ email, title: position, phones: phoneChanges(phones, edited) }, this.store.id!),
      );
      runInAction(() => {
        this.store.email = email;
        this.store.position = position;
        this.store.phones = Person.deserializePhones(answer.phones);
        this.store.uploadProfileStatus = PROFILE_UPLOAD_STATUS.PENDING;
      });
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        this.store.uploadProfileStatus = PROFILE_UPLOAD_STATUS.PENDING;
      }
      throw error;
    }
  }

  /** `form`: the picture as its part "file". */
  uploadAvatar(form: FormData): Promise<void> {
    return this.changeAvatar(async () => {
      const { resolutions } = await this.store.ask(({ User }) => User.setAvatar(form));
      // Cache busting: the new picture has the address of the former one.
      return `${resolutions[AVATAR_SIZE]}?${Date.now()}`;
    });
  }

  deleteAvatar(): Promise<void> {
    return this.changeAvatar(async () => {
      await this.store.ask(({ User }) => User.deleteAvatar());
      return null;
    });
  }

  /** Yields "ok", in upper or lower case, when the password was changed. */
  async updatePassword(oldPassword: string, newPassword: string): Promise<string | undefined> {
    const answer = await this.store.ask(({ User }) =>
      User.updateUserData({ password: newPassword, old_password: oldPassword }, this.store.id!),
    );
    return answer.password_status;
  }

  async getSocialAccounts(): Promise<SocialAccount[]> {
    const connections = await this.store.ask(({ Auth }) => Auth.getSocialConnections());
    return connections.map(({ profile }) => SocialAccount.deserialize(profile));
  }

  async connectSocialAccount(type: Provider, accessToken: string, userId: Id): Promise<SocialAccount> {
    const { profile } = await this.store.ask(({ Auth }) =>
      Auth.connectSocialAccount(type, accessToken, userId),
    );
    return SocialAccount.deserialize(profile);
  }

  disconnectSocialAccount(type: string): Promise<unknown> {
    return this.store.ask(({ Auth }) => Auth.disconnectSocialAccount(type));
  }

  /** Whether the address belongs to a user of the service; undefined when that can't be told. Never fails. */
  async isKalvoraUser(email: string): Promise<boolean | undefined> {
    try {
      const { User } = await getCoreClient();
      return (await User.isKalvoraUser(email)).valid;
    } catch {
      return undefined;
    }
  }

  /** `change` yields the new picture's address, or none. */
  private async changeAvatar(change: () => Promise<string | null>): Promise<void> {
    this.store.uploadAvatarStatus = AVATAR_UPLOAD_STATUS.LOADING;
    try {
      this.stores.imagesStore.replaceAvatar(this.store.id!, await change());
      this.store.uploadAvatarStatus = AVATAR_UPLOAD_STATUS.PENDING;
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        this.store.uploadAvatarStatus = AVATAR_UPLOAD_STATUS.PENDING;
      }
      throw error;
    }
  }

  resetState(): void {}
}

function recordOf({ email, position, phones }: Profile) {
  return {
    email,
    position,
    phones: Object.fromEntries(phones.map((phone) => [phone.id, phone.serialize()])),
  };
}
