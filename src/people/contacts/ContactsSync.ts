import { action, runInAction } from 'mobx';
import { DEVICE_ID_STORAGE_KEY } from '../../app/appConstants';
import { createCustomError, handleApiError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { readRecords } from '../../app/records/readRecords';
import { getCoreClient } from '../../app/session/coreClient';
import { installationId } from '../../app/session/installationId';
import { toText } from '../../app/state/model';
import { StorePart } from '../../app/stores/StorePart';
import { type PhoneContact, phoneContacts } from '../../platform/contacts/phoneContacts';
import { storage } from '../../platform/storage/storage';
import { Contact } from './Contact';
import type { ContactsStore } from './ContactsStore';
import { CONTACT_STATES, GATHER_BATCH_SIZE, SYNC_BATCH_SIZE, SYNC_STATES } from './contactConstants';
import { readPhoneContact } from './readPhoneContact';
import { SyncBatch } from './SyncBatch';

const { GATHERING, SYNCING, GATHERED_AND_SYNCED, SYNC_ERROR } = CONTACT_STATES;

/**
 * Brings the phone's address book to the service, in two steps: it is gathered whole, which queues what is new or
 * changed, and then uploaded. Only the second step can be resumed: half an address book would make the other half
 * look deleted.
 */
export class ContactsSync extends StorePart<
  ContactsStore,
  | 'batches'
  | 'contacts'
  | 'contactsToSyncNumber'
  | 'gatheredContactsMobileId'
  | 'gatherProgress'
  | 'getContactByMobileId'
  | 'isGatheredToEnd'
  | 'serviceContacts'
  | 'state'
> {
  /** Something may have changed in the address book after it was read. */
  isReadingDue = false;
  /** Names what is under way. Stale response: one that was asked for in an earlier step is dropped. */
  private step = {};
  private deviceId: Promise<string> | undefined;

  /** Reads the address book, and then uploads what the service doesn't have yet. Never fails. */
  async gatherPhoneContacts(force = false): Promise<void> {
    if (this.store.state === GATHERING) {
      return;
    }
    const wasSynced = this.store.state === GATHERED_AND_SYNCED;
    this.resetSync();
    const { step } = this;
    this.store.state = GATHERING;
    this.store.gatherProgress = 0;
    this.isReadingDue = false;
    const toSync = new Set<Contact>();
    let gathered = new Set<string>();
    try {
      let count: number;
      let countAfter = await phoneContacts.getCount();
      do {
        count = countAfter;
        gathered = await this.readEntries(step, count, wasSynced, toSync);
        // Race: an entry deleted meanwhile moves others into a page that is read already, and they would look deleted.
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

  /** Yields the ids of all entries. The contacts that have to be uploaded are added to `toSync`. */
  private async readEntries(
    step: object,
    count: number,
    wasSynced: boolean,
    toSync: Set<Contact>,
  ): Promise<Set<string>> {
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
        // Each new list redraws the screens, so one is made only when it would be twice as long. At the end also for
        // changed contacts alone, since sorting and searching are cached for each list.
        if (isEnd ? toSync.size > 0 : added.length > this.store.contacts.length) {
          this.store.contacts = [...this.store.contacts, ...added];
          added = [];
        }
        this.store.gatherProgress = Math.floor(((offset + size) * 100) / count);
        // Lets the app react to the user in between.
        await new Promise((resolve) => setTimeout(resolve));
        this.throwUnlessCurrent(step);
      }
    }
    return gathered;
  }

  /** Uploads the queue, one batch after another. Never fails: the state tells. */
  async syncBatches(force = false): Promise<void> {
    const { step } = this;
    this.store.state = SYNCING;
    const gathered = new Set(this.store.gatheredContactsMobileId);
    const deleted = new Set(
      this.store.contacts.filter(({ mobileId }) => mobileId !== null && !gathered.has(mobileId)),
    );
    const removed = Array.from(deleted, ({ mobileId }) => mobileId!);
    const waiting = this.store.batches.filter(({ syncState }) => syncState === SYNC_STATES.NOT_SYNCED);
    try {
      for (const batch of waiting.length === 0 && removed.length > 0 ? [new SyncBatch()] : waiting) {
        await this.syncBatch(batch, removed, force);
        // Not before the service has answered: a retry finds the deleted ones by their still being here.
        if (deleted.size > 0) {
          this.store.contacts = this.store.contacts.filter((contact) => !deleted.has(contact));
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
        this.store.serviceContacts.dropDuplicates();
        this.store.state = GATHERED_AND_SYNCED;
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
          contacts_size: this.store.contactsToSyncNumber,
          contacts_batch: { device_id, saved, removed: [...removed] },
        },
        force,
      );
      this.throwUnlessCurrent(step);
      runInAction(() => {
        readRecords(succeeded, (record) =>
          this.store
            .getContactByMobileId(record.mobile_contact_id)
            ?.enrichLocalContact(Contact.deserializeApiContact(record)),
        );
        batch.changeSyncState(SYNC_STATES.SYNCED);
      });
    } catch (error) {
      batch.changeSyncState(SYNC_STATES.NOT_SYNCED);
      throw error;
    }
  }

  /** Uploads what the service doesn't have yet. Fallback: reads the address book anew. Never fails. */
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
    if (!held || !this.store.isGatheredToEnd || this.store.batches.length === 0) {
      await this.gatherPhoneContacts(true);
      return;
    }
    runInAction(() => {
      // Lost response: a batch that the service has without our having its answer is sent again, since only the answer
      // tells who of the contacts are users.
      this.store.batches = this.store.batches.filter(
        ({ id, syncState }) => syncState !== SYNC_STATES.SYNCED || !held.includes(id),
      );
      for (const batch of this.store.batches) {
        batch.changeSyncState(SYNC_STATES.NOT_SYNCED);
      }
    });
    await this.syncBatches();
  }

  /** Cancels what is under way. */
  @action resetSync(): void {
    this.step = {};
    this.store.contactsToSyncNumber = 0;
    this.store.gatheredContactsMobileId = [];
    this.store.batches = [];
    this.store.isGatheredToEnd = false;
  }

  /** Adds the contacts that have to be uploaded to `toSync`, and the new ones to `added` as well. */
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
        // Duplicate: the address book has changed meanwhile, and the entry has moved into the next page.
        continue;
      }
      gathered.add(identifier);
      const known = this.store.getContactByMobileId(identifier);
      if (!known) {
        const contact = Contact.deserializeRawContact(entry);
        added.push(contact);
        toSync.add(contact);
        // Cached: saving the contacts would otherwise make thousands of these texts at once.
        toText(contact);
        continue;
      }
      known.replaceNonSyncData(entry);
      // Without the service's id, the answer to its upload was lost.
      if (!wasSynced || !known.isNamedByService || !known.isEqualToSync(readPhoneContact(entry))) {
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
    this.store.batches = batches;
    this.store.contactsToSyncNumber = toSync.length;
    this.store.gatheredContactsMobileId = [...gathered];
    this.store.isGatheredToEnd = true;
  }

  private throwUnlessCurrent(step: object): void {
    if (step !== this.step) {
      throw createCustomError({ cancelled: true });
    }
  }

  private fail(step: object, error: unknown): void {
    if (step === this.step) {
      handleApiError({ error, errorHandled: true });
      this.store.state = SYNC_ERROR;
    }
  }

  /** Identifies the phone, and not its user: the service deletes the contacts that this phone reports as removed. */
  private getDeviceId(): Promise<string> {
    this.deviceId ??= readDeviceId().catch((error) => {
      this.deviceId = undefined;
      throw error;
    });
    return this.deviceId;
  }

  resetState(): void {
    this.resetSync();
    this.isReadingDue = false;
  }
}

async function readDeviceId(): Promise<string> {
  return installationId(DEVICE_ID_STORAGE_KEY, await storage.read(DEVICE_ID_STORAGE_KEY));
}
