/*
 * Looks up users and customers, and decides what a caller may see of them and whom they may write
 * to. Rows come straight from the database; the record functions turn them into the shapes that
 * clients get, adding phones and company name by further queries. The access rules rest on two
 * facts: the account that a person belongs to, and a conversation in which neither side has the
 * affiliation `none`.
 */
import type { Addr, Id, Phone, ShortPerson, TeamMember, User } from 'core-client';
import { fileRoutes } from 'core-client/files';
import type { Connection } from '../connections.ts';
import { isCustomer, isNumber, localPart } from '../messaging/addresses.ts';
import { notFound } from '../refusal.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';

/**
 * `location` and `call_settings` hold JSON text. Null in `call_settings` means that the default
 * settings apply.
 */
export interface UserRow {
  id: Id;
  account_id: Id;
  jid: Addr;
  email: string;
  password: string | null;
  failed_logins: number;
  blocked_until: number | null;
  first_name: string;
  last_name: string;
  title: string;
  type: 'regular' | 'admin';
  language: string;
  location: string;
  max_conversations: number;
  push_notifications: number;
  call_settings: string | null;
  presence: 'available' | 'away' | 'unavailable';
  active_csgs: string;
}

export interface CustomerRow {
  id: Id;
  account_id: Id;
  jid: Addr;
  company_id: Id | null;
  first_name: string;
  last_name: string;
  title: string;
  profile: string;
  address: string | null;
}

interface PhoneRow {
  id: Id;
  number: string;
  name: string;
  type: Phone['phone_type'];
  receive_calls: Phone['receive_calls'];
  verified: Phone['verified'];
  is_primary: number;
  sip_details: string | null;
}

/**
 * Throws if there is no such user, whereas the lookups by e-mail or chat address below leave that
 * case to their callers.
 */
export function userById(site: Site, id: Id): UserRow {
  const user = site.db.one<UserRow>('SELECT * FROM users WHERE id = ?', id);
  if (!user) {
    throw notFound('user');
  }
  return user;
}

export const userByEmail = (site: Site, email: string) =>
  site.db.one<UserRow>('SELECT * FROM users WHERE email = ?', email);

export const userAt = (site: Site, jid: Addr) =>
  site.db.one<UserRow>('SELECT * FROM users WHERE jid = ?', jid);

export const customerAt = (site: Site, jid: Addr) =>
  site.db.one<CustomerRow>('SELECT * FROM customers WHERE jid = ?', jid);

/** Whether the caller is an admin of their own company. */
export const isAdmin = (site: Site, caller: Caller) => userAt(site, caller.jid)?.type === 'admin';

/**
 * Yields every phone, verified or not, so callers that need proven numbers have to filter by
 * `verified`. The number in `is_primary` becomes a boolean.
 */
export function phonesOf(site: Site, userId: Id): Phone[] {
  return site.db
    .all<PhoneRow>('SELECT * FROM phones WHERE user_id = ? ORDER BY rowid', userId)
    .map((phone) => ({
      phone_id: phone.id,
      phnum: phone.number,
      phone_name: phone.name,
      phone_type: phone.type,
      receive_calls: phone.receive_calls,
      verified: phone.verified,
      is_primary: Boolean(phone.is_primary),
      sip_details: phone.sip_details ? JSON.parse(phone.sip_details) : undefined,
    }));
}

/**
 * The account must exist: without a row, reading the name throws.
 */
export const companyName = (site: Site, accountId: Id) =>
  site.db.one<{ name: string }>('SELECT name FROM accounts WHERE id = ?', accountId)!.name;

export function userRecord(site: Site, user: UserRow): User {
  return {
    account_id: user.account_id,
    user_id: user.id,
    user_jid: user.jid,
    'kalvora-id': user.email,
    user_fname: user.first_name,
    user_lname: user.last_name,
    title: user.title,
    type: user.type,
    email: user.email,
    phones: phonesOf(site, user.id),
    language: user.language,
    auto_translate: false,
    location: JSON.parse(user.location),
    max_conversations: user.max_conversations,
    company_name: companyName(site, user.account_id),
  };
}

/**
 * The id breaks ties between equal names, so that the order stays the same from call to call.
 */
export function teamOf(site: Site, accountId: Id): UserRow[] {
  return site.db.all<UserRow>(
    'SELECT * FROM users WHERE account_id = ? ORDER BY first_name, last_name, id',
    accountId,
  );
}

export function teamMember(site: Site, user: UserRow): TeamMember {
  return {
    user_id: user.id,
    user_jid: user.jid,
    user_fname: user.first_name,
    user_lname: user.last_name,
    phones: phonesOf(site, user.id),
    email: user.email,
    type: user.type,
    title: user.title,
  };
}

/** A former guest is reached at the account that they use now. */
export function reachedAt(site: Site, jid: Addr): Addr {
  // The join drops invitations whose invitee isn't a user. If the newest one still names the guest
  // and an older one names a user, that user is found; if none does, the address comes back
  // unchanged.
  const account =
    isCustomer(jid) &&
    site.db.one<{ jid: Addr }>(
      `SELECT users.jid FROM invitations JOIN users ON users.jid = invitee
       WHERE guest_id = ? ORDER BY created_at DESC LIMIT 1`,
      localPart(jid),
    );
  return account ? account.jid : jid;
}

/**
 * A member's row can stay behind with the affiliation `none`, so both sides are tested for it.
 * Swapping the two people gives the same answer.
 */
export function sharesConversation(site: Site, one: Addr, other: Addr): boolean {
  return Boolean(
    site.db.one(
      `SELECT 1 FROM members AS own JOIN members AS theirs USING (conversation_id)
       WHERE own.jid = ? AND theirs.jid = ? AND own.affiliation <> 'none' AND theirs.affiliation <> 'none'`,
      one,
      other,
    ),
  );
}

/** Everybody can write to users, but only people with a shared conversation to customers. */
export function canWriteTo(site: Site, caller: Caller, jid: Addr): boolean {
  // Numbers are settled before the lookup, so a user can write to one that belongs to nobody known
  // here.
  if (isNumber(jid)) {
    return !caller.isGuest;
  }
  const person = isCustomer(jid) ? customerAt(site, jid) : userAt(site, jid);
  if (!person || jid === caller.jid) {
    return false;
  }
  // Guests need a shared conversation even to reach a user. A caller with an account can write to
  // users of any company and to their own company's customers, but needs a shared conversation for
  // another company's customer.
  const isOpen = !caller.isGuest && (person.account_id === caller.accountId || !isCustomer(jid));
  return isOpen || sharesConversation(site, caller.jid, jid);
}

/** Name and picture of a user or customer. `picture`: its path on this service. */
export function portraitOf(site: Site, jid: Addr): { name: string; picture?: string } {
  const user = userAt(site, jid);
  // The users table goes first; whether it had a match also picks the route of the picture below.
  const person = user ?? customerAt(site, jid);
  if (!person) {
    return { name: '' };
  }
  const picture = user ? fileRoutes.userPicture : fileRoutes.customerPicture;
  const hasPicture = site.db.one('SELECT 1 FROM avatars WHERE owner_id = ?', person.id);
  // trim covers a name with one empty half: '' and 'Berg' give 'Berg', without a leading space.
  return {
    name: `${person.first_name} ${person.last_name}`.trim(),
    picture: hasPicture ? picture(person.id, '192x192') : undefined,
  };
}

/** The public details of a person. Numbers and addresses are only for users of the same company. */
export function shortPerson(
  site: Site,
  caller: Caller,
  connection: Connection,
  jid: Addr,
): ShortPerson | undefined {
  const user = userAt(site, jid);
  const person = user ?? customerAt(site, jid);
  if (!person) {
    return undefined;
  }
  // Guests have an account id too, so without the second test they would count as colleagues and
  // get the contact details below.
  const isOwn = person.account_id === caller.accountId && !caller.isGuest;
  // Users are described to every caller, customers only to their own company's users and to people
  // who share a conversation with them.
  if (!user && !isOwn && !sharesConversation(site, caller.jid, jid)) {
    return undefined;
  }
  // One column holds both kinds of value; the @ later separates e-mail addresses from numbers.
  const reachable = site.db
    .all<{ value: string }>('SELECT value FROM reachable_at WHERE jid = ? ORDER BY value', jid)
    .map(({ value }) => value);
  const { picture } = portraitOf(site, jid);
  // The `in` test is needed because only customer rows have an address; for users the city stays
  // empty.
  return {
    jid,
    first_name: person.first_name,
    last_name: person.last_name,
    company: user ? companyName(site, person.account_id) : '',
    city: isOwn && 'address' in person && person.address ? JSON.parse(person.address).city : '',
    emails: isOwn ? reachable.filter((value) => value.includes('@')) : [],
    phones: isOwn ? reachable.filter((value) => !value.includes('@')) : [],
    avatar: picture ? { '192x192': connection.filesAddress + picture } : {},
    type: user ? 'USER' : 'PARTICIPANT',
  };
}
