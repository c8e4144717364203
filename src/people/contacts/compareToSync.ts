/*
 * Compares contact entries held by the app with those in the form that the service takes. A list
 * comparison walks both sides by position and leaves each pair to one of the entry comparisons,
 * which check the values and then the type with its label. Local entry ids play no part, so
 * entries that differ only in them count as the same.
 */
import type { ContactFieldType, ContactUpload } from 'core-client';
import type { ContactPhoneNumber } from './ContactPhoneNumber';
import type { ContactAddress, ContactEmail } from './contactEntries';

type Text = string | null | undefined;

/** All empty values are the same. */
export function isSame(one: Text, other: Text): boolean {
  // Null, undefined and '' equal one another, while '' and 'Berlin' differ.
  return one === other || (!one && !other);
}

export function areSame<Held, Sent>(
  held: readonly Held[],
  sent: readonly Sent[],
  isSameEntry: (one: Held, other: Sent) => boolean,
): boolean {
  // Order counts: [a, b] against [b, a] is a difference. The length is compared first, so every
  // place in the held list also exists in the sent one.
  return held.length === sent.length && held.every((entry, place) => isSameEntry(entry, sent[place]!));
}

export function isSamePhone(
  phone: ContactPhoneNumber,
  { phone_number, type }: ContactUpload['phone_numbers'][number],
): boolean {
  return isSame(phone.number, phone_number) && isSameType(phone, type);
}

export function isSameEmail(
  email: ContactEmail,
  { email_address, type }: ContactUpload['email_addresses'][number],
): boolean {
  return isSame(email.email, email_address) && isSameType(email, type);
}

export function isSameAddress(address: ContactAddress, other: ContactUpload['addresses'][number]): boolean {
  return (
    isSame(address.street, other.street) &&
    isSame(address.postCode, other.postal_code) &&
    isSame(address.city, other.city) &&
    isSame(address.state, other.state) &&
    isSame(address.country, other.country) &&
    isSameType(address, other.type)
  );
}

/**
 * The label counts even when the type agrees: OTHER with 'Boat' is not OTHER with 'Cabin'.
 */
function isSameType(entry: { type: Text; label: Text }, { value, label }: ContactFieldType): boolean {
  return isSame(entry.type, value) && isSame(entry.label, label);
}
