import type { AnyPerson } from '../AnyPerson';
import { MEMBER_TYPES } from '../members/memberTypes';

/** Whether a chat message reaches the person without an invitation. */
export function isUserOfService(person: AnyPerson): boolean {
  return person.type === MEMBER_TYPES.CONTACT
    ? !!person.userJid
    : person.type === MEMBER_TYPES.USER || person.type === MEMBER_TYPES.LIMITED_USER;
}
