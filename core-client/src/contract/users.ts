import type { CallSettings } from './telephony.ts';
import type { Addr, Id, NotificationSettings, OrOther, Resolutions } from './values.ts';

export interface Phone {
  phone_id: Id;
  phnum: string;
  phone_name: string;
  phone_type: 'regular' | 'sip';
  receive_calls: 'yes' | 'no';
  verified: 'yes' | 'no';
  is_primary: boolean;
  sip_details?: {
    registered: string;
    registered_since: string;
    auto_provision: string;
    address: string;
    useragent: string;
    mac: string;
  };
}

/** A user without phones has "no entries", an empty list or nothing at all. */
export type Phones = Phone[] | Phone | 'no entries' | '' | null | undefined;

export interface Location {
  /** 3 letters. */
  country?: string;
  /** GMT offset. */
  timezone?: string;
  timezone_id?: number;
  area_code?: string;
}

export interface User {
  account_id: Id;
  user_id: Id;
  user_jid: Addr;
  'kalvora-id': string;
  user_fname: string;
  user_lname: string;
  title: string;
  type: 'regular' | 'admin';
  email: string;
  phones?: Phones;
  /** 3 letters. */
  language: string;
  auto_translate: boolean;
  location?: Location;
  max_conversations?: number;
  company_name: string;
}

export interface TeamMember {
  user_id: Id;
  user_jid: Addr;
  user_fname?: string;
  user_lname?: string;
  phones?: Phones;
  email: string;
  type: 'regular' | 'admin';
  title?: string;
}

/** Of somebody who hasn't signed up yet: by e-mail, or by SMS. */
export interface TeamInvitation {
  id: Id;
  invitee_email?: string;
  invitee_mobile?: string;
}

export interface Team {
  team_id: Id;
  team_jid: Addr;
  /** Includes the user. */
  member_list: TeamMember[];
  /** Only admins are told of them. */
  invitation_list?: TeamInvitation[];
}

/** The little that is known of a person outside the user's team. */
export interface ShortPerson {
  jid: Addr;
  first_name: string;
  last_name: string;
  company: string;
  city: string;
  emails: string[];
  phones: string[];
  avatar: { '192x192'?: string };
  /** Any other type than "USER" is a customer. */
  type: OrOther<'USER'>;
}

/** A new phone has no `phone_id`, and one whose number did not change has no `phnum`. */
export type PhoneUpdate = Partial<Phone>;

export interface ProfileUpdate {
  email: string;
  title: string;
  phones: { updated: PhoneUpdate[]; removed: PhoneUpdate[] };
}

export type UserUpdate =
  | ProfileUpdate
  | { password: string; old_password: string }
  /** 3 letters, lower case. */
  | { language: string }
  | { location: Location }
  /** 1 to 10. */
  | { max_conversations: number };

/** Each update is answered with its own part of this record. */
export interface UserUpdateAnswer {
  phones?: Phones;
  /** "ok", in upper or lower case, when the password was changed. */
  password_status?: string;
  /** As now in force. */
  max_conversations?: number;
}

export interface UserService {
  getUserData(parts: ('phones' | 'numbers' | 'location')[]): Promise<User>;
  updateUserData(update: UserUpdate, userId: Id): Promise<UserUpdateAnswer>;
  /** The phone is the user's only primary one from then on. */
  updateUserPhone(phone: { userId: Id; phoneId: Id; data: { is_primary: true } }): Promise<void>;
  /** `form`: the picture as part "file". */
  setAvatar(form: FormData): Promise<{ resolutions: Resolutions }>;
  deleteAvatar(): Promise<void>;
  getAvatarUrl(userId: Id, size: string): string;

  getUserNotificationSettings(): Promise<NotificationSettings>;
  setUserNotificationSettings(settings: NotificationSettings): Promise<void>;
  getUserCallSettingsData(userId: Id): Promise<CallSettings>;
  setUserCallSettingsData(settings: { data: CallSettings; userId: Id }): Promise<void>;

  /** Without `valid` there is no verdict. */
  isKalvoraUser(emailOrNumber: string): Promise<{ valid?: boolean }>;
  getUserTeam(parts: 'phones'[]): Promise<Team>;
  /** Unknown addresses are left out of the answer. */
  getLimitedConversationPeople(addresses: Addr[]): Promise<ShortPerson[]>;
  findUser(query: { phone: string[] }): Promise<{ phone: string; user_jid: Addr }[]>;
}
