import type { Company, Group, Id } from 'core-client';
import * as v from 'valibot';
import { csgAddress, customerAddress, teamAddress } from '../messaging/addresses.ts';
import { agentsOf } from '../messaging/conversations.ts';
import { customerFor, customerRecord, saveCustomer } from '../people/customers.ts';
import { notFound } from '../refusal.ts';
import { address, id, list, optional, text } from './arguments.ts';
import { forSession, forUser, type Handlers } from './operation.ts';

const flag = v.pipe(
  v.nullish(v.boolean(), false),
  v.transform((value) => value ?? false),
);
const word = v.pipe(
  v.nullish(text, ''),
  v.transform((value) => value ?? ''),
);

const profile = v.object({
  email: list(v.object({ email_address: word, label: word, verified: flag })),
  phones: list(v.nullable(v.object({ number: word, label: word, verified: flag }))),
  social: v.object({ facebook_url: word, twitter_url: word, instagram_url: word, linkedin_url: word }),
});

const postalAddress = v.object({
  address_line_1: word,
  address_line_2: word,
  city: word,
  country: word,
  pincode: word,
});

interface CompanyRow {
  id: Id;
  company: string;
  address: string | null;
}

const companyRecord = (row: CompanyRow): Company => ({
  participantcompany_id: row.id,
  company: JSON.parse(row.company),
  address: row.address ? JSON.parse(row.address) : undefined,
});

export const csg: Handlers<'Csg'> = {
  getTeamCsgs: forUser([id], ({ site, caller }, teamId): Group[] => {
    if (teamId !== caller.accountId) throw notFound('team');
    return site.db
      .all<{ id: Id; name: string; whole_team: number }>(
        'SELECT * FROM csgs WHERE account_id = ? ORDER BY whole_team DESC, name',
        teamId,
      )
      .map((group) => ({
        csg_id: group.id,
        csg_jid: csgAddress(group.id),
        team_id: teamId,
        team_jid: teamAddress(teamId),
        account_id: caller.accountId,
        name: group.name,
        member_list: agentsOf(site, group.id).map((jid) => ({
          user_jid: jid,
          user_id: jid.split('@', 1)[0]!,
        })),
        default: Boolean(group.whole_team),
      }));
  }),

  getParticipantDetails: forSession([id], ({ site, caller }, customerId) =>
    customerRecord(customerFor(site, caller, customerAddress(customerId))),
  ),

  getParticipantDetailsByJid: forSession([address], ({ site, caller }, jid) =>
    customerRecord(customerFor(site, caller, jid)),
  ),

  saveParticipantDetails: forSession(
    [
      v.object({
        participant_id: id,
        participantcompany_id: optional(text),
        first_name: word,
        last_name: word,
        profile,
        address: postalAddress,
      }),
    ],
    ({ site, caller }, { participant_id, participantcompany_id, profile: given, ...names }) => {
      const customer = customerFor(site, caller, customerAddress(participant_id));
      const companyId = participantcompany_id || null;
      const isKnown = site.db.one(
        'SELECT 1 FROM companies WHERE id = ? AND account_id = ?',
        companyId,
        customer.account_id,
      );
      if (companyId && !isKnown) throw notFound('company');
      const filled = {
        ...given,
        email: given.email.filter(({ email_address }) => email_address),
        phones: given.phones.filter((phone) => phone?.number),
      };
      saveCustomer(site, customer, { ...names, company_id: companyId, profile: filled });
    },
  ),

  getParticipantCompany: forUser([id], ({ site, caller }, companyId) => {
    const row = site.db.one<CompanyRow>(
      'SELECT * FROM companies WHERE id = ? AND account_id = ?',
      companyId,
      caller.accountId,
    );
    if (!row) throw notFound('company');
    return companyRecord(row);
  }),
};
