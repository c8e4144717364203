/*
 * Lists a team's customer service groups, and reads and saves customers and the companies they
 * belong to. The schemas at the top turn missing fields into empty strings or false before a
 * handler sees them. Company content is stored as JSON text: saveParticipantCompany writes it and
 * companyRecord parses it again for each answer. Handlers that take the id of an existing company
 * get its row through companyFor, which ties it to the caller's account, and only then change or
 * delete it by id.
 */
import type { Company, Group, Id } from 'core-client';
import * as v from 'valibot';
import { newId } from '../ids.ts';
import { csgAddress, customerAddress, teamAddress } from '../messaging/addresses.ts';
import { agentsOf } from '../messaging/conversations.ts';
import { customerFor, customerRecord, saveCustomer, saveDetails } from '../people/customers.ts';
import { notFound } from '../refusal.ts';
import { address, id, list, name, optional, text } from './arguments.ts';
import { type CallerRequest, forSession, forUser, type Handlers } from './operation.ts';

/**
 * Null and a missing value both count as false.
 */
const flag = v.pipe(
  v.nullish(v.boolean(), false),
  v.transform((value) => value ?? false),
);
/**
 * Null and a missing value both become an empty string, so stored profiles and companies have a
 * string in each of these fields.
 */
const word = v.pipe(
  v.nullish(text, ''),
  v.transform((value) => value ?? ''),
);

const social = v.object({ facebook_url: word, twitter_url: word, instagram_url: word, linkedin_url: word });

/**
 * The list of phones may contain null entries. They pass here and are dropped when the details are
 * saved.
 */
const profile = v.object({
  email: list(v.object({ email_address: word, label: word, verified: flag })),
  phones: list(v.nullable(v.object({ number: word, label: word, verified: flag }))),
  social,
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
  /**
   * JSON text, written by saveParticipantCompany.
   */
  company: string;
  /**
   * JSON text like the company, or null, which companyRecord turns into undefined.
   */
  address: string | null;
}

/** Users can only see and change companies of their own account. */
function companyFor({ site, caller }: CallerRequest, companyId: Id): CompanyRow {
  const row = site.db.one<CompanyRow>(
    'SELECT * FROM companies WHERE id = ? AND account_id = ?',
    companyId,
    caller.accountId,
  );
  // A company of another account is refused just like one that doesn't exist, so the answer
  // doesn't reveal that the id is in use.
  if (!row) {
    throw notFound('company');
  }
  return row;
}

/**
 * JSON.parse throws on malformed text, so whatever writes these columns has to store valid JSON.
 */
const companyRecord = (row: CompanyRow): Company => ({
  participantcompany_id: row.id,
  company: JSON.parse(row.company),
  address: row.address ? JSON.parse(row.address) : undefined,
});

export const csg: Handlers<'Csg'> = {
  getTeamCsgs: forUser([id], ({ site, caller }, teamId): Group[] => {
    // After this check teamId and caller.accountId are equal, so the query and the records below
    // can use either.
    if (teamId !== caller.accountId) {
      throw notFound('team');
    }
    // Groups of the whole team come first, as 1 sorts before 0 in descending order, and the rest
    // follow by name. The user_id of a member is the part of the jid before the “@”: “u1@host”
    // gives “u1”.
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
      // Race: the company may have been deleted while its customer was being edited.
      const company = site.db.one<{ id: Id }>(
        'SELECT id FROM companies WHERE id = ? AND account_id = ?',
        participantcompany_id,
        customer.account_id,
      );
      // Blank rows of the form are not kept: of the phones null, one with number '' and one with
      // number '123', only the last remains. The social links are taken over unchanged.
      const filled = {
        ...given,
        email: given.email.filter(({ email_address }) => email_address),
        phones: given.phones.filter((phone) => phone?.number),
      };
      // Security: a guest could enter another person's address, and would get the invitations for it.
      const save = caller.isGuest ? saveDetails : saveCustomer;
      // The rest object holds first_name, last_name and address. If the company wasn't found, null
      // is saved, so the customer ends up without a company and the other edits are still kept.
      save(site, customer, { ...names, company_id: company?.id ?? null, profile: filled });
    },
  ),

  getParticipantCompany: forUser([id], (request, companyId) => companyRecord(companyFor(request, companyId))),

  getParticipantCompanies: forUser([], ({ site, caller }) =>
    site.db
      .all<CompanyRow>('SELECT * FROM companies WHERE account_id = ? ORDER BY rowid', caller.accountId)
      .map(companyRecord),
  ),

  saveParticipantCompany: forUser(
    [
      v.object({
        account_id: id,
        participantcompany_id: optional(id),
        company: v.object({ company_name: name, website: word, social }),
        address: v.object({ city: word, country: word }),
      }),
    ],
    (request, { account_id, participantcompany_id, company, address: place }) => {
      const { site, caller } = request;
      if (account_id !== caller.accountId) {
        throw notFound('account');
      }
      // For an existing company the lookup comes before any write, so an id from another account
      // throws here and nothing is changed.
      const companyId = participantcompany_id ? companyFor(request, participantcompany_id).id : newId();
      // Both columns are replaced as a whole: a field left empty in the request overwrites the old
      // value.
      const content = { company: JSON.stringify(company), address: JSON.stringify(place) };
      if (participantcompany_id) {
        site.db.update('companies', companyId, content);
      } else {
        site.db.insert('companies', { id: companyId, account_id, ...content });
      }
      // Read back from the database, so a new and a changed company are answered in the same way.
      // A new row is found because account_id was checked against the caller's account above.
      return companyRecord(companyFor(request, companyId));
    },
  ),

  deleteParticipantCompany: forUser([id], (request, companyId) => {
    // The argument is worked out before the statement runs. The DELETE itself filters by id only
    // and relies on companyFor for the account.
    request.site.db.run('DELETE FROM companies WHERE id = ?', companyFor(request, companyId).id);
  }),
};
