import type { ConversationPerson } from '../ConversationPeopleStore';
import type { Participant } from '../customers/Participant';
import { MEMBER_TYPES } from '../members/memberTypes';
import type { PhoneNumberPerson } from '../members/PhoneNumberPerson';
import type { Person } from '../team/Person';
import type { Contact } from './Contact';

type Invitee = ConversationPerson | Contact;

export interface ConversationInviteData {
  firstName: string | null | undefined;
  lastName: string | null | undefined;
  phoneNumber?: string | undefined;
  email?: string | null | undefined;
}

/** By what name, and by what ways, a person can be invited to a conversation. */
export function getConversationInviteData(person: Invitee): ConversationInviteData {
  const { firstName, lastName } = person;
  return { firstName, lastName, ...getWays(person) };
}

function getWays(person: Invitee): Pick<ConversationInviteData, 'phoneNumber' | 'email'> {
  switch (person.type) {
    case MEMBER_TYPES.USER: {
      const { email, phones } = person as Person;
      return { email, phoneNumber: phones[0]?.number };
    }
    case MEMBER_TYPES.PARTICIPANT: {
      const { emails, phones } = person as Participant;
      return { email: emails[0]?.email, phoneNumber: phones[0]?.number };
    }
    case MEMBER_TYPES.CONTACT: {
      const { emailToInvite, phones } = person as Contact;
      return { email: emailToInvite, phoneNumber: phones[0]?.number };
    }
    case MEMBER_TYPES.PHONE_NUMBER:
      return { phoneNumber: (person as PhoneNumberPerson).phoneNumber };
    default:
      return {};
  }
}
