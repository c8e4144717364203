import {
  addContactsChangeListener,
  Contact,
  ContactField,
  getPermissionsAsync,
  type PartialContactDetails,
  requestPermissionsAsync,
} from 'expo-contacts';
import { File } from 'expo-file-system';
import { Linking, Platform } from 'react-native';
import { kalvoraNative } from '../../../modules/kalvora-native';

export interface Labelled<Value> {
  label?: string | undefined;
  value: Value;
}

export interface PhoneContactAddress {
  street?: string | undefined;
  postalCode?: string | undefined;
  city?: string | undefined;
  state?: string | undefined;
  country?: string | undefined;
}

/** One entry of the phone's address book. */
export interface PhoneContact {
  identifier: string;
  /** Android finds the entry by it even after its identifier has changed. */
  lookupKey?: string | undefined;
  displayName?: string | undefined;
  organizationName?: string | undefined;
  /** "1990-05-17", or "--05-17" without a year. */
  birthday?: string | undefined;
  phoneNumbers: Labelled<string>[];
  emailAddresses: Labelled<string>[];
  urlAddresses: Labelled<string>[];
  postalAddresses: Labelled<PhoneContactAddress>[];
  /** Base64. */
  thumbnailImageData?: string | undefined;
}

export interface PhoneContacts {
  isAuthorized(): Promise<boolean>;
  requestAccess(): Promise<boolean>;
  /** Starts a new reading: `getRange` then yields entries as of the latest count, or newer. */
  getCount(): Promise<number>;
  /** Requests are answered in order. */
  getRange(offset: number, count: number): Promise<PhoneContact[]>;
  /**
   * Calls the listener when the address book has changed. On Android it needs the permission; one that is granted later
   * counts from the next `getCount` on. Yields the function that unsubscribes.
   */
  onChange(listener: () => void): () => void;
  /** Opens the entry in the phone's own contacts app; on iOS it has a button with this text that closes it. */
  showCard(identifier: string, lookupKey: string | undefined, closeText: string): Promise<void>;
}

const FIELDS = [
  ContactField.FULL_NAME,
  ContactField.COMPANY,
  ContactField.PHONES,
  ContactField.EMAILS,
  ContactField.URL_ADDRESSES,
  ContactField.ADDRESSES,
  ContactField.THUMBNAIL,
] as const;

/** Android has the birthday among the other dates, and rejects the field that iOS has for it. */
const BIRTHDAY_FIELD = Platform.OS === 'ios' ? ContactField.BIRTHDAY : ContactField.DATES;

type Details = PartialContactDetails<typeof FIELDS> &
  Partial<PartialContactDetails<[ContactField.BIRTHDAY, ContactField.DATES]>>;

/** The phone scans the whole address book for each request, so many entries are read at once. */
const READ_AT_ONCE = 500;

const listeners = new Set<() => void>();
let isWatching = false;
let lastRead: Promise<unknown> = Promise.resolve();
/** Cache: the entries that were read last, and the position of the first one. */
let block: { start: number; entries: Details[]; lookupKeys?: Record<string, string> | undefined } | undefined;

async function watchWhenAuthorized(): Promise<void> {
  if (!isWatching && listeners.size > 0 && (await isAuthorized()) && !isWatching) {
    isWatching = true;
    addContactsChangeListener(() => {
      for (const listener of listeners) {
        listener();
      }
    });
  }
}

async function isAuthorized(): Promise<boolean> {
  return (await getPermissionsAsync()).granted;
}

async function readRange(offset: number, count: number): Promise<PhoneContact[]> {
  if (!block || offset < block.start || offset + count > block.start + READ_AT_ONCE) {
    const entries = await readDetails({ offset, limit: Math.max(count, READ_AT_ONCE) });
    const lookupKeys = await kalvoraNative?.getContactLookupKeys(entries.map(({ id }) => id));
    block = { start: offset, entries, lookupKeys };
  }
  const { start, entries, lookupKeys } = block;
  const wanted = entries.slice(offset - start, offset - start + count);
  return Promise.all(wanted.map((entry) => toPhoneContact(entry, lookupKeys?.[entry.id])));
}

/** Fallback: Android fails for all entries when a single date is malformed, so they are read without birthdays. */
function readDetails(range: { offset: number; limit: number }): Promise<Details[]> {
  return Contact.getAllDetails([...FIELDS, BIRTHDAY_FIELD], range).catch(() =>
    Contact.getAllDetails(FIELDS, range),
  );
}

/** Missing fields are null on Android, in spite of the library's types. */
async function toPhoneContact(entry: Details, lookupKey: string | undefined): Promise<PhoneContact> {
  const birthday = entry.birthday ?? entry.dates?.find(({ label }) => label === 'birthday')?.date;
  return {
    identifier: entry.id,
    lookupKey,
    displayName: entry.fullName ?? undefined,
    organizationName: entry.company ?? undefined,
    birthday: birthday
      ? [birthday.year ?? '-', twoDigits(birthday.month), twoDigits(birthday.day)].join('-')
      : undefined,
    phoneNumbers: entry.phones.map(({ label, number }) => ({
      label: phoneLabel(label ?? undefined),
      value: number ?? '',
    })),
    emailAddresses: entry.emails.map(({ label, address }) => ({
      label: label ?? undefined,
      value: address ?? '',
    })),
    urlAddresses: entry.urlAddresses.map(({ label, url }) => ({
      label: label ?? undefined,
      value: url ?? '',
    })),
    postalAddresses: entry.addresses.map(({ label, street, postcode, city, state, region, country }) => ({
      label: label ?? undefined,
      value: {
        street: street ?? undefined,
        postalCode: postcode ?? undefined,
        city: city ?? undefined,
        state: state ?? region ?? undefined,
        country: country ?? undefined,
      },
    })),
    thumbnailImageData: entry.thumbnail ? await readPicture(entry.thumbnail) : undefined,
  };
}

function twoDigits(number: number): string {
  return String(number).padStart(2, '0');
}

function phoneLabel(label: string | undefined): string | undefined {
  return label?.replace(/^fax(Home|Work)$/, (_, place: string) => `fax_${place.toLowerCase()}`);
}

/** Fallback: an entry without its picture. */
function readPicture(address: string): Promise<string | undefined> {
  return new File(address).base64().catch(() => undefined);
}

export const phoneContacts: PhoneContacts = {
  isAuthorized,
  requestAccess: async () => (await requestPermissionsAsync()).granted,
  async getCount() {
    await lastRead;
    block = undefined;
    await watchWhenAuthorized();
    return Contact.getCount();
  },
  getRange(offset, count) {
    const read = lastRead.then(() => readRange(offset, count));
    lastRead = read.catch(() => {});
    return read;
  },
  onChange(listener) {
    listeners.add(listener);
    watchWhenAuthorized().catch(console.error);
    return () => listeners.delete(listener);
  },
  async showCard(identifier, lookupKey, closeText) {
    if (Platform.OS === 'ios') {
      await new Contact(identifier).editWithForm({ cancelButtonTitle: closeText });
    } else {
      const path = lookupKey ? `lookup/${lookupKey}/${identifier}` : identifier;
      await Linking.openURL(`content://com.android.contacts/contacts/${path}`);
    }
  },
};
