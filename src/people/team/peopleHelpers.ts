import { upperFirst } from '../../app/language/upperFirst';
import { makeLocalId } from '../../app/localId';
import { sortByKey } from '../../app/sortByKey';
import type { Contact } from '../contacts/Contact';
import type { PhoneNumber } from '../phones/PhoneNumber';
import type { Person } from './Person';

/** A person is kept when one of the filters matches. */
export interface PeopleFilters {
  name?: string;
  email?: string;
  /** The beginning of the first or last name. */
  mention?: string;
}

/** A phone number in a list, with the name and picture of its owner. */
export interface NumberRow {
  id: string;
  name: string;
  number: string;
  avatar: string | null;
}

export function matchesFilters(person: Person, { name, email, mention }: PeopleFilters): boolean {
  return (
    has(person.name, name, 'includes') ||
    has(person.email, email, 'includes') ||
    has(person.firstName, mention, 'startsWith') ||
    has(person.lastName, mention, 'startsWith')
  );
}

function has(text: string | null, wanted: string | undefined, place: 'includes' | 'startsWith'): boolean {
  return Boolean(text) && wanted !== undefined && text!.toLowerCase()[place](wanted.toLowerCase());
}

export function filterPeople(
  people: readonly (Person | null | undefined)[],
  filters: PeopleFilters,
): Person[] {
  return people.filter((person): person is Person => Boolean(person && matchesFilters(person, filters)));
}

export function peopleMatchingNumber(people: readonly Person[], text: string): NumberRow[] {
  return numbersContaining(
    text,
    people,
    ({ number }) => number,
    ({ label }) => label,
  );
}

/** Contacts who are users of the service are among the people. */
export function contactsMatchingNumber(contacts: readonly Contact[], text: string): NumberRow[] {
  return numbersContaining(
    text,
    contacts.filter(({ userId }) => !userId),
    ({ normalizedNumber }) => normalizedNumber,
    ({ label, type }) => label || type,
  );
}

interface PhoneOwner<Phone> {
  name: string;
  avatar: string | null;
  phones: readonly Phone[];
}

function numbersContaining<Phone extends PhoneNumber>(
  text: string,
  owners: readonly PhoneOwner<Phone>[],
  numberOf: (phone: Phone) => string,
  labelOf: (phone: Phone) => string,
): NumberRow[] {
  if (!text) {
    return [];
  }
  const rows = owners.flatMap(({ name, avatar, phones }) => {
    const matching = phones.filter((phone) => numberOf(phone)?.includes(text));
    return matching.map((phone) => ({
      id: makeLocalId(),
      name: matching.length > 1 ? `${name} (${upperFirst(labelOf(phone).toLowerCase())})` : name,
      number: numberOf(phone),
      avatar,
    }));
  });
  return sortByKey(rows, ({ name }) => name.toLowerCase());
}

/** What a chat presence shows of a user who is away from the app. */
export function convertPersonPresenceToShowStatus(isInactive: boolean): 'away' | undefined {
  return isInactive ? 'away' : undefined;
}
