/*
 * Turns one entry of the phone's address book into the record that is uploaded. Numbers and e-mail
 * addresses are first rid of empty values and repetitions, then their labels are converted to the
 * service's types. Missing texts become empty strings.
 */
import type { ContactUpload } from 'core-client';
import type { PhoneContact } from '../../platform/contacts/phoneContacts';
import { removeWhitespaces } from '../phones/stringHelpers';
import { convertRawAddressType, convertRawEmailType, convertRawPhoneType } from './entryTypes';

/** What the service is told of an entry of the phone's address book. */
export function readPhoneContact(entry: PhoneContact): ContactUpload {
  // The bare form serves only for comparing; the number goes out as it was written. '+49 (30) 12'
  // and '493012' are one number, while '30-12' and '3012' stay two, since hyphens are kept.
  const phones = firstOfEach(entry.phoneNumbers, (number) => number.replace(/[\s+()]/g, ''));
  const emails = firstOfEach(entry.emailAddresses, removeWhitespaces);
  return {
    mobile_contact_id: entry.identifier,
    name: entry.displayName ?? '',
    company_name: entry.organizationName ?? '',
    homepage: entry.urlAddresses.find(({ label }) => label === 'homepage')?.value ?? '',
    birth_date: entry.birthday ?? '',
    phone_numbers: phones.map(({ label, value }) => ({
      phone_number: value,
      type: convertRawPhoneType(label),
    })),
    email_addresses: emails.map(({ label, value }) => ({
      email_address: value,
      type: convertRawEmailType(label),
    })),
    addresses: entry.postalAddresses.map(({ label, value }) => ({
      street: value.street ?? '',
      postal_code: value.postalCode ?? '',
      city: value.city ?? '',
      state: value.state ?? '',
      country: value.country ?? '',
      type: convertRawAddressType(label),
    })),
  };
}

/** Address books often hold a number twice, written in two ways. */
function firstOfEach<Entry extends { value: string }>(
  entries: readonly Entry[],
  bare: (value: string) => string,
): Entry[] {
  // Empty values go first, or they would be uploaded as entries.
  const filled = entries.filter(({ value }) => value);
  if (filled.length < 2) {
    return filled;
  }
  const keys = filled.map(({ value }) => bare(value));
  // An entry stays only where its key occurs first: keys [a, b, a] keep places 0 and 1. The label
  // of the later one is lost with it.
  return filled.filter((_, place) => keys.indexOf(keys[place]!) === place);
}
