import type { PhoneContact, PhoneContacts } from '../phoneContacts';

const listeners = new Set<() => void>();
let book: PhoneContact[] = [];
let isAuthorized = true;

/** Sets the entries of the phone's address book. Missing fields are empty. */
export function setPhoneContacts(contacts: (Partial<PhoneContact> & { identifier: string })[]): void {
  book = contacts.map((contact) => ({
    phoneNumbers: [],
    emailAddresses: [],
    urlAddresses: [],
    postalAddresses: [],
    ...contact,
  }));
  for (const listener of listeners) {
    listener();
  }
}

/** Whether the user grants access to the address book, in the settings and when asked. */
export function setPhoneContactsAccess(isGiven: boolean): void {
  isAuthorized = isGiven;
}

export const phoneContacts = {
  isAuthorized: async () => isAuthorized,
  requestAccess: async () => isAuthorized,
  getCount: jest.fn(async () => book.length),
  getRange: jest.fn(async (offset: number, count: number) => book.slice(offset, offset + count)),
  onChange(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
  showCard: jest.fn(async () => {}),
} satisfies PhoneContacts;
