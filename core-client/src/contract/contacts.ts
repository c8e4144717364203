import type { Addr, Id } from './values.ts';

export interface ContactFieldType {
  value: string;
  label: string;
}

export interface ContactPhone {
  phone_number: string;
  type: ContactFieldType;
}

export interface ContactDetails<Phone = ContactPhone> {
  mobile_contact_id: Id;
  name: string;
  company_name: string;
  homepage: string;
  birth_date: string;
  phone_numbers: Phone[];
  email_addresses: { email_address: string; type: ContactFieldType }[];
  addresses: {
    street: string;
    postal_code: string;
    city: string;
    state: string;
    country: string;
    type: ContactFieldType;
  }[];
}

export type ContactUpload = ContactDetails;

/** Matched by the service to a team user or a customer, where there is one. */
export interface ContactRecord extends ContactDetails<ContactPhone & { normalized_phone_number: string }> {
  contact_id: Id;
  user_id?: Id;
  user_jid?: Addr;
  participant_jid?: Addr;
  conversation_ids?: Id[];
}

export interface ContactsBatch {
  batch_id: Id;
  batch_size: number;
  contacts_size: number;
  /** `removed`: mobile contact ids. */
  contacts_batch: { device_id: Id; saved: ContactUpload[]; removed: Id[] };
}

export interface ContactService {
  synchronizeContactsBatch(batch: ContactsBatch, force: boolean): Promise<{ succeeded?: ContactRecord[] }>;
  /** The device that synchronised last, and the batches the service holds of it. */
  resumeSynchronization(deviceId: Id): Promise<{ device_id: Id; batch_content_ids?: Id[] }>;
  /** `page`: from 0. */
  getSynchronizedContacts(page: number): Promise<{ data: ContactRecord[] }>;
  searchContacts(text: string): Promise<{ data: ContactRecord[] }>;
}
