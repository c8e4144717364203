/*
 * Fills the tables of accounts, users, teams, companies and customers, with phones, portraits and
 * web visits. Users and customers are both made reachable by number and email address after their
 * row is inserted. Phone numbers and portraits derive from positions in the lists, with customers
 * counted on from the end of the team, so the order of the lists matters. The developer password
 * is hashed at the lowest cost, and that cost later tells which passwords may be renewed.
 */
import { keepAvatar } from '../files/pictures.ts';
import { customerAddress, userAddress } from '../messaging/addresses.ts';
import { recordEvent } from '../people/customerEvents.ts';
import { makeReachable } from '../people/reachable.ts';
import { countryList, timezoneId } from '../places/places.ts';
import { hashPassword, LOWEST_COST } from '../sessions/passwords.ts';
import type { Site } from '../site.ts';
import { companies, csgs, customers } from './customers.ts';
import { portrait } from './drawings.ts';
import { blocked, partner, team } from './team.ts';

export const accountId = 'brightwater';
const partnerAccountId = 'lindqvist';
const yearMilliseconds = 365 * 24 * 60 * 60_000;

/** Mobile numbers that are reserved for fiction. The customers' follow the team's. */
const mobileNumber = (index: number) => `+467017406${String(5 + index).padStart(2, '0')}`;

function keepPortrait(site: Site, ownerId: string, seed: number): void {
  keepAvatar(site, ownerId, { media_type: 'image/svg+xml', content: Buffer.from(portrait(seed)) });
}

interface UserSeed {
  id: string;
  firstName: string;
  lastName: string;
  title: string;
  account?: string;
  type?: string;
  language?: string;
  number?: string;
  blockedUntil?: number;
}

/**
 * The email address derives from the id, so ids have to be unique across accounts. A user without
 * a number gets no phone and is reachable by email address only.
 */
function addUser(site: Site, password: string, user: UserSeed): void {
  const { id, number, account = accountId } = user;
  const email = `${id}@example.com`;
  site.db.insert('users', {
    id,
    account_id: account,
    jid: userAddress(id),
    email,
    password,
    blocked_until: user.blockedUntil,
    first_name: user.firstName,
    last_name: user.lastName,
    title: user.title,
    type: user.type ?? 'regular',
    language: user.language ?? 'eng',
    location: JSON.stringify({
      country: 'SWE',
      timezone: '+1:00',
      timezone_id: timezoneId('Europe/Stockholm'),
    }),
  });
  if (number) {
    site.db.insert('phones', {
      id: `${id}-mobile`,
      user_id: id,
      number,
      name: 'Mobile',
      verified: 'yes',
      is_primary: true,
    });
  }
  makeReachable(site, account, userAddress(id), number ? [number] : [], [email]);
}

const hashDevPassword = ({ settings }: Site) => hashPassword(settings.devPassword, LOWEST_COST);

/** Whoever has chosen a password of their own keeps it: its hash has another cost. */
export function renewDevPassword(site: Site): void {
  // A stored hash ends in a colon and its cost, so the pattern finds those made at the lowest
  // cost. All of them get the same new hash.
  site.db.run(
    'UPDATE users SET password = ? WHERE password LIKE ?',
    hashDevPassword(site),
    `%:${LOWEST_COST}`,
  );
}

export function seedTeam(site: Site): void {
  // Hashed once and shared by all users, as hashing is slow by design.
  const password = hashDevPassword(site);
  site.db.insert('accounts', {
    id: accountId,
    name: 'Brightwater Coffee',
    credit_balance: 184.5,
    currency: 'EUR',
    priceplan: 'premium',
    sms_number: '+46846500400',
  });
  site.db.insert('accounts', {
    id: partnerAccountId,
    name: 'Lindqvist Interiors',
    sms_number: '+46846500410',
  });
  team.forEach(([id, firstName, lastName, title, language, hasPicture], index) => {
    const type = id === 'admin' ? 'admin' : 'regular';
    // Position 0 gets the number ending in 05, position 1 the one in 06.
    addUser(site, password, { id, firstName, lastName, title, language, type, number: mobileNumber(index) });
    if (hasPicture) {
      keepPortrait(site, id, index);
    }
  });
  // The block is counted from the time of seeding, so it ends ten years of 365 days later.
  addUser(site, password, { ...blocked, blockedUntil: site.now() + 10 * yearMilliseconds });
  // Position 90 gives the number ending in 95. Team and customers together must not exceed 90, or
  // one of them would get the same number.
  addUser(site, password, { ...partner, account: partnerAccountId, type: 'admin', number: mobileNumber(90) });

  for (const { id, name, wholeTeam, members } of csgs) {
    site.db.insert('csgs', { id, account_id: accountId, name, whole_team: wholeTeam });
    for (const userId of members) {
      site.db.insert('csg_members', { csg_id: id, user_id: userId });
    }
  }
}

export function seedCustomers(site: Site): void {
  // The full name, as if it was selected from the list.
  const countryNames = new Map(
    countryList(undefined).map(({ isocntryCode3Digit: code, countryName }) => [code, countryName]),
  );
  // The list has country codes, which are replaced by names here. A code without a name gives
  // undefined, and `JSON.stringify` then leaves the country out.
  for (const { id, name, city, country } of companies) {
    site.db.insert('companies', {
      id,
      account_id: accountId,
      company: JSON.stringify({ company_name: name, website: `https://${id}.example` }),
      address: JSON.stringify({ city, country: countryNames.get(country) }),
    });
  }
  customers.forEach((customer, index) => {
    const { id, email, phone, city = '', country = '' } = customer;
    // The position counts customers without a phone too, so giving one a phone later doesn't
    // change the numbers of the others.
    const numbers = phone ? [mobileNumber(team.length + index)] : [];
    const emails = email ? [email] : [];
    site.db.insert('customers', {
      id,
      account_id: accountId,
      jid: customerAddress(id),
      company_id: customer.company,
      first_name: customer.firstName ?? '',
      last_name: customer.lastName ?? '',
      title: customer.title ?? '',
      profile: JSON.stringify({
        email: emails.map((email_address) => ({ email_address, label: '', verified: true })),
        phones: numbers.map((number) => ({ number, label: 'Mobile', verified: true })),
        social: { facebook_url: '', twitter_url: '', instagram_url: '', linkedin_url: '' },
      }),
      address: JSON.stringify({ address_line_1: '', address_line_2: '', city, country, pincode: '' }),
    });
    makeReachable(site, accountId, customerAddress(id), numbers, emails);
    if (customer.picture) {
      // Counting on from the team keeps customers from getting the seed of a colleague's portrait.
      keepPortrait(site, id, index + team.length);
    }
    seedVisits(site, id, index);
  });
}

/** A customer's visits on the company's web site. */
function seedVisits(site: Site, customerId: string, index: number): void {
  const pages = ['/', '/coffee', '/coffee/house-blend', '/subscription', '/cold-brew', '/machines'];
  // Two to six pages, depending on the position: customer 0 sees the first two, customer 4 all
  // six, customer 5 two again.
  pages.slice(0, 2 + (index % 5)).forEach((page, place) => {
    const details = {
      'web-type': 'navigation',
      'web-parameter': `https://brightwater.example${page}`,
    } as const;
    // The factor is one hour, and pages are seven hours apart with the first page as the latest.
    // Customer 3 has five visits, 3, 10, 17, 24 and 31 hours ago.
    const time = site.now() - (place * 7 + index) * 60 * 60_000;
    recordEvent(site, customerAddress(customerId), { 'event-type': 'web', 'event-details': details }, time);
  });
}
