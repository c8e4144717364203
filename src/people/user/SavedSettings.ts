/*
 * Connects settings in the user store to the service, with one `SettingSaver` for each. A change
 * goes through `change` or `edit`, which puts the new value in the store at once, sends it and can
 * restore the last accepted value after a failure. Location and call settings are edited in part,
 * so their savers also `load` the latest value and replay the user's edits on it before sending.
 * The load methods at the end fill the store from the service without going through a saver.
 */
import { runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { beginLoading, isLoaded } from '../../app/loadStates';
import { StorePart } from '../../app/stores/StorePart';
import type { UserPhone } from '../phones/UserPhone';
import { CallSettings } from './CallSettings';
import { SettingSaver } from './SettingSaver';
import { UserLocation } from './UserLocation';
import type { UserStore } from './UserStore';

/**
 * The settings that the service keeps and that are saved the moment they are changed. Changing one never fails, and
 * yields whether the service has taken it.
 */
export class SavedSettings extends StorePart<
  UserStore,
  | 'callBackPhone'
  | 'callSettingsData'
  | 'globalNotifications'
  | 'id'
  | 'language'
  | 'location'
  | 'maxConversations'
  | 'phones'
  | 'read'
  | 'save'
  | 'userNotificationsLoadStatus'
> {
  private readonly pushSaver = new SettingSaver<boolean>({
    get: () => this.store.globalNotifications.enabled,
    set: (enabled) => {
      this.store.globalNotifications.enabled = enabled;
    },
    send: (enabled) =>
      this.store.save(({ User }) => User.setUserNotificationSettings({ push_notifications: enabled })),
  });

  private readonly languageSaver = new SettingSaver<string | null>({
    get: () => this.store.language,
    set: (language) => {
      this.store.language = language;
    },
    // The store holds the code in upper case while the service is sent lower case: 'swe' given to
    // `updateLanguage` shows as 'SWE' and goes out as 'swe'.
    send: (language) =>
      this.store.save(({ User }) =>
        User.updateUserData({ language: language?.toLowerCase() ?? '' }, this.store.id!),
      ),
  });

  private readonly locationSaver = new SettingSaver<UserLocation>({
    get: () => this.store.location,
    set: (location) => {
      this.store.location = location;
    },
    // Fetched before each send, so that a country changed here and a time zone changed on another
    // device both survive.
    load: async () => {
      const { location } = await this.store.save(({ User }) => User.getUserData(['location']));
      return UserLocation.deserialize(location);
    },
    send: (location) =>
      this.store.save(({ User }) => User.updateUserData({ location: location.serialize() }, this.store.id!)),
  });

  private readonly maxConversationsSaver = new SettingSaver<number>({
    get: () => this.store.maxConversations,
    set: (number) => {
      this.store.maxConversations = number;
    },
    send: async (number) => {
      const answer = await this.store.save(({ User }) =>
        User.updateUserData({ max_conversations: number }, this.store.id!),
      );
      // The service may have corrected the number. Stale response: not if the user has chosen again.
      if (this.store.maxConversations === number) {
        // If the user picks 50 and the service answers 20, 20 is shown. If the user has picked 30
        // meanwhile, the store holds 30, the check fails and 30 goes out with the next round. An
        // answer without the number leaves the choice as it is.
        this.store.maxConversations = answer.max_conversations ?? number;
      }
    },
  });

  private readonly primaryPhoneSaver = new SettingSaver<UserPhone | undefined>({
    get: () => this.store.callBackPhone,
    set: (primary) =>
      runInAction(() => {
        // Clears the flag on the other phones as well, within one action, so that observers don't
        // react to a state with two primary phones. When a failed first choice is taken back,
        // `primary` can be undefined, which leaves no phone marked.
        for (const phone of this.store.phones) {
          phone.isPrimary = phone.id === primary?.id;
        }
      }),
    // `phone` is defined here although the type allows undefined: what is sent comes from
    // `setPrimaryPhone`, while undefined can only come from `get`, as the value to go back to.
    send: (phone) =>
      this.store.save(({ User }) =>
        User.updateUserPhone({ userId: this.store.id!, phoneId: phone!.id, data: { is_primary: true } }),
      ),
  });

  private readonly callSettingsSaver = new SettingSaver<CallSettings>({
    // `setCallSettingsData` returns before it reaches the saver when there are no settings, so
    // `get` isn't called without them.
    get: () => this.store.callSettingsData!,
    set: (settings) => {
      this.store.callSettingsData = settings;
    },
    load: async () =>
      CallSettings.deserialize(
        await this.store.save(({ User }) => User.getUserCallSettingsData(this.store.id!)),
      ),
    send: (settings) =>
      this.store.save(({ User }) =>
        User.setUserCallSettingsData({ data: settings.toJSON(), userId: this.store.id! }),
      ),
  });

  setGlobalNotificationSettings(enabled: boolean): Promise<boolean> {
    return this.pushSaver.change(enabled);
  }

  /** `code`: three letters. */
  updateLanguage(code: string): Promise<boolean> {
    return this.languageSaver.change(code.toUpperCase());
  }

  /**
   * Yields true at once when no language save is running for the current user; otherwise it waits
   * for the running one, including changes added to it meanwhile.
   */
  whenLanguageSaved(): Promise<boolean> {
    return this.languageSaver.whenSaved();
  }

  updateLocationData(
    changed: Partial<Pick<UserLocation, 'country' | 'timezone' | 'timezoneId'>>,
  ): Promise<boolean> {
    // Edits a copy, because the saver keeps the former object to put back after a failure. Only
    // keys present in `changed` are overwritten, but a key present with the value undefined clears
    // its field; `areaCode` is carried over.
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
    if (!this.store.callSettingsData) {
      return false;
    }
    return this.callSettingsSaver.edit((settings) => {
      // `change` runs on the shown settings at once and again after every load, so it must set
      // values, not toggle them. If another edit arrives during a send, the next round loads
      // settings that already contain the first edit and applies it again: a toggle would undo
      // itself.
      const changed = CallSettings.deserialize(settings.toJSON());
      change(changed);
      return changed;
    });
  }

  async loadCallSettingsData(): Promise<void> {
    this.store.callSettingsData = CallSettings.deserialize(
      await this.store.read(({ User }) => User.getUserCallSettingsData(this.store.id!)),
    );
  }

  async getGlobalNotificationSettings(): Promise<void> {
    const { LOADED, NOT_LOADED } = LOAD_STATES;
    // Read before `beginLoading` replaces the status, since the error path needs to know whether
    // earlier values exist.
    const wasLoaded = isLoaded(this.store.userNotificationsLoadStatus);
    this.store.userNotificationsLoadStatus = beginLoading(this.store.userNotificationsLoadStatus);
    try {
      const settings = await this.store.read(({ User }) => User.getUserNotificationSettings());
      runInAction(() => {
        this.store.globalNotifications.enabled = settings.push_notifications;
        this.store.userNotificationsLoadStatus = LOADED;
      });
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        // A failed refresh goes back to loaded, because the earlier value is still in the store; a
        // failed first load goes back to not loaded. The caller gets the error in either case.
        this.store.userNotificationsLoadStatus = wasLoaded ? LOADED : NOT_LOADED;
      }
      throw error;
    }
  }

  /** The savers know whose change it is. */
  resetState(): void {}
}
