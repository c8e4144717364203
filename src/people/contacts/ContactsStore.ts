import type { Id } from 'core-client';
import { readRecords } from '../../app/records/readRecords';
import { getCoreClient } from '../../app/session/coreClient';
import { savedList } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import { Contact } from './Contact';

export class ContactsStore extends PersistedStore {
  @savedList(() => Contact) accessor contacts: readonly Contact[] = [];

  init(): void {}

  getContactById(id: Id | null | undefined): Contact | undefined {
    return this.contacts.find((contact) => contact.id === id);
  }

  /** Asks the service, and keeps nothing of the answer. */
  async searchContacts(text: string): Promise<Contact[]> {
    const { ContactService } = await getCoreClient();
    const { data } = await ContactService.searchContacts(text);
    return readRecords(data, Contact.deserializeApiContact);
  }
}
