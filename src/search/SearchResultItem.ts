/*
 * Gives results of different kinds one common shape: a `type` to tell them apart, a `displayName`
 * to sort by, and the entity itself as `value`. The functions build such items from entities, and
 * `sortByName` orders a list of any mix of them.
 */
import type { Hit } from 'core-client';
import { sortByKey } from '../app/sortByKey';
import type { LabelType } from '../inbox/labels/LabelType';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import type { Message } from '../messaging/messages/Message';
import type { Contact } from '../people/contacts/Contact';
import type { Company } from '../people/customers/Company';
import type { Participant } from '../people/customers/Participant';
import type { Person } from '../people/team/Person';

/**
 * `type` is a literal, so comparing it narrows `value` to the matching class, which lets a mixed
 * list choose the right row.
 */
interface Found<Type extends string, Value> {
  type: Type;
  displayName: string;
  value: Value;
}

export type FoundMember = Found<'member', Person>;
export type FoundParticipant = Found<'participant', Participant>;
export type FoundCompany = Found<'company', Company>;
export type FoundContact = Found<'contact', Contact>;
export type FoundLabel = Found<'label', LabelType>;
export type FoundConversation = Found<'conversation', AnyConversation>;
/** Without a conversation when that is gone. */
export type FoundMessage = Found<'message', Hit> & { conversation: AnyConversation | undefined };
export type FoundFile = Found<'file', Message>;

/** A search result. Each kind has a row component of its own. */
export type SearchResultItem =
  | FoundMember
  | FoundParticipant
  | FoundCompany
  | FoundContact
  | FoundLabel
  | FoundConversation
  | FoundMessage
  | FoundFile;

export function foundNamed<Type extends string, Value extends { name: string | null }>(
  type: Type,
  values: readonly Value[],
): Found<Type, Value>[] {
  // A missing name becomes an empty string, because `sortByName` calls `toLowerCase` on it.
  return values.map((value) => ({ type, displayName: value.name ?? '', value }));
}

/**
 * Contacts are shown by `listedName` and not by `name`, so `foundNamed` doesn't suit them.
 */
export function foundContacts(contacts: readonly Contact[]): FoundContact[] {
  return contacts.map((value) => ({ type: 'contact', displayName: value.listedName, value }));
}

/**
 * The whole body serves as the name, and the conversation is added beside the hit.
 */
export function foundMessage(hit: Hit, conversation: AnyConversation | undefined): FoundMessage {
  return { type: 'message', displayName: hit.body, value: hit, conversation };
}

/**
 * The key is in lower case, so "Anna" and "anna" sort as equals.
 */
export function sortByName<Item extends { displayName: string }>(items: readonly Item[]): Item[] {
  return sortByKey(items, ({ displayName }) => displayName.toLowerCase());
}
