import { action } from 'mobx';
import { Model, saved, savedList } from '../../app/state/model';
import { randomUUID } from '../../platform/device/randomUUID';
import { Contact } from './Contact';
import { SYNC_STATES, type SyncState } from './contactConstants';

/** Contacts that go to the service in one request. */
export class SyncBatch extends Model {
  /** By it the service tells after an interruption which batches it has. */
  @saved accessor id = randomUUID();
  @savedList(() => Contact) accessor contacts: readonly Contact[] = [];
  @saved accessor syncState: SyncState = SYNC_STATES.NOT_SYNCED;

  get size(): number {
    return this.contacts.length;
  }

  @action changeSyncState(state: SyncState): void {
    this.syncState = state;
    for (const contact of this.contacts) {
      contact.syncState = state;
    }
  }
}
