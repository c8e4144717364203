import type { Addr } from 'core-client';
import { untracked } from 'mobx';
import { removeNonDigits } from '../phones/stringHelpers';
import type { Contact } from './Contact';

interface SearchTexts {
  addresses: string;
  namesAndNumbers: string;
}

const searchTexts = new WeakMap<readonly Contact[], readonly SearchTexts[]>();

/** Those with the text in their name, a number or an e-mail address. */
export function filterContacts(contacts: readonly Contact[], text = ''): readonly Contact[] {
  const wanted = text.trim().toLowerCase();
  if (!wanted) {
    return contacts;
  }
  const bare = withoutSigns(wanted);
  const texts = searchTextsOf(contacts);
  return contacts.filter((_, place) => {
    const { addresses, namesAndNumbers } = texts[place]!;
    return (bare && namesAndNumbers.includes(bare)) || addresses.includes(wanted);
  });
}

/** Those who are the user or the customer with this address. */
export function filterContactsByJid(contacts: readonly Contact[], jid: Addr | null | undefined): Contact[] {
  return jid
    ? contacts.filter(({ userJid, participantJid }) => userJid === jid || participantJid === jid)
    : [];
}

/**
 * Cached for each list, since every letter that is typed searches all contacts. A change of the address book makes a
 * new list, so the contacts themselves need not be watched.
 */
function searchTextsOf(contacts: readonly Contact[]): readonly SearchTexts[] {
  const known = searchTexts.get(contacts);
  if (known) {
    return known;
  }
  const texts = untracked(() => contacts.map(readSearchTexts));
  searchTexts.set(contacts, texts);
  return texts;
}

function readSearchTexts({ listedName, emails, phones }: Contact): SearchTexts {
  const addresses = emails.map(({ email }) => email);
  // Nobody types a number's blanks and brackets, so its bare digits are found as well.
  const numbers = phones.flatMap(({ number }) => [number, removeNonDigits(number)]);
  return {
    addresses: addresses.join('\n').toLowerCase(),
    namesAndNumbers: withoutSigns([listedName, ...numbers].join('\n')).toLowerCase(),
  };
}

/** The signs of addresses and numbers count for nothing in a search. */
function withoutSigns(text: string): string {
  return text.replace(/[@+]/g, '');
}
