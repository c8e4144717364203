import type { MessageDescriptor } from 'react-intl';
import { sortByKey } from '../../app/sortByKey';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { Csg } from '../../people/groups/Csg';
import type { Person } from '../../people/team/Person';
import type { Candidate } from './Candidate';

/** One row of the list: a person, a group of customer service, a group conversation, or the title of what follows. */
export interface ListEntry {
  key: string;
  name: string;
  member?: Candidate;
  csg?: Csg;
  conversation?: Conversation;
  title?: MessageDescriptor;
}

export const entryOfPerson = (member: Person): ListEntry => ({
  // Who is not known here has no id.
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
