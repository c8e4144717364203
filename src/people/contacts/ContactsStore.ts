import { EVENTS } from 'core-client';
import { action, runInAction } from 'mobx';
import { DEVICE_ID_STORAGE_KEY } from '../../app/appConstants';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { handleApiError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { permissions } from '../../app/permissions/permissions';
import { getCoreClient, hadSessionAtStart } from '../../app/session/coreClient';
import { saved } from '../../app/state/model';
import { phoneContacts } from '../../platform/contacts/phoneContacts';
import { storage } from '../../platform/storage/storage';
import { ContactsSync } from './ContactsSync';
import { CONTACT_STATES, type ContactState } from './contactConstants';

const { GATHERED_AND_SYNCED, GATHERING, NOT_LOADED, NOT_PERMITTED, SYNC_ERROR, SYNCING } = CONTACT_STATES;

/** An address book of thousands takes dozens of requests. */
const LOOK_INTERVAL_MS = 3_600_000;

export interface ContactsRequest {
  /** Only makes sure that the address book is connected: it is read if that happens now. */
  syncOnlyIfNotPermitted?: boolean;
  /** The user asks for it, and may be asked for the permission. */
  manualContactSync?: boolean;
  /** The service is to take everything anew. */
  forceNewSynchronization?: boolean;
}

/** The phone's address book, once the user has connected it. */
export class ContactsStore extends ContactsSync {
  @saved accessor userGaveConsent = false;
  /** When the service was last asked who of the contacts are its users. */
  private lastLookAt = 0;

  override recoverState(): void {
    if (this.state === GATHERING || this.state === SYNCING) {
      this.state = SYNC_ERROR;
    }
    if (!hadSessionAtStart()) {
      // It may be another phone's, left by an earlier version.
      storage.remove(DEVICE_ID_STORAGE_KEY).catch(console.error);
    }
  }

  override async init(): Promise<void> {
    const { Events } = await getCoreClient();
    const resume = () => {
      if (this.state === SYNC_ERROR) {
        this.resumeSync();
      } else if (this.isReadingDue) {
        this.getContacts();
      }
      this.findNewUsers();
    };
    Events.on(EVENTS.CONNECTED_XMPP, resume);
    Events.on(EVENTS.RECONNECT_SUCCESS_XMPP, resume);
    EventBus.on(appEventNames.CONTACTS_SYNCHRONIZED, () => this.findNewUsers());
  }

  /** The service tells only of those whom it is given who they are, and contacts join it later on. Never fails. */
  private async findNewUsers(): Promise<void> {
    if (this.state !== GATHERED_AND_SYNCED || Date.now() - this.lastLookAt < LOOK_INTERVAL_MS) {
      return;
    }
    this.lastLookAt = Date.now();
    try {
      for (let page = 0, isEnd = false; !isEnd; page++) {
        const { contacts = [] } = await this.getAccountContactsWithAvatars({ page, storeContacts: false });
        this.enrich(this.contacts, contacts);
        isEnd = contacts.length === 0;
      }
    } catch (error) {
      this.lastLookAt = 0;
      handleApiError({ error, errorHandled: true });
    }
  }

  /** Brings the contacts up to date. Yields whether the address book is connected; never fails. */
  async getContacts({
    syncOnlyIfNotPermitted = false,
    manualContactSync = false,
    forceNewSynchronization = false,
  }: ContactsRequest = {}): Promise<boolean> {
    const { state } = this;
    if (manualContactSync && state === NOT_PERMITTED) {
      return this.connect(forceNewSynchronization);
    }
    if (
      !manualContactSync &&
      (state === NOT_PERMITTED || !this.userGaveConsent || !ConnectionStore.connected)
    ) {
      // The next connection makes up for it.
      this.isReadingDue = true;
      return false;
    }
    if (!syncOnlyIfNotPermitted) {
      if (state === GATHERING || state === SYNCING) {
        this.isReadingDue = true;
      } else if (state === SYNC_ERROR) {
        // What is queued is older than the change that may have led here.
        this.isReadingDue = true;
        this.resumeSync();
      } else {
        this.gatherPhoneContacts(forceNewSynchronization);
      }
    }
    return true;
  }

  /** Notices that the user has taken the permission back in the phone's settings. */
  async refreshContactsPermission(): Promise<ContactState> {
    if (!(await phoneContacts.isAuthorized())) {
      this.changeState(NOT_PERMITTED);
    }
    return this.state;
  }

  /** Asks the user if need be. */
  async checkContactsPermission(): Promise<boolean> {
    try {
      await permissions.checkContactsPermission();
      return await phoneContacts.requestAccess();
    } catch {
      return false;
    }
  }

  @action changeState(state: ContactState): void {
    this.state = state;
    if (state === NOT_PERMITTED) {
      this.resetState();
    }
  }

  @action resetState(): void {
    this.resetSync();
    this.contacts = [];
    this.state = NOT_PERMITTED;
    this.userGaveConsent = false;
    this.lastLookAt = 0;
  }

  private async connect(force: boolean): Promise<boolean> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    this.resetState();
    const isPermitted = await this.checkContactsPermission();
    if (!isPermitted || session !== userStore.uniqueLocalId) {
      return false;
    }
    // A second tap may have got the same answer.
    if (this.state === NOT_PERMITTED) {
      runInAction(() => {
        this.userGaveConsent = true;
        // All of them are uploaded now, and the answers tell.
        this.lastLookAt = Date.now();
        this.state = NOT_LOADED;
      });
      this.gatherPhoneContacts(force);
    }
    return true;
  }
}
