import { Participant } from '../customers/Participant';
import { Person } from '../team/Person';
import { LimitedParticipant } from './LimitedParticipant';
import { LimitedUser } from './LimitedUser';
import { MEMBER_TYPES } from './memberTypes';
import { PhoneNumberPerson } from './PhoneNumberPerson';

type SavedMember = Record<string, unknown>;

const CLASSES = new Map<unknown, new () => Person | Participant | PhoneNumberPerson>([
  [MEMBER_TYPES.USER, Person],
  [MEMBER_TYPES.PARTICIPANT, Participant],
  [MEMBER_TYPES.LIMITED_USER, LimitedUser],
  [MEMBER_TYPES.LIMITED_PARTICIPANT, LimitedParticipant],
  [MEMBER_TYPES.PHONE_NUMBER, PhoneNumberPerson],
]);

/** For a saved field that holds a member of any kind; a phone contact is none. */
export const conversationPersonDeserializer = ({ type }: SavedMember) => CLASSES.get(type);

/** For a saved list of people with a short record. */
export const limitedConversationPeopleDeserializer = ({ type }: SavedMember) =>
  type === MEMBER_TYPES.LIMITED_USER ? LimitedUser : LimitedParticipant;
