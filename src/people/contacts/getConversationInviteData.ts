import type { AnyPerson } from '../AnyPerson';
import { MEMBER_TYPES } from '../members/memberTypes';

export interface ConversationInviteData {
  firstName: string | null | undefined;
  lastName: string | null | undefined;
  phoneNumber?: string | undefined;
  email?: string | null | undefined;
}

/** By what name, and by what ways, a person can be invited to a conversation. */
export function getConversationInviteData(person: AnyPerson): ConversationInviteData {
  const { firstName, lastName, name } = person;
  const ways = getWays(person);
  // A contact that was typed in has the address for a name: the user is asked for a real one.
  const isNamed = name !== ways.email && name !== ways.phoneNumber;
  return { firstName: isNamed ? firstName : '', lastName: isNamed ? lastName : '', ...ways };
}

function getWays(person: AnyPerson): Pick<ConversationInviteData, 'phoneNumber' | 'email'> {
  switch (person.type) {
    case MEMBER_TYPES.USER: {
      const { email, phones } = person;
      return { email, phoneNumber: phones[0]?.number };
    }
    case MEMBER_TYPES.PARTICIPANT: {
      const { emails, phones } = person;
      return { email: emails[0]?.email, phoneNumber: phones[0]?.number };
    }
    case MEMBER_TYPES.CONTACT: {
      const { emailToInvite, phones } = person;
      return { email: emailToInvite, phoneNumber: phones[0]?.number };
    }
    case MEMBER_TYPES.PHONE_NUMBER:
      return { phoneNumber: person.phoneNumber };
    default:
      return {};
  }
}
