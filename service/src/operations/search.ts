/*
 * Finds people, companies, labels, messages and groups for a search text, and keeps a history of
 * the user's searches. For names, the rows are loaded first and then compared in memory by one
 * matcher that is built from the text. Messages and files are looked up by messagesWith, and
 * hitsAmong gets the caller's jid to go with them. Customers, companies, members and groups are
 * returned as bare ids, and labels as records.
 */
import type { Id, RecentSearchEntry } from 'core-client';
import * as v from 'valibot';
import { matcher } from '../matching.ts';
import { groupsOf } from '../messaging/conversations.ts';
import { labelTypeRecord, labelTypesOf } from '../messaging/labels.ts';
import { hitsAmong, messagesWith } from '../messaging/search.ts';
import { isInProfile } from '../people/customers.ts';
import { type CustomerRow, teamOf } from '../people/people.ts';
import { longText } from './arguments.ts';
import { forUser, type Handlers } from './operation.ts';

/** Far more than the app shows. */
const recentSearches = 100;

interface RecentSearchRow {
  /**
   * The history is sorted by this number and not by the time, so entries of the same millisecond
   * have a fixed order, too. The answer contains it as a string.
   */
  id: number;
  user_id: Id;
  type: RecentSearchEntry['type'];
  related_id: string;
  /**
   * In milliseconds, as `new Date` takes them: 0 would become 1970-01-01T00:00:00.000Z in the
   * answer.
   */
  created_at: number;
}

export const search: Handlers<'SearchService'> = {
  generalEntitySearch: forUser([longText], ({ site, caller }, text) => {
    const isFound = matcher(text);
    // A placeholder can't stand for a table name, so it is written into the SQL. The type limits
    // it to two literals, and the account id is bound as a value.
    const ofAccount = <Row>(table: 'customers' | 'companies') =>
      site.db.all<Row>(`SELECT * FROM ${table} WHERE account_id = ?`, caller.accountId);
    // A customer is found by name or by profile. The caller is left out of the members, and label
    // types that aren't visible are left out of the labels.
    return {
      participants: ofAccount<CustomerRow>('customers')
        .filter(
          ({ first_name, last_name, profile }) =>
            isFound(first_name, last_name) || isInProfile(isFound, profile),
        )
        .map(({ id }) => ({ id })),
      participantCompanies: ofAccount<{ id: Id; company: string }>('companies')
        .filter(({ company }) => isFound(JSON.parse(company).company_name))
        .map(({ id }) => ({ id })),
      members: teamOf(site, caller.accountId)
        .filter(
          ({ id, first_name, last_name, email }) => id !== caller.id && isFound(first_name, last_name, email),
        )
        .map(({ id }) => ({ user_id: id })),
      labels: labelTypesOf(site, caller)
        .filter(({ name, is_visible }) => is_visible && isFound(name))
        .map(labelTypeRecord),
    };
  }),

  generalConversationSearch: forUser([longText], ({ site, caller }, text) => {
    const isFound = matcher(text);
    // Bodies and files are searched separately, so a message that fits in both ways can be in both
    // lists.
    return {
      messages: hitsAmong(site, caller.jid, messagesWith(site, text, 'body')),
      files: hitsAmong(site, caller.jid, messagesWith(site, text, 'files')),
      groupConversations: groupsOf(site, caller.jid)
        .filter(({ name }) => isFound(name))
        .map(({ id }) => ({ id })),
    };
  }),

  getSearchHistory: forUser([], ({ site, caller }) =>
    site.db
      .all<RecentSearchRow>(
        'SELECT * FROM recent_searches WHERE user_id = ? ORDER BY id DESC LIMIT ?',
        caller.id,
        recentSearches,
      )
      .map((row) => ({
        id: String(row.id),
        ownerUserId: row.user_id,
        createdDate: new Date(row.created_at).toISOString(),
        type: row.type,
        relatedObjectId: row.related_id,
      })),
  ),

  setRecentSearchEntry: forUser(
    [
      v.object({
        type: v.picklist(['PHRASE', 'MEMBER', 'CONTACT', 'LABEL', 'PARTICIPANT', 'PARTICIPANT_COMPANY']),
        relatedObjectId: v.pipe(longText, v.nonEmpty()),
      }),
    ],
    ({ site, caller }, { type, relatedObjectId }) => {
      site.db.insert('recent_searches', {
        user_id: caller.id,
        type,
        related_id: relatedObjectId,
        created_at: site.now(),
      });
    },
  ),
};
