import type { MessageDescriptor } from 'react-intl';
import { sortByKey } from '../../app/sortByKey';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { Csg } from '../../people/groups/Csg';
import type { Person } from '../../people/team/Person';
import type { Candidate } from './Candidate';

/** One row of the list: a person, a customer-service group, a group conversation, or a section's title. */
export interface ListEntry {
  key: string;
  name: string;
  member?: Candidate;
  csg?: Csg;
  conversation?: Conversation;
  title?: MessageDescriptor;
}

export const entryOfPerson = (member: Person): ListEntry => ({
  // People who are not in the team may have no id.
  key: `person_${member.id ?? member.jid}`,
  name: member.name,
  member,
});

export const sortByName = (entries: readonly ListEntry[]) =>
  sortByKey(entries, ({ name }) => name.toLowerCase());

export const underTitle = <Entry extends Pick<ListEntry, 'key' | 'name' | 'title'>>(
  key: string,
  title: MessageDescriptor,
  entries: readonly Entry[],
) => (entries.length ? [{ key, name: '', title }, ...sortByName(entries)] : []);
