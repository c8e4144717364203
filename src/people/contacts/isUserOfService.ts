import type { ConversationPerson } from '../ConversationPeopleStore';
import { MEMBER_TYPES } from '../members/memberTypes';
import type { Contact } from './Contact';

/** Whether a chat message reaches the person without an invitation. */
export function isUserOfService(person: ConversationPerson | Contact): boolean {
  return person.type === MEMBER_TYPES.CONTACT
    ? !!(person as Contact).userJid
    : person.type === MEMBER_TYPES.USER || person.type === MEMBER_TYPES.LIMITED_USER;
}
