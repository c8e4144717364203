/*
 * Tells users about their telephony: the virtual numbers of their own or of their account, the
 * voice apps, and their voicemail greeting with a link that expires.
 */
import type { VirtualNumber } from 'core-client';
import * as v from 'valibot';
import { voiceApps } from '../calls/voiceApps.ts';
import { fileAddress } from '../files/files.ts';
import { greetingFile, greetingPath } from '../people/greetings.ts';
import { Refusal } from '../refusal.ts';
import { id } from './arguments.ts';
import { forUser, type Handlers } from './operation.ts';

export const virtualNumbers: Handlers<'VirtualNumbers'> = {
  getVirtualNumbers: forUser(
    [v.union([v.object({ mode: v.literal('user'), id }), v.object({ mode: v.literal('account') })])],
    ({ site, caller }, query) => {
      // Null means the numbers that belong to the account and to no single user. It passes the
      // check below, so users without special rights get these as well.
      const owner = query.mode === 'user' ? query.id : null;
      if (owner && owner !== caller.id) {
        throw new Refusal('You can only see your own numbers.', 403);
      }
      // `IS` instead of `=`, since `user_id = NULL` is never true in SQL: the mode 'account' would
      // then find no rows.
      const rows = site.db.all<{ record: string }>(
        'SELECT record FROM virtual_numbers WHERE account_id = ? AND user_id IS ? ORDER BY rowid',
        caller.accountId,
        owner,
      );
      // Clients have to expect a string here: an account without numbers gets 'no entries' and not
      // an empty array.
      return rows.length ? rows.map(({ record }): VirtualNumber => JSON.parse(record)) : 'no entries';
    },
  ),
};

/** The links to greetings are valid for this long. The app loads new ones with each visit of the screen. */
const linkMilliseconds = 60 * 60_000;

export const voiceApp: Handlers<'VoiceApp'> = {
  getVoiceApps: forUser([], () => voiceApps.map(({ app_id, name }) => ({ app_id, name }))),

  getUserGreetingVoicemail: forUser([], ({ site, caller, connection }) => {
    const file = greetingFile(site, caller.id);
    return {
      name: 'Voicemail greeting',
      message_url: fileAddress(site, connection.filesAddress, file, site.now() + linkMilliseconds),
      record_path: greetingPath,
      file_name: file.name,
      size: file.size,
      exists: true,
    };
  }),
};
