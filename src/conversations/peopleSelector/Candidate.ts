import type { Contact } from '../../people/contacts/Contact';
import type { Participant } from '../../people/customers/Participant';
import type { Person } from '../../people/team/Person';

/** Somebody who can be selected. */
export type Candidate = Person | Participant | Contact;
