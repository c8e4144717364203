/*
 * Creates, updates and looks up customers, whose profile and address are held as JSON text in
 * their row. `saveDetails` only updates that row, while `saveCustomer` also hands the profile's
 * numbers and e-mail addresses to `makeReachable`. `addCustomer` inserts a row first and then runs
 * the same full save on it.
 */
import type { Addr, Customer, Id, PostalAddress, Profile } from 'core-client';
import { newId } from '../ids.ts';
import type { matcher } from '../matching.ts';
import { customerAddress } from '../messaging/addresses.ts';
import { notFound } from '../refusal.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';
import { type CustomerRow, customerAt } from './people.ts';
import { makeReachable } from './reachable.ts';

export function customerRecord(customer: CustomerRow): Customer {
  return {
    participant_id: customer.id,
    participant_jid: customer.jid,
    first_name: customer.first_name,
    last_name: customer.last_name,
    title: customer.title,
    participantcompany_id: customer.company_id ?? '',
    profile: JSON.parse(customer.profile),
    address: customer.address ? JSON.parse(customer.address) : undefined,
  };
}

/** Users see their company's customers, guests only their own record. */
export function customerFor(site: Site, caller: Caller, jid: Addr): CustomerRow {
  // A missing customer and one the caller may not see give the same error, so the answer doesn't
  // reveal which addresses exist.
  const customer = customerAt(site, jid);
  const isVisible = caller.isGuest ? jid === caller.jid : customer?.account_id === caller.accountId;
  if (!customer || !isVisible) {
    throw notFound('customer');
  }
  return customer;
}

/** `isFound` is called with the customer's e-mail addresses and numbers. */
export function isInProfile(isFound: ReturnType<typeof matcher>, json: string): boolean {
  // The stored phone list can have gaps, hence the `?.`; a gap is passed on as an empty number.
  const { email, phones } = JSON.parse(json) as Profile;
  return isFound(...email.map((one) => one.email_address), ...phones.map((one) => one?.number ?? ''));
}

interface CustomerDetails {
  first_name: string;
  last_name: string;
  company_id?: Id | null;
  profile: Profile;
  address?: PostalAddress;
}

const profileOf = (email: string | undefined, number: string | undefined): Profile => ({
  email: email ? [{ email_address: email, label: '', verified: false }] : [],
  phones: number ? [{ number, label: '', verified: false }] : [],
  social: { facebook_url: '', twitter_url: '', instagram_url: '', linkedin_url: '' },
});

/** Customers can still be found by their former addresses and numbers. */
export function saveDetails(site: Site, customer: CustomerRow, details: CustomerDetails): void {
  // What stays in `rest` is written under its own keys, so these must be column names. Without an
  // address in the details, the stored one is kept.
  const { profile, address, ...rest } = details;
  site.db.update('customers', customer.id, {
    ...rest,
    profile: JSON.stringify(profile),
    ...(address && { address: JSON.stringify(address) }),
  });
}

/**
 * Gaps in the phone list vanish here because flatMap flattens the empty array: [{ number: '+4612'
 * }, null] gives ['+4612'].
 */
export function saveCustomer(site: Site, customer: CustomerRow, details: CustomerDetails): void {
  saveDetails(site, customer, details);
  const { profile } = details;
  makeReachable(
    site,
    customer.account_id,
    customer.jid,
    profile.phones.flatMap((phone) => phone?.number ?? []),
    profile.email.map(({ email_address }) => email_address),
  );
}

export function addCustomer(
  site: Site,
  accountId: Id,
  person: { firstName?: string; lastName?: string; email?: string; number?: string },
): CustomerRow {
  const id = newId();
  const { firstName = '', lastName = '', email, number } = person;
  const profile = profileOf(email, number);
  site.db.insert('customers', {
    id,
    account_id: accountId,
    jid: customerAddress(id),
    first_name: firstName,
    last_name: lastName,
    profile: JSON.stringify(profile),
  });
  // Read back so that the result also has the columns that the insert left out. The save below
  // writes the same names and profile again, so this copy still matches them.
  const customer = customerAt(site, customerAddress(id))!;
  saveCustomer(site, customer, { first_name: firstName, last_name: lastName, profile });
  return customer;
}
