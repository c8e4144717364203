import type { CoreClient, Id, TokenSet, User } from 'core-client';
import { action } from 'mobx';
import {
  AVATAR_UPLOAD_STATUS,
  type AvatarUploadStatus,
  LOAD_STATES,
  type LoadState,
  PRESENCE_STATUS,
  PROFILE_UPLOAD_STATUS,
  type PresenceStatus,
  type ProfileUploadStatus,
} from '../../app/appConstants';
import { outgoingWork } from '../../app/connection/outgoingWork';
import { createCustomError, handleApiError } from '../../app/errors/apiErrors';
import { makeLocalId } from '../../app/localId';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import { LoginStatus } from '../../app/session/LoginStatus';
import { clearSessionTokens, saveSessionTokens } from '../../app/session/sessionTokens';
import { UserRole } from '../../app/session/UserRole';
import { observed, saved, savedList, savedModel } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import type { Participant } from '../customers/Participant';
import { UserPhone } from '../phones/UserPhone';
import { VirtualNumber } from '../phones/VirtualNumber';
import { Person } from '../team/Person';
import type { CallSettings } from './CallSettings';
import { NotificationSettings } from './NotificationSettings';
import { Restarts } from './Restarts';
import { SavedSettings } from './SavedSettings';
import { SimCountry } from './SimCountry';
import { UserLoader } from './UserLoader';
import { UserLocation } from './UserLocation';
import { UserProfile } from './UserProfile';
import { UserSession } from './UserSession';

const MAX_CONVERSATIONS = 3;

/** The signed-in user: a member of a team, or a guest, who is a customer in one conversation. */
export class UserStore extends PersistedStore {
  @saved accessor accountId: Id | null = null;
  /** A guest's is the customer's id. */
  @saved accessor id: Id | null = null;
  /** The bare chat address. */
  @saved accessor jid = '';
  @saved accessor kalvoraId = '';
  @saved accessor firstName = '';
  @saved accessor lastName = '';
  @saved accessor email = '';
  @savedList(() => UserPhone) accessor phones: readonly UserPhone[] = [];
  @savedList(() => VirtualNumber) accessor virtualNumbers: readonly VirtualNumber[] = [];
  @saved accessor role: UserRole | '' = '';
  /** Job title. */
  @saved accessor position = '';
  /** Push notifications; only `enabled` counts, and the service keeps it. */
  @savedModel(() => NotificationSettings) accessor globalNotifications = new NotificationSettings();
  /** Only `sound` and `vibrate` count, and this device keeps them. */
  @savedModel(() => NotificationSettings) accessor inAppNotifications = new NotificationSettings();
  /** Undefined until the first sign-in on this device. */
  @saved accessor loginStatus: LoginStatus | undefined;
  /** When the saved session ends; the tokens themselves are kept apart. */
  @saved accessor decodedTokens: Partial<TokenSet['decoded']> = {};
  @savedModel(() => UserLocation) accessor location = new UserLocation();
  @savedModel(() => SimCountry) accessor simCountry = new SimCountry();
  /** Three letters. */
  @saved accessor language: string | null = 'EN';
  @saved accessor autoTranslate = false;
  /** The user is a customer who was invited into one conversation. */
  @saved accessor userIsGuest = false;
  /** How many customers the user serves at once. */
  @observed accessor maxConversations = MAX_CONVERSATIONS;
  /** How the user's calls are routed, as the service keeps it; loaded when a screen needs it. */
  @observed accessor callSettingsData: CallSettings | null = null;
  @observed accessor uploadAvatarStatus: AvatarUploadStatus = AVATAR_UPLOAD_STATUS.PENDING;
  @observed accessor uploadProfileStatus: ProfileUploadStatus = PROFILE_UPLOAD_STATUS.PENDING;
  @observed accessor userNotificationsLoadStatus: LoadState = LOAD_STATES.NOT_LOADED;

  /** Names the current session: another value means that another user may have come. */
  uniqueLocalId = makeLocalId();
  /** Pending while a `save` is. */
  private saves: Promise<unknown> = Promise.resolve();
  private readonly unanswered = new Set<Promise<unknown>>();

  private readonly session = new UserSession(this);
  private readonly loader = new UserLoader(this);
  private readonly settings = new SavedSettings(this);
  private readonly profile = new UserProfile(this);
  private readonly restarts = new Restarts(this);

  // What others ask of the parts

  readonly inTurn = this.session.inTurn.bind(this.session);
  readonly inTurnIfSignedOut = this.session.inTurnIfSignedOut.bind(this.session);
  readonly login = this.session.login.bind(this.session);
  readonly loginWithExternalToken = this.session.loginWithExternalToken.bind(this.session);
  readonly loginWithToken = this.session.loginWithToken.bind(this.session);
  readonly handleLogin = this.session.handleLogin.bind(this.session);
  readonly handleLoginGuestWithUsingToken = this.session.handleLoginGuestWithUsingToken.bind(this.session);
  readonly logout = this.session.logout.bind(this.session);
  readonly makeRoom = this.session.makeRoom.bind(this.session);
  readonly getUserData = this.loader.getUserData.bind(this.loader);
  readonly getExtraUserData = this.loader.getExtraUserData.bind(this.loader);
  readonly setGlobalNotificationSettings = this.settings.setGlobalNotificationSettings.bind(this.settings);
  readonly updateLanguage = this.settings.updateLanguage.bind(this.settings);
  readonly whenLanguageSaved = this.settings.whenLanguageSaved.bind(this.settings);
  readonly updateLocationData = this.settings.updateLocationData.bind(this.settings);
  readonly updateMaxConversations = this.settings.updateMaxConversations.bind(this.settings);
  readonly setPrimaryPhone = this.settings.setPrimaryPhone.bind(this.settings);
  readonly setCallSettingsData = this.settings.setCallSettingsData.bind(this.settings);
  readonly loadCallSettingsData = this.settings.loadCallSettingsData.bind(this.settings);
  readonly getGlobalNotificationSettings = this.settings.getGlobalNotificationSettings.bind(this.settings);
  readonly saveUserProfile = this.profile.saveUserProfile.bind(this.profile);
  readonly uploadAvatar = this.profile.uploadAvatar.bind(this.profile);
  readonly deleteAvatar = this.profile.deleteAvatar.bind(this.profile);
  readonly updatePassword = this.profile.updatePassword.bind(this.profile);
  readonly getSocialAccounts = this.profile.getSocialAccounts.bind(this.profile);
  readonly connectSocialAccount = this.profile.connectSocialAccount.bind(this.profile);
  readonly disconnectSocialAccount = this.profile.disconnectSocialAccount.bind(this.profile);
  readonly isKalvoraUser = this.profile.isKalvoraUser.bind(this.profile);
  readonly followAccountLanguage = this.restarts.followAccountLanguage.bind(this.restarts);
  readonly restartInLanguage = this.restarts.restartInLanguage.bind(this.restarts);
  readonly restart = this.restarts.restart.bind(this.restarts);

  override init(): void {
    this.loader.init();
    this.session.init();
  }

  get fullName(): string {
    return `${this.firstName} ${this.lastName}`;
  }

  get name(): string {
    return this.fullName;
  }

  /** The user as others of the team see them. */
  get person(): Person {
    return this.stores.peopleStore.getPersonById(this.id);
  }

  get presenceStatus(): PresenceStatus {
    return this.person.presenceStatus;
  }

  get isAvailable(): boolean {
    return this.presenceStatus === PRESENCE_STATUS.AVAILABLE;
  }

  get isAdmin(): boolean {
    return this.role === UserRole.ADMIN;
  }

  /** The key of the user's picture among the avatars. */
  get avatar(): Id | null {
    return this.id;
  }

  /** The phone that calls through the phone network are made with. */
  get callBackPhone(): UserPhone | undefined {
    return this.phones.find((phone) => phone.isPrimary);
  }

  /** In the spelling of the settings the code has capitals. */
  get languageObject() {
    const code = this.language?.toLowerCase();
    return this.stores.locationStore.languages.find(({ longLangCode }) => longLangCode === code);
  }

  get userCliSupportedVirtualNumbers(): VirtualNumber[] {
    return this.virtualNumbers.filter((number) => number.isCliSupported);
  }

  /** What a guest who signs up doesn't have to type again. */
  get guestUserInvitationParams(): Pick<UserStore, 'email' | 'firstName' | 'lastName'> {
    const { email, firstName, lastName } = this;
    return { email, firstName, lastName };
  }

  /** Stale response: cancels what was begun in another session. `uniqueLocalId` was read when it began. */
  throwIfOtherUser(uniqueLocalId: string): void {
    if (uniqueLocalId !== this.uniqueLocalId) {
      throw createCustomError({ cancelled: true });
    }
  }

  /** Sends a request for this user. Stale response: after a sign-out it fails as cancelled, whatever has come of it. */
  async ask<Answer>(request: (client: CoreClient) => Promise<Answer>): Promise<Answer> {
    const session = this.uniqueLocalId;
    try {
      return await request(await getCoreClient());
    } finally {
      this.throwIfOtherUser(session);
    }
  }

  /** Sends a request that changes what the service keeps of this user, or prepares such a change. */
  save<Answer>(request: (client: CoreClient) => Promise<Answer>): Promise<Answer> {
    const answer = this.ask(request);
    this.saves = Promise.allSettled([this.saves, answer]);
    this.unanswered.add(answer);
    const end = () => this.unanswered.delete(answer);
    answer.then(end, end);
    return answer;
  }

  /** The service may not have the user's last change yet. */
  get isSaving(): boolean {
    return this.unanswered.size > 0;
  }

  /**
   * Reads what `save` changes. Race: a response from before a change would undo what the user has just chosen, so it
   * waits for all changes, and reads again if there was another one meanwhile.
   */
  async read<Answer>(request: (client: CoreClient) => Promise<Answer>): Promise<Answer> {
    const session = this.uniqueLocalId;
    for (;;) {
      const { saves } = this;
      await saves;
      this.throwIfOtherUser(session);
      const answer = await this.ask(request);
      if (saves === this.saves) {
        return answer;
      }
    }
  }

  async setPresenceStatus(status: PresenceStatus): Promise<void> {
    const update = this.person.updateGlobalPresence(status);
    this.stores.csgConversationsStore.sendCurrentPresenceStatusForParticipants({ presenceStatus: status });
    await update;
  }

  /** Tells the others that the user has left the app or come back to it. Never fails. */
  async sendPresenceInactivityUpdate(isInactive: boolean): Promise<void> {
    if (this.loginStatus !== LoginStatus.LOGGED_IN) {
      return;
    }
    const { csgConversationsStore } = this.stores;
    const { xmppData, globalPresence } = this.person;
    try {
      await outgoingWork.during(async () => {
        const client = await getChatClient();
        await xmppData.loadGlobalPresence();
        await client.sendPresenceStatus({
          status: globalPresence.presence,
          ...(isInactive && { show: 'away' }),
        });
        await csgConversationsStore.sendCurrentPresenceStatusForParticipants();
      });
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  @action setUserData(user: User): void {
    const { imagesStore, accountStore } = this.stores;
    const { user_id: id } = user;
    // Race: the team's record of the user may have come first.
    const isMade = Boolean(imagesStore.getAvatar(id).url);
    (isMade ? Promise.resolve() : imagesStore.makeAvatar({ id })).then(() => imagesStore.resolveAvatar(id));
    this.accountId = user.account_id;
    this.id = id;
    this.jid = user.user_jid ?? '';
    this.kalvoraId = user['kalvora-id'] ?? '';
    this.firstName = user.user_fname ?? '';
    this.lastName = user.user_lname ?? '';
    this.position = user.title ?? '';
    this.role = user.type ?? '';
    this.email = user.email ?? '';
    const phones = Person.deserializePhones(user.phones);
    for (const phone of phones) {
      phone.takeOverLocation(this.phones);
    }
    this.phones = phones;
    this.language = user.language?.toLowerCase() || null;
    this.autoTranslate = Boolean(user.auto_translate);
    this.location = UserLocation.deserialize(user.location);
    this.maxConversations = user.max_conversations ?? MAX_CONVERSATIONS;
    accountStore.companyName = user.company_name ?? '';
  }

  @action setUserFieldsFromLoggedParticipantGuestData(customer: Participant): void {
    this.id = customer.id;
    this.jid = customer.jid ?? '';
    this.firstName = customer.firstName ?? '';
    this.lastName = customer.lastName ?? '';
    this.email = customer.emails[0]?.email ?? '';
    this.userIsGuest = true;
  }

  @action setTokenData({ accessToken, refreshToken, decoded }: TokenSet): void {
    this.decodedTokens = decoded;
    saveSessionTokens(accessToken, refreshToken).catch(logUnsavedSession);
  }

  @action resetState(): void {
    this.loginStatus = LoginStatus.LOGGED_OUT;
    this.uniqueLocalId = makeLocalId();
    this.saves = Promise.resolve();
    this.accountId = null;
    this.id = null;
    this.jid = '';
    this.kalvoraId = '';
    this.firstName = '';
    this.lastName = '';
    this.email = '';
    this.phones = [];
    this.virtualNumbers = [];
    this.role = '';
    this.position = '';
    this.globalNotifications = new NotificationSettings();
    this.inAppNotifications = new NotificationSettings();
    this.decodedTokens = {};
    clearSessionTokens().catch(logUnsavedSession);
    this.location = new UserLocation();
    this.simCountry = new SimCountry();
    this.language = null;
    this.autoTranslate = false;
    this.userIsGuest = false;
    this.maxConversations = MAX_CONVERSATIONS;
    this.callSettingsData = null;
    this.uploadAvatarStatus = AVATAR_UPLOAD_STATUS.PENDING;
    this.uploadProfileStatus = PROFILE_UPLOAD_STATUS.PENDING;
    this.userNotificationsLoadStatus = LOAD_STATES.NOT_LOADED;
  }

  resetLoginState(): void {
    this.resetState();
  }
}

/** The session then lasts until the app ends. */
function logUnsavedSession(error: unknown): void {
  console.error("The session can't be saved", error);
}
