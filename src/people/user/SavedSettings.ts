import type { Location } from 'core-client';
import { runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import type { UserPhone } from '../phones/UserPhone';
import { CallSettings } from './CallSettings';
import { SettingSaver } from './SettingSaver';
import { UserData } from './UserData';
import type { UserLocation } from './UserLocation';

type Place = Pick<UserLocation, 'country' | 'timezone' | 'timezoneId'>;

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
      this.ask(({ User }) => User.setUserNotificationSettings({ push_notifications: enabled })),
  });

  private readonly languageSaver = new SettingSaver<string | null>({
    get: () => this.language,
    set: (language) => {
      this.language = language;
    },
    send: (language) =>
      this.ask(({ User }) => User.updateUserData({ language: language?.toLowerCase() ?? '' }, this.id!)),
  });

  private readonly placeSaver = new SettingSaver<Place>({
    get: () => {
      const { country, timezone, timezoneId } = this.location;
      return { country, timezone, timezoneId };
    },
    set: (place) => runInAction(() => Object.assign(this.location, place)),
    send: ({ country, timezone, timezoneId }) => {
      const location: Location = {
        timezone,
        country,
        timezone_id: timezoneId,
        area_code: this.location.areaCode,
      };
      return this.ask(({ User }) => User.updateUserData({ location }, this.id!));
    },
  });

  private readonly maxConversationsSaver = new SettingSaver<number>({
    get: () => this.maxConversations,
    set: (number) => {
      this.maxConversations = number;
    },
    send: async (number) => {
      const answer = await this.ask(({ User }) =>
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
      this.ask(({ User }) =>
        User.updateUserPhone({ userId: this.id!, phoneId: phone!.id, data: { is_primary: true } }),
      ),
  });

  private readonly callSettingsSaver = new SettingSaver<CallSettings | null>({
    get: () => this.callSettingsData,
    set: (settings) => {
      this.callSettingsData = settings;
    },
    send: (settings) =>
      this.ask(({ User }) => User.setUserCallSettingsData({ data: settings!.toJSON(), userId: this.id! })),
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

  updateLocationData(changed: Partial<Place>): Promise<boolean> {
    const { country, timezone, timezoneId } = this.location;
    return this.placeSaver.change({ country, timezone, timezoneId, ...changed });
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
    const settings = CallSettings.deserialize(this.callSettingsData.toJSON());
    change(settings);
    return this.callSettingsSaver.change(settings);
  }

  async loadCallSettingsData(): Promise<void> {
    await this.callSettingsSaver.whenSaved();
    this.callSettingsData = CallSettings.deserialize(
      await this.ask(({ User }) => User.getUserCallSettingsData(this.id!)),
    );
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
}
