import { EVENTS, type Id } from 'core-client';
import { untilDone } from '../../app/connection/untilDone';
import { handleApiError } from '../../app/errors/apiErrors';
import { getCoreClient } from '../../app/session/coreClient';
import { StorePart } from '../../app/stores/StorePart';
import { Participant } from '../customers/Participant';
import type { UserStore } from './UserStore';

/** Loads the user, and what belongs to them. */
export class UserLoader extends StorePart<
  UserStore,
  | 'ask'
  | 'callBackPhone'
  | 'getGlobalNotificationSettings'
  | 'id'
  | 'isAdmin'
  | 'read'
  | 'setUserData'
  | 'setUserFieldsFromLoggedParticipantGuestData'
  | 'uniqueLocalId'
  | 'userIsGuest'
> {
  /** The session (`uniqueLocalId`) for which the user's own record was loaded. */
  private loadedSession: string | undefined;

  async init(): Promise<void> {
    const { Events } = await getCoreClient();
    Events.on(EVENTS.CONNECTED_XMPP, () => this.refreshUserData());
    Events.on(EVENTS.RECONNECT_SUCCESS_XMPP, () => this.refreshUserData());
  }

  /** `participantId` is a guest's who signs in; one who is signed in already needs none. */
  async getUserData(participantId?: Id): Promise<void> {
    if (participantId || this.store.userIsGuest) {
      const guest = await this.store.ask(({ Csg }) =>
        Csg.getParticipantDetails(participantId ?? this.store.id!),
      );
      this.store.setUserFieldsFromLoggedParticipantGuestData(Participant.deserialize(guest));
    } else {
      await this.loadUserData();
      this.getExtraUserData();
    }
    // Only after a success: each retry of a failed load would start another one in parallel.
    untilDone(() => this.loadAppViewSettings()).catch(ignore);
  }

  private async loadUserData(): Promise<void> {
    const session = this.store.uniqueLocalId;
    this.store.setUserData(
      await this.store.read(({ User }) => User.getUserData(['phones', 'numbers', 'location'])),
    );
    this.loadedSession = session;
  }

  /**
   * Stale data: no event tells what the user has changed on another device, or the company meanwhile. Does nothing
   * before the first load has ended.
   */
  private refreshUserData(): void {
    if (this.loadedSession === this.store.uniqueLocalId) {
      const loads = [() => this.loadUserData(), () => this.loadAppViewSettings(), ...this.getChangingLoads()];
      for (const load of loads) {
        untilDone(load).catch(ignore);
      }
    }
  }

  private loadAppViewSettings(): Promise<void> {
    return this.stores.appViewSettingsStore.getAppViewSettings();
  }

  /** What others may change at any time, beside the user's own record. */
  private getChangingLoads(): (() => Promise<void>)[] {
    const { accountStore, csgStore } = this.stores;
    return [
      () => csgStore.getTeamCsg(accountStore.teamId!),
      () => this.store.getGlobalNotificationSettings(),
      ...(this.store.isAdmin ? [() => accountStore.getAccountData()] : []),
    ];
  }

  /** Loads what belongs to the user beside the user's own record. Never fails. */
  async getExtraUserData(): Promise<void> {
    const { accountStore, locationStore, virtualNumbersStore, voiceAppsStore } = this.stores;
    const loads = [
      ...this.getChangingLoads(),
      () => locationStore.downloadLanguages(),
      () => locationStore.downloadCountries(),
      () => locationStore.fetchSupportedLanguagesForTranslation(),
      () => virtualNumbersStore.getVirtualNumbers(this.store.id!),
      () => voiceAppsStore.getVoiceAppsList(),
      () => this.checkCallThru(),
    ];
    try {
      if (!accountStore.teamId) {
        await untilDone(() => accountStore.getTeamData());
      }
      await Promise.all(loads.map(untilDone));
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  private async checkCallThru(): Promise<void> {
    const { callsStore } = this.stores;
    await callsStore.getCallThruAccessNumbers(true);
    await callsStore.checkCallThruSupportForPhoneCountry(this.store.callBackPhone);
  }

  resetState(): void {
    this.loadedSession = undefined;
  }
}

function ignore(): void {}
