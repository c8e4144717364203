import { action, computed, runInAction } from 'mobx';
import { DEVICE_ID_STORAGE_KEY } from '../../app/appConstants';
import { createCustomError, handleApiError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { readRecords } from '../../app/records/readRecords';
import { getCoreClient } from '../../app/session/coreClient';
import { installationId } from '../../app/session/installationId';
import { observed, saved, savedList, toText } from '../../app/state/model';
import { type PhoneContact, phoneContacts } from '../../platform/contacts/phoneContacts';
import { storage } from '../../platform/storage/storage';
import { Contact } from './Contact';
import { ContactList } from './ContactList';
import { CONTACT_STATES, GATHER_BATCH_SIZE, SYNC_BATCH_SIZE, SYNC_STATES } from './contactConstants';
import { readPhoneContact } from './readPhoneContact';
import { SyncBatch } from './SyncBatch';

const { GATHERING, SYNCING, GATHERED_AND_SYNCED, SYNC_ERROR } = CONTACT_STATES;

/**
 * Brings the phone's address book to the service, in two steps: it is gathered whole, which queues what is new or
 * changed, and then uploaded. Only the second step can be resumed: half an address book would make the other half
 * look deleted.
 */
export abstract class ContactsSync extends ContactList {
  /** The queue. */
  @savedList(() => SyncBatch) accessor batches: readonly SyncBatch[] = [];
  /** The queue holds all that was to be found: an earlier version may have left one that doesn't. */
  @saved accessor isGatheredToEnd = false;
  @saved accessor contactsToSyncNumber = 0;
  /** Everybody in the address book: other contacts have been deleted from it. */
  @saved accessor gatheredContactsMobileId: readonly string[] = [];

  /** How much of the address book is read, in per cent. */
  @observed accessor gatherProgress = 0;
  /** Something may have changed in the address book after it was read. */
  protected isReadingDue = false;
  /** What is under way. Whatever an earlier step still gets answered counts for nothing. */
  private step = {};
  private deviceId: Promise<string> | undefined;

  /** How much of the queue the service has, in per cent. */
  @computed get syncProgress(): number {
    if (this.contactsToSyncNumber === 0) {
      return 0;
    }
    const synced = this.batches.filter(({ syncState }) => syncState === SYNC_STATES.SYNCED);
    return Math.min(100, Math.round((synced.length * SYNC_BATCH_SIZE * 100) / this.contactsToSyncNumber));
  }

  /** Reads the address book, and then uploads what the service doesn't have yet. Never fails. */
  async gatherPhoneContacts(force = false): Promise<void> {
    if (this.state === GATHERING) {
      return;
    }
    const wasSynced = this.state === GATHERED_AND_SYNCED;
    this.resetSync();
    const { step } = this;
    this.state = GATHERING;
    this.gatherProgress = 0;
    this.isReadingDue = false;
    const toSync = new Set<Contact>();
    let gathered = new Set<string>();
    try {
      let count: number;
      let countAfter = await phoneContacts.getCount();
      do {
        count = countAfter;
        gathered = await this.readEntries(count, wasSynced, toSync);
        // A deletion moves others into a page that was read before, and they would look deleted, too.
        countAfter = await phoneContacts.getCount();
      } while (step === this.step && countAfter !== count);
    } catch (error) {
      this.fail(step, error);
      return;
    }
    if (step === this.step) {
      this.queue(
        gathered,
        Array.from(toSync).filter(({ mobileId }) => gathered.has(mobileId!)),
      );
      await this.syncBatches(force);
    }
  }

  /** Yields whom the address book has; those of them go to `toSync` of whom the service has to hear. */
  private async readEntries(count: number, wasSynced: boolean, toSync: Set<Contact>): Promise<Set<string>> {
    const { step } = this;
    const gathered = new Set<string>();
    let entries: PhoneContact[] = [];
    let added: Contact[] = [];
    for (let offset = 0; offset < count; offset += GATHER_BATCH_SIZE) {
      const size = Math.min(GATHER_BATCH_SIZE, count - offset);
      entries.push(...(await phoneContacts.getRange(offset, size)));
      this.throwUnlessCurrent(step);
      const isEnd = offset + size === count;
      if (entries.length >= SYNC_BATCH_SIZE || isEnd) {
        this.takeOver(entries, gathered, wasSynced, toSync, added);
        entries = [];
        // Lists on the screen follow the contacts, and drawing thousands anew is dear: so only when there are twice as
        // many. At the end also when only some of them are others now: lists are searched by what they hold.
        if (isEnd ? toSync.size > 0 : added.length > this.contacts.length) {
          this.contacts = [...this.contacts, ...added];
          added = [];
        }
        this.gatherProgress = Math.floor(((offset + size) * 100) / count);
        // The user goes on using the app.
        await new Promise((resolve) => setTimeout(resolve));
        this.throwUnlessCurrent(step);
      }
    }
    return gathered;
  }

  /** Uploads the queue, one batch after another. Never fails: the state tells. */
  async syncBatches(force = false): Promise<void> {
    const { step } = this;
    this.state = SYNCING;
    const gathered = new Set(this.gatheredContactsMobileId);
    const deleted = new Set(
      this.contacts.filter(({ mobileId }) => mobileId !== null && !gathered.has(mobileId)),
    );
    const removed = Array.from(deleted, ({ mobileId }) => mobileId!);
    const waiting = this.batches.filter(({ syncState }) => syncState === SYNC_STATES.NOT_SYNCED);
    try {
      for (const batch of waiting.length === 0 && removed.length > 0 ? [new SyncBatch()] : waiting) {
        await this.syncBatch(batch, removed, force);
        // Not before the service knows: a later attempt finds the deleted ones by their still being here.
        if (deleted.size > 0) {
          this.contacts = this.contacts.filter((contact) => !deleted.has(contact));
          deleted.clear();
        }
      }
    } catch (error) {
      this.fail(step, error);
      return;
    }
    if (step === this.step) {
      runInAction(() => {
        this.resetSync();
        if (this.hasOthers) {
          this.setOthers(this.others);
        }
        this.state = GATHERED_AND_SYNCED;
      });
      EventBus.emit(appEventNames.CONTACTS_SYNCHRONIZED);
      if (this.isReadingDue) {
        await this.gatherPhoneContacts();
      }
    }
  }

  async syncBatch(batch: SyncBatch, removed: readonly string[] = [], force = false): Promise<void> {
    const { step } = this;
    batch.changeSyncState(SYNC_STATES.SYNCING);
    try {
      const { ContactService } = await getCoreClient();
      const device_id = await this.getDeviceId();
      this.throwUnlessCurrent(step);
      const saved = batch.contacts.map((contact) => contact.serializeToSync());
      const { succeeded } = await ContactService.synchronizeContactsBatch(
        {
          batch_id: batch.id,
          batch_size: batch.size,
          contacts_size: this.contactsToSyncNumber,
          contacts_batch: { device_id, saved, removed: [...removed] },
        },
        force,
      );
      this.throwUnlessCurrent(step);
      runInAction(() => {
        readRecords(succeeded, (record) =>
          this.getContactByMobileId(record.mobile_contact_id)?.enrichLocalContact(
            Contact.deserializeApiContact(record),
          ),
        );
        batch.changeSyncState(SYNC_STATES.SYNCED);
      });
    } catch (error) {
      batch.changeSyncState(SYNC_STATES.NOT_SYNCED);
      throw error;
    }
  }

  /** Goes on where the service left off, or begins anew if nobody knows where that was. Never fails. */
  async resumeSync(): Promise<void> {
    this.step = {};
    const { step } = this;
    let held: readonly string[] | undefined;
    try {
      const { ContactService } = await getCoreClient();
      const deviceId = await this.getDeviceId();
      const { device_id, batch_content_ids = [] } = await ContactService.resumeSynchronization(deviceId);
      held = device_id === deviceId ? batch_content_ids : undefined;
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
    if (step !== this.step) {
      return;
    }
    if (!held || !this.isGatheredToEnd || this.batches.length === 0) {
      await this.gatherPhoneContacts(true);
      return;
    }
    runInAction(() => {
      this.batches = this.batches.filter(({ id }) => !held.includes(id));
      for (const batch of this.batches) {
        batch.changeSyncState(SYNC_STATES.NOT_SYNCED);
      }
    });
    await this.syncBatches();
  }

  /** Gives up whatever is under way. */
  @action resetSync(): void {
    this.step = {};
    this.contactsToSyncNumber = 0;
    this.gatheredContactsMobileId = [];
    this.batches = [];
    this.isGatheredToEnd = false;
  }

  /** Those of whom the service has to hear go to `toSync`, and those who are new to `added` as well. */
  @action private takeOver(
    entries: readonly PhoneContact[],
    gathered: Set<string>,
    wasSynced: boolean,
    toSync: Set<Contact>,
    added: Contact[],
  ): void {
    for (const entry of entries) {
      const { identifier } = entry;
      if (gathered.has(identifier)) {
        // The address book has changed meanwhile, and the entry has moved into the next page.
        continue;
      }
      gathered.add(identifier);
      const known = this.getContactByMobileId(identifier);
      if (!known) {
        const contact = Contact.deserializeRawContact(entry);
        added.push(contact);
        toSync.add(contact);
        // It is kept until the contact is saved, which would otherwise have to make thousands of them at once.
        toText(contact);
        continue;
      }
      known.replaceNonSyncData(entry);
      if (!wasSynced || !known.isEqualToSync(readPhoneContact(entry))) {
        known.replaceDataToSync(Contact.deserializeRawContact(entry));
        toSync.add(known);
      }
    }
  }

  @action private queue(gathered: ReadonlySet<string>, toSync: readonly Contact[]): void {
    const batches: SyncBatch[] = [];
    for (let place = 0; place < toSync.length; place += SYNC_BATCH_SIZE) {
      const contacts = toSync.slice(place, place + SYNC_BATCH_SIZE);
      batches.push(Object.assign(new SyncBatch(), { contacts }));
    }
    this.batches = batches;
    this.contactsToSyncNumber = toSync.length;
    this.gatheredContactsMobileId = [...gathered];
    this.isGatheredToEnd = true;
  }

  private throwUnlessCurrent(step: object): void {
    if (step !== this.step) {
      throw createCustomError({ cancelled: true });
    }
  }

  private fail(step: object, error: unknown): void {
    if (step === this.step) {
      handleApiError({ error, errorHandled: true });
      this.state = SYNC_ERROR;
    }
  }

  /** Names this phone to the service, whoever uses it: it deletes what this phone says is gone from its address book. */
  private getDeviceId(): Promise<string> {
    this.deviceId ??= readDeviceId().catch((error) => {
      this.deviceId = undefined;
      throw error;
    });
    return this.deviceId;
  }
}

async function readDeviceId(): Promise<string> {
  return installationId(DEVICE_ID_STORAGE_KEY, await storage.read(DEVICE_ID_STORAGE_KEY));
}
