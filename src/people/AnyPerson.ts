import type { ConversationPerson } from './ConversationPeopleStore';
import type { Contact } from './contacts/Contact';

/** Anybody in a conversation, or in the phone's address book. Whoever has asked for the `type` needs no cast. */
export type AnyPerson = ConversationPerson | Contact;
