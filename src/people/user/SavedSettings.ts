import { runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { beginLoading, isLoaded } from '../../app/loadStates';
import type { UserPhone } from '../phones/UserPhone';
import { CallSettings } from './CallSettings';
import { SettingSaver } from './SettingSaver';
import { UserData } from './UserData';
import { UserLocation } from './UserLocation';

/**
 * The settings that the service keeps and that are saved the moment they are changed. Changing one never fails, and
 * yields whether the service has taken it.
 */
export abstract class SavedSettings extends UserData {
  private readonly pushSaver = new SettingSaver<boolean>({
    get: () => this.globalNotifications.enabled,
    set: (enabled) => {
      this.globalNotifications.enabled = enabled;
    },
    send: (enabled) =>
      this.save(({ User }) => User.setUserNotificationSettings({ push_notifications: enabled })),
  });

  private readonly languageSaver = new SettingSaver<string | null>({
    get: () => this.language,
    set: (language) => {
      this.language = language;
    },
    send: (language) =>
      this.save(({ User }) => User.updateUserData({ language: language?.toLowerCase() ?? '' }, this.id!)),
  });

  private readonly locationSaver = new SettingSaver<UserLocation>({
    get: () => this.location,
    set: (location) => {
      this.location = location;
    },
    load: async () => {
      const { location } = await this.save(({ User }) => User.getUserData(['location']));
      return UserLocation.deserialize(location);
    },
    send: (location) =>
      this.save(({ User }) => User.updateUserData({ location: location.serialize() }, this.id!)),
  });

  private readonly maxConversationsSaver = new SettingSaver<number>({
    get: () => this.maxConversations,
    set: (number) => {
      this.maxConversations = number;
    },
    send: async (number) => {
      const answer = await this.save(({ User }) =>
        User.updateUserData({ max_conversations: number }, this.id!),
      );
      // The service may have made another number of it, and the user another choice.
      if (this.maxConversations === number) {
        this.maxConversations = answer.max_conversations ?? number;
      }
    },
  });

  private readonly primaryPhoneSaver = new SettingSaver<UserPhone | undefined>({
    get: () => this.callBackPhone,
    set: (primary) =>
      runInAction(() => {
        for (const phone of this.phones) {
          phone.isPrimary = phone.id === primary?.id;
        }
      }),
    send: (phone) =>
      this.save(({ User }) =>
        User.updateUserPhone({ userId: this.id!, phoneId: phone!.id, data: { is_primary: true } }),
      ),
  });

  private readonly callSettingsSaver = new SettingSaver<CallSettings>({
    get: () => this.callSettingsData!,
    set: (settings) => {
      this.callSettingsData = settings;
    },
    load: async () =>
      CallSettings.deserialize(await this.save(({ User }) => User.getUserCallSettingsData(this.id!))),
    send: (settings) =>
      this.save(({ User }) => User.setUserCallSettingsData({ data: settings.toJSON(), userId: this.id! })),
  });

  setGlobalNotificationSettings(enabled: boolean): Promise<boolean> {
    return this.pushSaver.change(enabled);
  }

  /** `code`: three letters. */
  updateLanguage(code: string): Promise<boolean> {
    return this.languageSaver.change(code.toUpperCase());
  }

  whenLanguageSaved(): Promise<boolean> {
    return this.languageSaver.whenSaved();
  }

  updateLocationData(
    changed: Partial<Pick<UserLocation, 'country' | 'timezone' | 'timezoneId'>>,
  ): Promise<boolean> {
    return this.locationSaver.edit((location) =>
      Object.assign(UserLocation.deserialize(location.serialize()), changed),
    );
  }

  updateMaxConversations(number: number): Promise<boolean> {
    return this.maxConversationsSaver.change(number);
  }

  /** Calls through the phone network are made with this phone from now on. */
  setPrimaryPhone(phone: UserPhone): Promise<boolean> {
    return this.primaryPhoneSaver.change(phone);
  }

  /** `change` is handed a copy of the document, which takes its place. Nothing happens before it is loaded. */
  async setCallSettingsData(change: (settings: CallSettings) => void): Promise<boolean> {
    if (!this.callSettingsData) {
      return false;
    }
    return this.callSettingsSaver.edit((settings) => {
      const changed = CallSettings.deserialize(settings.toJSON());
      change(changed);
      return changed;
    });
  }

  async loadCallSettingsData(): Promise<void> {
    this.callSettingsData = CallSettings.deserialize(
      await this.read(({ User }) => User.getUserCallSettingsData(this.id!)),
    );
  }

  async getGlobalNotificationSettings(): Promise<void> {
    const { LOADED, NOT_LOADED } = LOAD_STATES;
    const wasLoaded = isLoaded(this.userNotificationsLoadStatus);
    this.userNotificationsLoadStatus = beginLoading(this.userNotificationsLoadStatus);
    try {
      const settings = await this.read(({ User }) => User.getUserNotificationSettings());
      runInAction(() => {
        this.globalNotifications.enabled = settings.push_notifications;
        this.userNotificationsLoadStatus = LOADED;
      });
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        this.userNotificationsLoadStatus = wasLoaded ? LOADED : NOT_LOADED;
      }
      throw error;
    }
  }
}
