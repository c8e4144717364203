/** The kinds of people, also as the service names them in its own records. */
export const MEMBER_TYPES = {
  USER: 'USER',
  LIMITED_USER: 'LIMITED_USER',
  PARTICIPANT: 'PARTICIPANT',
  LIMITED_PARTICIPANT: 'LIMITED_PARTICIPANT',
  CONTACT: 'CONTACT',
  PHONE_NUMBER: 'PHONE_NUMBER',
} as const;
export type MemberType = (typeof MEMBER_TYPES)[keyof typeof MEMBER_TYPES];
