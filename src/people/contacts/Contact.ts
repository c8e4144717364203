import type { Addr, ContactRecord, ContactUpload, Id } from 'core-client';
import { action } from 'mobx';
import { PRESENCE_STATUS, type PresenceStatus } from '../../app/appConstants';
import { makeLocalId } from '../../app/localId';
import { readId } from '../../app/records/readId';
import { readRecords } from '../../app/records/readRecords';
import { sortByKey } from '../../app/sortByKey';
import { saved, savedList } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { PhoneContact } from '../../platform/contacts/phoneContacts';
import type { ConversationPerson } from '../ConversationPeopleStore';
import { MEMBER_TYPES } from '../members/memberTypes';
import { ContactPhoneNumber } from './ContactPhoneNumber';
import { areSame, isSame, isSameAddress, isSameEmail, isSamePhone } from './compareToSync';
import { INVITE_STATES, type InviteState, SYNC_STATES, type SyncState } from './contactConstants';
import {
  type ContactAddress,
  type ContactEmail,
  deserializeAddress,
  deserializeEmail,
  serializeAddress,
  serializeEmail,
} from './contactEntries';
import { getEmailDomain } from './emailHelpers';
import { type ConversationInviteData, getConversationInviteData } from './getConversationInviteData';
import { readPhoneContact } from './readPhoneContact';

/** A person of the phone's address book, or one whom the user has typed in to invite. */
export class Contact extends StoreAwareModel {
  /** The service's id, as soon as it has the contact; until then the address book's. */
  @saved accessor id: Id | null = null;
  @saved accessor type = MEMBER_TYPES.CONTACT;
  /**
   * Both open the contact in the phone's own contacts app; the key is Android's. Only contacts of this phone's address book
   * have them, since on another phone the same id is another contact.
   */
  @saved accessor mobileId: string | null = null;
  @saved accessor lookupKey: string | null = null;
  @saved accessor syncState: SyncState = SYNC_STATES.NOT_SYNCED;
  /** The user or the customer whom the service has found to be this contact. */
  @saved accessor userId: Id | null = null;
  @saved accessor userJid: Addr | null = null;
  @saved accessor participantJid: Addr | null = null;
  @saved accessor conversationIds: readonly Id[] = [];
  @saved accessor name = '';
  @savedList(() => ContactPhoneNumber) accessor phones: readonly ContactPhoneNumber[] = [];
  @saved accessor emails: readonly ContactEmail[] = [];
  @saved accessor addresses: readonly ContactAddress[] = [];
  @saved accessor companyName = '';
  @saved accessor homepage = '';
  @saved accessor birthday = '';
  @saved accessor inviteStatus: InviteState = INVITE_STATES.NOT_INVITED;

  /** The picture in the address book. It isn't saved: each reading of the address book brings it again. */
  avatarBase64: string | undefined;

  override recoverState(): void {
    if (this.inviteStatus === INVITE_STATES.INVITING) {
      this.inviteStatus = INVITE_STATES.NOT_INVITED;
    }
  }

  /** Tells the contact apart in lists. */
  get key(): string {
    return this.mobileId ?? `service ${this.id}`;
  }

  get isNamedByService(): boolean {
    return this.id !== null && this.id !== this.mobileId;
  }

  get jid(): Addr | null {
    return this.userJid ?? this.participantJid;
  }

  get conversationPerson(): ConversationPerson | null {
    // Most contacts are no users, and a placeholder for each would slow long lists down.
    const person = this.jid && this.stores.conversationPeopleStore.getConversationPersonByJid(this.jid);
    return person && !person.isUnknown ? person : null;
  }

  /** What lists call the contact: an address book has entries without a name. */
  get listedName(): string {
    return this.name || this.companyName || this.phones[0]?.number || this.emails[0]?.email || '';
  }

  get displayName(): string {
    return this.conversationPerson?.name ?? this.name;
  }

  get avatar(): string | null {
    const picture = this.avatarBase64 ? `data:image/*;base64,${this.avatarBase64}` : null;
    return this.conversationPerson?.avatar ?? picture;
  }

  get presenceStatus(): PresenceStatus {
    return this.conversationPerson?.presenceStatus ?? PRESENCE_STATUS.UNAVAILABLE;
  }

  get isFreeToCall(): boolean {
    const person = this.conversationPerson;
    return Boolean(this.userJid || (person && 'hasOnlineResources' in person && person.hasOnlineResources));
  }

  get nameBySpace(): string[] {
    return this.name.split(' ').filter(Boolean);
  }

  get firstName(): string | undefined {
    return this.nameBySpace[0];
  }

  get lastName(): string {
    return this.nameBySpace.slice(1).join(' ');
  }

  /** The address at the user's own company, if there is one. */
  get emailToInvite(): string | undefined {
    const domain = getEmailDomain(this.stores.userStore.email).toLowerCase();
    const colleague = this.emails.find(({ email }) => getEmailDomain(email).toLowerCase() === domain);
    return (colleague ?? this.emails[0])?.email;
  }

  get dataToInvite(): { type: 'email' | 'sms'; data: string | undefined } {
    const email = this.emailToInvite;
    return email ? { type: 'email', data: email } : { type: 'sms', data: this.phones[0]?.number };
  }

  get dataToConversationInvite(): ConversationInviteData {
    return getConversationInviteData(this);
  }

  get canBeChatted(): boolean {
    const { email, phoneNumber } = this.dataToConversationInvite;
    return Boolean(email || phoneNumber);
  }

  get canBeCalled(): boolean {
    return Boolean(this.dataToConversationInvite.phoneNumber || this.conversationPerson?.canBeCalled);
  }

  /** Takes over what the service is told of a contact. */
  @action replaceDataToSync(other: Contact): void {
    const { name, companyName, homepage, birthday, phones, emails, addresses } = other;
    Object.assign(this, { name, companyName, homepage, birthday, phones, emails, addresses });
  }

  /** Takes over what only this phone needs. */
  replaceNonSyncData({ lookupKey, thumbnailImageData }: PhoneContact): void {
    this.lookupKey = lookupKey ?? null;
    this.avatarBase64 = thumbnailImageData;
  }

  /** Takes over what the service has found out; the rest stays as the address book has it. */
  @action enrichLocalContact(received: Contact): void {
    const { id, userId, userJid, participantJid, conversationIds } = received;
    Object.assign(this, { id, userId, userJid, participantJid, conversationIds });
    for (const { number, normalizedNumber } of received.phones) {
      const phone = this.phones.find((own) => own.number === number);
      if (phone) {
        phone.normalizedNumber = normalizedNumber;
      }
    }
  }

  /** Invites the contact to the user's team; does nothing when there is no way to. */
  async invite(): Promise<void> {
    const { data, type } = this.dataToInvite;
    if (!data) {
      return;
    }
    this.inviteStatus = INVITE_STATES.INVITING;
    try {
      await this.stores.inviteStore.sendInvite([data], type);
      this.inviteStatus = INVITE_STATES.INVITED;
    } catch (error) {
      this.inviteStatus = INVITE_STATES.NOT_INVITED;
      throw error;
    }
  }

  /** What the service is told of the contact. */
  serializeToSync(): ContactUpload {
    return {
      mobile_contact_id: this.mobileId ?? '',
      name: this.name,
      company_name: this.companyName,
      homepage: this.homepage,
      birth_date: this.birthday,
      phone_numbers: this.phones.map((phone) => phone.serialize()),
      email_addresses: this.emails.map(serializeEmail),
      addresses: this.addresses.map(serializeAddress),
    };
  }

  /**
   * Whether the service would be told the same again. Every entry of the address book is compared at each start of
   * the app, so no record is made for it.
   */
  isEqualToSync(other: ContactUpload): boolean {
    return (
      isSame(this.name, other.name) &&
      isSame(this.companyName, other.company_name) &&
      isSame(this.homepage, other.homepage) &&
      isSame(this.birthday, other.birth_date) &&
      areSame(this.phones, other.phone_numbers, isSamePhone) &&
      areSame(this.emails, other.email_addresses, isSameEmail) &&
      areSame(this.addresses, other.addresses, isSameAddress)
    );
  }

  static deserializeRawContact(entry: PhoneContact): Contact {
    const contact = Contact.deserializeDetails(readPhoneContact(entry));
    contact.id = entry.identifier;
    contact.mobileId = entry.identifier;
    contact.replaceNonSyncData(entry);
    return contact;
  }

  static deserializeApiContact(record: ContactRecord): Contact {
    const contact = Contact.deserializeDetails(record);
    contact.id = readId(record.contact_id);
    contact.userId = readId(record.user_id);
    contact.userJid = record.user_jid ?? null;
    contact.participantJid = record.participant_jid ?? null;
    contact.conversationIds = record.conversation_ids ?? [];
    return contact;
  }

  /** Somebody whom the user has typed in as an address or a number. */
  static deserializeManuallyEnteredContact({ email, phone }: { email?: string; phone?: string }): Contact {
    return Object.assign(new Contact(), {
      id: makeLocalId(),
      name: email || phone || '',
      emails: email ? [deserializeEmail({ email_address: email })] : [],
      phones: phone ? [ContactPhoneNumber.deserialize({ phone_number: phone })] : [],
    });
  }

  static sortContacts(contacts: readonly Contact[]): Contact[] {
    return sortByKey(contacts, ({ name }) => name.toLowerCase());
  }

  private static deserializeDetails(record: ContactUpload): Contact {
    const contact = new Contact();
    contact.name = record.name ?? '';
    contact.companyName = record.company_name ?? '';
    contact.homepage = record.homepage ?? '';
    contact.birthday = record.birth_date ?? '';
    contact.phones = readRecords(record.phone_numbers, ContactPhoneNumber.deserialize);
    contact.emails = readRecords(record.email_addresses, deserializeEmail);
    contact.addresses = readRecords(record.addresses, deserializeAddress);
    return contact;
  }
}
