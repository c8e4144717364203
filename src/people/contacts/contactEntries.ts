/*
 * Converts e-mail and postal addresses between the service's records and the flat entries that the
 * app works with. Reading gives each entry a fresh local id and turns missing values into empty
 * strings; writing nests type and label again and leaves the id out. An entry that is written and
 * read back therefore has the same content under another id.
 */
import type { ContactFieldType, ContactUpload } from 'core-client';
import { makeLocalId } from '../../app/localId';

interface ContactEntry {
  /** Tells the entry apart in lists. */
  readonly id: string;
  readonly type: string;
  readonly label: string;
}

export interface ContactEmail extends ContactEntry {
  readonly email: string;
}

export interface ContactAddress extends ContactEntry {
  readonly street: string;
  readonly postCode: string;
  readonly city: string;
  readonly state: string;
  readonly country: string;
}

type EmailRecord = ContactUpload['email_addresses'][number];
type AddressRecord = ContactUpload['addresses'][number];

/**
 * Both fields may be missing: an empty record gives an entry with '' for address, type and label.
 */
export function deserializeEmail({ email_address, type }: Partial<EmailRecord>): ContactEmail {
  return { ...newEntry(type), email: email_address ?? '' };
}

export function serializeEmail({ email, type, label }: ContactEmail): EmailRecord {
  return { email_address: email, type: { value: type, label } };
}

export function deserializeAddress(record: AddressRecord): ContactAddress {
  return {
    ...newEntry(record.type),
    street: record.street ?? '',
    postCode: record.postal_code ?? '',
    city: record.city ?? '',
    state: record.state ?? '',
    country: record.country ?? '',
  };
}

export function serializeAddress(address: ContactAddress): AddressRecord {
  const { street, postCode, city, state, country, type, label } = address;
  return { street, postal_code: postCode, city, state, country, type: { value: type, label } };
}

/**
 * The id is made anew on every call, so it can't be used to match entries from two readings of one
 * record.
 */
function newEntry(type: ContactFieldType | undefined): ContactEntry {
  return { id: makeLocalId(), type: type?.value ?? '', label: type?.label ?? '' };
}
