import type { Addr, ContactRecord, Id } from 'core-client';
import { PRESENCE_STATUS, type PresenceStatus } from '../../app/appConstants';
import { readRecords } from '../../app/records/readRecords';
import { saved, savedList } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Member } from '../members/Member';
import { MEMBER_TYPES } from '../members/memberTypes';
import { ContactPhoneNumber } from './ContactPhoneNumber';

/** A person of the phone's address book. */
export class Contact extends StoreAwareModel {
  @saved accessor id: Id | null = null;
  @saved accessor type = MEMBER_TYPES.CONTACT;
  /** The user or the customer whom the service has found to be this contact. */
  @saved accessor userId: Id | null = null;
  @saved accessor userJid: Addr | null = null;
  @saved accessor participantJid: Addr | null = null;
  @saved accessor name = '';
  @savedList(() => ContactPhoneNumber) accessor phones: readonly ContactPhoneNumber[] = [];

  get jid(): Addr | null {
    return this.userJid ?? this.participantJid;
  }

  get conversationPerson(): Member | null {
    const person = this.stores.conversationPeopleStore.getConversationPersonByJid(this.jid);
    return person.isUnknown ? null : person;
  }

  get avatar(): string | null {
    return this.conversationPerson?.avatar ?? null;
  }

  get presenceStatus(): PresenceStatus {
    return this.conversationPerson?.presenceStatus ?? PRESENCE_STATUS.UNAVAILABLE;
  }

  static deserializeApiContact(record: ContactRecord): Contact {
    const contact = new Contact();
    contact.id = record.contact_id ?? null;
    contact.userId = record.user_id ?? null;
    contact.userJid = record.user_jid ?? null;
    contact.participantJid = record.participant_jid ?? null;
    contact.name = record.name ?? '';
    contact.phones = readRecords(record.phone_numbers, ContactPhoneNumber.deserialize);
    return contact;
  }
}
