import type { Id } from 'core-client';
import { createCustomError } from '../errors/apiErrors';
import { makeLocalId } from '../localId';
import { saved, savedModel } from '../state/model';
import { PersistedStore } from '../stores/PersistedStore';
import type { LoginStatus } from './LoginStatus';
import { NotificationSettings } from './NotificationSettings';
import { SimCountry } from './SimCountry';
import { UserLocation } from './UserLocation';
import { UserRole } from './UserRole';

/** The signed-in user: a member of a team, or a guest, who is a customer in one conversation. */
export class UserStore extends PersistedStore {
  @saved accessor accountId: Id | null = null;
  @saved accessor id: Id | null = null;
  /** The bare chat address. */
  @saved accessor jid = '';
  @saved accessor kalvoraId = '';
  @saved accessor firstName = '';
  @saved accessor lastName = '';
  @saved accessor email = '';
  @saved accessor role: UserRole | '' = '';
  /** Job title. */
  @saved accessor position = '';
  @savedModel(() => NotificationSettings) accessor globalNotifications = new NotificationSettings();
  @savedModel(() => NotificationSettings) accessor inAppNotifications = new NotificationSettings();
  @saved accessor loginStatus: LoginStatus | undefined;
  @savedModel(() => UserLocation) accessor location = new UserLocation();
  @savedModel(() => SimCountry) accessor simCountry = new SimCountry();
  /** Three letters. */
  @saved accessor language: string | null = 'EN';
  @saved accessor autoTranslate = false;
  @saved accessor userIsGuest = false;

  /** Names the current session: another value means that another user may have come. */
  uniqueLocalId = makeLocalId();

  get fullName(): string {
    return `${this.firstName} ${this.lastName}`;
  }

  get isAdmin(): boolean {
    return this.role === UserRole.ADMIN;
  }

  init(): void {}

  /** Stops work that was begun for a user who has left since; `uniqueLocalId` was taken when it began. */
  throwIfOtherUser(uniqueLocalId: string): void {
    if (uniqueLocalId !== this.uniqueLocalId) {
      throw createCustomError({ cancelled: true });
    }
  }
}
