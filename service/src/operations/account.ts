/*
 * Reads and renames the company account of the caller, and tells the app which views to hide. The
 * account id comes from the caller and not from the arguments, so a request can't name another
 * company's account.
 */
import * as v from 'valibot';
import { userById } from '../people/people.ts';
import { Refusal } from '../refusal.ts';
import { text } from './arguments.ts';
import { forSession, forUser, type Handlers } from './operation.ts';

/** Calls are recorded for the company, so guests can't do that. */
const refusedToGuests = ['calls-record-in-call'];

interface AccountRow {
  id: string;
  name: string;
  category: string | null;
  credit_balance: number;
  currency: string;
  priceplan: string;
  /**
   * A JSON array as text, since it is parsed and then spread into a list.
   */
  hidden_views: string;
}

export const account: Handlers<'Account'> = {
  getCompanyProfile: forUser([v.unknown()], ({ site, caller }) => {
    const row = site.db.one<AccountRow>('SELECT * FROM accounts WHERE id = ?', caller.accountId)!;
    return {
      account_id: row.id,
      name: row.name,
      account_category: row.category ?? undefined,
      credit_balance: row.credit_balance,
      currency: row.currency,
      priceplan: row.priceplan,
    };
  }),

  saveCompanyProfile: forUser(
    [v.object({ name: v.pipe(text, v.trim(), v.nonEmpty()) })],
    ({ site, caller }, { name }) => {
      // Checked before the update, so a refused request changes nothing.
      if (userById(site, caller.id).type !== 'admin') {
        throw new Refusal('Only an administrator can do this.', 403);
      }
      site.db.update('accounts', caller.accountId, { name });
    },
  ),

  getAppViewSettings: forSession([], ({ site, caller }) => {
    const row = site.db.one<AccountRow>('SELECT * FROM accounts WHERE id = ?', caller.accountId)!;
    // Guests get the company's list plus their own: ["x"] becomes ["x", "calls-record-in-call"].
    // An entry that is in both appears twice.
    return { hide: [...JSON.parse(row.hidden_views), ...(caller.isGuest ? refusedToGuests : [])] };
  }),
};
