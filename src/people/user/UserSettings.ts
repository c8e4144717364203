/*
 * Sends the signed-in user's own changes to the service and copies the outcome into the state
 * inherited from `UserData`. A request usually goes through `ask`, whose callback picks the part
 * of the client it needs. Profile, avatar and notification loading also keep a status field, set
 * to LOADING before the request and moved on afterwards, and they rethrow a failure to the caller
 * after `handleApiError` has seen it. The notification switch and the address check call the
 * client directly, because they turn a failure into a value or a rollback.
 */
import type { Id, Location, Provider } from 'core-client';
import { runInAction } from 'mobx';
import { AVATAR_UPLOAD_STATUS, LOAD_STATES, PROFILE_UPLOAD_STATUS } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { getCoreClient } from '../../app/session/coreClient';
import { SocialAccount } from '../../app/session/SocialAccount';
import type { UserPhone } from '../phones/UserPhone';
import { Person } from '../team/Person';
import { CallSettings } from './CallSettings';
import { phoneChanges } from './phoneChanges';
import { UserData } from './UserData';

/**
 * Has to be spelled like a key of `resolutions` in the answer to `setAvatar`; with a key that
 * isn't there, the address would begin with the text "undefined".
 */
const AVATAR_SIZE = '192x192';

/** What the user's own profile and settings screens change. */
export abstract class UserSettings extends UserData {
  /**
   * Email, position and phones change here only once the service has answered, so after a failure
   * the former values are still in place.
   */
  async saveUserProfile(profile: {
    email: string;
    position: string;
    phones: readonly UserPhone[];
  }): Promise<void> {
    const { email, position } = profile;
    this.uploadProfileStatus = PROFILE_UPLOAD_STATUS.LOADING;
    try {
      // `phoneChanges` compares the former list with the edited one, so `this.phones` must not be
      // overwritten before this request is built.
      const answer = await this.ask(({ User }) =>
        User.updateUserData(
          { email, title: position, phones: phoneChanges(this.phones, profile.phones) },
          this.id!,
        ),
      );
      // Code after an `await` no longer runs inside a MobX action. Grouping the assignments lets
      // observers see the new profile and the finished status together. The phones come from the
      // answer, not from the form.
      runInAction(() => {
        this.email = email;
        this.position = position;
        this.phones = Person.deserializePhones(answer.phones);
        this.uploadProfileStatus = PROFILE_UPLOAD_STATUS.PENDING;
      });
    } catch (error) {
      // The status is set back here only when `handleApiError` returns a falsy value; the error
      // reaches the caller either way.
      if (!handleApiError({ error, errorHandled: true })) {
        this.uploadProfileStatus = PROFILE_UPLOAD_STATUS.PENDING;
      }
      throw error;
    }
  }

  /** `form`: the picture as its part "file". */
  uploadAvatar(form: FormData): Promise<void> {
    return this.changeAvatar(async () => {
      const { resolutions } = await this.ask(({ User }) => User.setAvatar(form));
      // The picture's address stays the same, so without the time the former picture would be taken from a cache.
      return `${resolutions[AVATAR_SIZE]}?${Date.now()}`;
    });
  }

  deleteAvatar(): Promise<void> {
    return this.changeAvatar(async () => {
      // The null returned below goes to `replaceAvatar` in place of an address.
      await this.ask(({ User }) => User.deleteAvatar());
      return null;
    });
  }

  /** Yields "ok", in upper or lower case, when the password was changed. */
  async updatePassword(oldPassword: string, newPassword: string): Promise<string | undefined> {
    const answer = await this.ask(({ User }) =>
      User.updateUserData({ password: newPassword, old_password: oldPassword }, this.id!),
    );
    return answer.password_status;
  }

  updateLanguage() {
    // The service gets lower case: "SWE" is sent as "swe", and a user without a language sends an
    // empty string.
    const language = this.language?.toLowerCase() ?? '';
    return this.ask(({ User }) => User.updateUserData({ language }, this.id!));
  }

  updateLocationData() {
    const { timezone, country, timezoneId, areaCode } = this.location;
    const location: Location = { timezone, country, timezone_id: timezoneId, area_code: areaCode };
    return this.ask(({ User }) => User.updateUserData({ location }, this.id!));
  }

  async updateMaxConversations(number: number): Promise<void> {
    const answer = await this.ask(({ User }) => User.updateUserData({ max_conversations: number }, this.id!));
    // The service's number wins over the requested one. With `??` an answer of 0 is kept; only
    // null or undefined falls back to `number`.
    this.maxConversations = answer.max_conversations ?? number;
  }

  async getGlobalNotificationSettings(): Promise<void> {
    this.userNotificationsLoadStatus = LOAD_STATES.LOADING;
    try {
      const settings = await this.ask(({ User }) => User.getUserNotificationSettings());
      runInAction(() => {
        this.globalNotifications.enabled = settings.push_notifications;
        this.userNotificationsLoadStatus = LOAD_STATES.LOADED;
      });
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        this.userNotificationsLoadStatus = LOAD_STATES.NOT_LOADED;
      }
      throw error;
    }
  }

  /** Never fails: the switch goes back when the service hasn't taken the change. */
  async setGlobalNotificationSettings(enabled: boolean): Promise<void> {
    // Held in a variable so that the rollback below reaches the same object that was switched,
    // even if the field has been given another one meanwhile.
    const settings = this.globalNotifications;
    settings.enabled = enabled;
    try {
      // Getting the client lies inside the `try`, so a failure there turns the switch back as
      // well.
      const { User } = await getCoreClient();
      await User.setUserNotificationSettings({ push_notifications: enabled });
    } catch {
      settings.enabled = !enabled;
    }
  }

  async loadCallSettingsData(): Promise<void> {
    this.callSettingsData = CallSettings.deserialize(
      await this.ask(({ User }) => User.getUserCallSettingsData(this.id!)),
    );
  }

  async setCallSettingsData(): Promise<void> {
    // Without loaded call settings there is nothing to send, and the method resolves without a
    // request.
    const data = this.callSettingsData?.toJSON();
    if (data) {
      await this.ask(({ User }) => User.setUserCallSettingsData({ data, userId: this.id! }));
    }
  }

  async getSocialAccounts(): Promise<SocialAccount[]> {
    const connections = await this.ask(({ Auth }) => Auth.getSocialConnections());
    return connections.map(({ profile }) => SocialAccount.deserialize(profile));
  }

  async connectSocialAccount(type: Provider, accessToken: string, userId: Id): Promise<SocialAccount> {
    const { profile } = await this.ask(({ Auth }) => Auth.connectSocialAccount(type, accessToken, userId));
    return SocialAccount.deserialize(profile);
  }

  disconnectSocialAccount(type: string): Promise<unknown> {
    return this.ask(({ Auth }) => Auth.disconnectSocialAccount(type));
  }

  /** Whether the address belongs to a user of the service; undefined when that can't be told. Never fails. */
  async isKalvoraUser(email: string): Promise<boolean | undefined> {
    // Covers both getting the client and the question itself, so that false means only an answer
    // of the service, and undefined a failure.
    try {
      const { User } = await getCoreClient();
      return (await User.isKalvoraUser(email)).valid;
    } catch {
      return undefined;
    }
  }

  /** `change` yields the new picture's address, or none. */
  private async changeAvatar(change: () => Promise<string | null>): Promise<void> {
    this.uploadAvatarStatus = AVATAR_UPLOAD_STATUS.LOADING;
    try {
      // Arguments are evaluated from left to right, so the id is read before `change` starts its
      // request. If `change` fails, `replaceAvatar` isn't reached and the former picture stays.
      this.stores.imagesStore.replaceAvatar(this.id!, await change());
      this.uploadAvatarStatus = AVATAR_UPLOAD_STATUS.PENDING;
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        this.uploadAvatarStatus = AVATAR_UPLOAD_STATUS.PENDING;
      }
      throw error;
    }
  }
}
