import type { Contact } from '../../people/contacts/Contact';
import type { Participant } from '../../people/customers/Participant';
import type { Person } from '../../people/team/Person';

/** Somebody who can be selected. */
export type Candidate = Person | Participant | Contact;

/** An id is unique only among people of one kind, and those who are not in the team may have none. */
export const keyOf = (one: Candidate): string =>
  `${one.type} ${'mobileId' in one ? one.key : (one.id ?? one.jid)}`;
