import type { ConversationPerson } from './ConversationPeopleStore';
import type { Contact } from './contacts/Contact';

/** Anybody in a conversation, or in the phone's address book. After a check of the `type` no cast is needed. */
export type AnyPerson = ConversationPerson | Contact;
