import { type Addr, EVENTS, type Id } from 'core-client';
import { action, compareShallow, computed, runInAction, untracked } from 'mobx';
import { DEVICE_ID_STORAGE_KEY } from '../../app/appConstants';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { permissions } from '../../app/permissions/permissions';
import { getCoreClient, hadSessionAtStart } from '../../app/session/coreClient';
import { observed, saved, savedList } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import { phoneContacts } from '../../platform/contacts/phoneContacts';
import { storage } from '../../platform/storage/storage';
import { Contact } from './Contact';
import { ContactsSync } from './ContactsSync';
import { CONTACT_STATES, type ContactState, SYNC_BATCH_SIZE, SYNC_STATES } from './contactConstants';
import { filterContacts, filterContactsByJid } from './filterContacts';
import { firstBy } from './firstBy';
import { ServiceContacts } from './ServiceContacts';
import { SyncBatch } from './SyncBatch';

const { GATHERING, NOT_LOADED, NOT_PERMITTED, SYNC_ERROR, SYNCING } = CONTACT_STATES;

export interface ContactsRequest {
  /** Only makes sure that the address book is connected: it is read if that happens now. */
  syncOnlyIfNotPermitted?: boolean;
  /** The user asks for it, and may be asked for the permission. */
  manualContactSync?: boolean;
  /** The service is to take everything anew. */
  forceNewSynchronization?: boolean;
}

/** The phone's address book, once the user has connected it: who is in it, and how far it is uploaded. */
export class ContactsStore extends PersistedStore {
  @savedList(() => Contact) accessor contacts: readonly Contact[] = [];
  @saved accessor state: ContactState = NOT_PERMITTED;
  @saved accessor userGaveConsent = false;
  /** When the service was last asked who of the contacts are its users. */
  @saved accessor lastLookAt = 0;

  /** What is to be uploaded. */
  @savedList(() => SyncBatch) accessor batches: readonly SyncBatch[] = [];
  /** The batches hold all that was to be found: an earlier version may have left some that don't. */
  @saved accessor isGatheredToEnd = false;
  @saved accessor contactsToSyncNumber = 0;
  /** Everybody in the address book: other contacts have been deleted from it. */
  @saved accessor gatheredContactsMobileId: readonly string[] = [];
  /** How much of the address book is read, in per cent. */
  @observed accessor gatherProgress = 0;

  readonly serviceContacts = new ServiceContacts(this);
  readonly sync = new ContactsSync(this);

  // What other rooms ask of the parts

  readonly filterContacts = filterContacts;
  readonly filterContactsByJid = filterContactsByJid;
  readonly searchContacts = this.serviceContacts.searchContacts.bind(this.serviceContacts);
  readonly lookUpAgain = this.serviceContacts.lookUpAgain.bind(this.serviceContacts);
  readonly getAccountContactsWithAvatars = this.serviceContacts.getAccountContactsWithAvatars.bind(
    this.serviceContacts,
  );
  readonly gatherPhoneContacts = this.sync.gatherPhoneContacts.bind(this.sync);
  readonly syncBatches = this.sync.syncBatches.bind(this.sync);
  readonly syncBatch = this.sync.syncBatch.bind(this.sync);
  readonly resumeSync = this.sync.resumeSync.bind(this.sync);
  readonly resetSync = this.sync.resetSync.bind(this.sync);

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
      } else if (this.sync.isReadingDue) {
        this.getContacts();
      }
      this.serviceContacts.findNewUsers();
    };
    Events.on(EVENTS.CONNECTED_XMPP, resume);
    Events.on(EVENTS.RECONNECT_SUCCESS_XMPP, resume);
    EventBus.on(appEventNames.CONTACTS_SYNCHRONIZED, () => this.serviceContacts.findNewUsers());
    if (ConnectionStore.connectedOverXMPP) {
      // Race: a large company's saved data can take longer to read than the first connection to open.
      resume();
    }
  }

  /** By name. A changed name comes with a new list of contacts, so the contacts themselves need not be watched. */
  @computed get renderedContacts(): Contact[] {
    const { contacts } = this;
    return untracked(() => Contact.sortContacts(contacts));
  }

  @computed({ keepAlive: true, equals: compareShallow })
  private get contactsByJid(): ReadonlyMap<Addr | null, Contact> {
    return firstBy(this.contacts, ({ jid }) => jid);
  }

  @computed({ keepAlive: true }) private get contactsByMobileId(): ReadonlyMap<string | null, Contact> {
    const { contacts } = this;
    // A contact keeps its id in the address book, so thousands of them need not be watched.
    return untracked(() => firstBy(contacts, ({ mobileId }) => mobileId));
  }

  getContactById(id: Id | null | undefined): Contact | undefined {
    return this.contacts.find((contact) => contact.id === id);
  }

  getContactByJid(jid: Addr | null | undefined): Contact | undefined {
    return jid ? this.contactsByJid.get(jid) : undefined;
  }

  getContactByMobileId(mobileId: string | null | undefined): Contact | undefined {
    return mobileId ? this.contactsByMobileId.get(mobileId) : undefined;
  }

  /** The contact of the list for one that may be a copy of it, or come from the service. */
  findOriginal({ id, mobileId }: Contact): Contact | undefined {
    return mobileId
      ? this.getContactByMobileId(mobileId)
      : this.contacts.find((contact) => contact.isNamedByService && contact.id === id);
  }

  /** How much of what is to be uploaded the service has, in per cent. */
  @computed get syncProgress(): number {
    if (this.contactsToSyncNumber === 0) {
      return 0;
    }
    const synced = this.batches.filter(({ syncState }) => syncState === SYNC_STATES.SYNCED);
    return Math.min(100, Math.round((synced.length * SYNC_BATCH_SIZE * 100) / this.contactsToSyncNumber));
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
      // Retry: with the next connection.
      this.sync.isReadingDue = true;
      return false;
    }
    if (!syncOnlyIfNotPermitted) {
      if (state === GATHERING || state === SYNCING) {
        this.sync.isReadingDue = true;
      } else if (state === SYNC_ERROR) {
        // Stale: the queue may be older than the change that has led here.
        this.sync.isReadingDue = true;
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
    this.gatherProgress = 0;
  }

  private async connect(force: boolean): Promise<boolean> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    this.resetState();
    const isPermitted = await this.checkContactsPermission();
    if (!isPermitted || session !== userStore.uniqueLocalId) {
      return false;
    }
    // Duplicate: a second tap may have connected the address book already.
    if (this.state === NOT_PERMITTED) {
      runInAction(() => {
        this.userGaveConsent = true;
        // The upload's answers tell who of them are users.
        this.lastLookAt = Date.now();
        this.state = NOT_LOADED;
      });
      this.gatherPhoneContacts(force);
    }
    return true;
  }
}
