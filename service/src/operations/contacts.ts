/*
 * Keeps the address books that users upload from their devices, and matches their entries with
 * people known here. Uploads are stored per device as JSON; `contactIdFor` gives equal entries of
 * two devices one id, and `contactsOf` folds them into one on reading. `contactRecord` adds
 * normalised numbers, matching people and chats each time a contact is returned, so these follow
 * later changes without a new upload.
 */
import type { Addr, ContactRecord, ContactUpload, Id } from 'core-client';
import * as v from 'valibot';
import { newId } from '../ids.ts';
import { matcher } from '../matching.ts';
import { isCustomer, localPart } from '../messaging/addresses.ts';
import { chatBetween } from '../messaging/conversations.ts';
import { e164, homeOf } from '../people/reachable.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';
import { id, list, text, unused } from './arguments.ts';
import { forUser, type Handlers } from './operation.ts';

/**
 * Pages count from 0: page 0 holds the first 100 contacts, page 1 the 101st to the 200th. One past
 * the end is empty.
 */
const pageSize = 100;

/**
 * Missing and null turn into the same value. Two devices that leave a field out in different ways
 * thus still yield equal JSON, which `contactIdFor` relies on.
 */
const word = v.pipe(
  v.nullish(text, ''),
  v.transform((value) => value ?? ''),
);
const type = v.object({ value: word, label: word });

const contact = v.object({
  mobile_contact_id: id,
  name: word,
  company_name: word,
  homepage: word,
  birth_date: word,
  phone_numbers: list(v.object({ phone_number: word, type })),
  email_addresses: list(v.object({ email_address: word, type })),
  addresses: list(
    v.object({ street: word, postal_code: word, city: word, state: word, country: word, type }),
  ),
});

interface ContactRow {
  /**
   * Not unique in the table: rows of several devices share it while their contacts are equal. A
   * row is identified by user, device and `mobile_contact_id`.
   */
  id: Id;
  user_id: Id;
  device_id: Id;
  mobile_contact_id: Id;
  name: string;
  /**
   * The upload as JSON without its `mobile_contact_id`, which is the device's own and would keep
   * equal entries from matching.
   */
  contact: string;
}

/** Users of any company, and customers of the own one, with one of these numbers or addresses. */
function peopleAt(site: Site, caller: Caller, values: string[]): Addr[] {
  // A row without a match in `users` is a customer's and has to belong to the caller's account.
  // The first sort key is 0 for the own account and 1 for others, so own people come first and are
  // the ones `contactRecord` picks.
  return site.db
    .all<{ jid: Addr }>(
      `SELECT DISTINCT reachable_at.jid FROM reachable_at LEFT JOIN users USING (jid)
       WHERE value IN (SELECT value FROM json_each(?)) AND (users.jid IS NOT NULL OR reachable_at.account_id = ?)
         AND reachable_at.jid <> ? ORDER BY reachable_at.account_id <> ?, reachable_at.jid`,
      JSON.stringify(values),
      caller.accountId,
      caller.jid,
      caller.accountId,
    )
    .map(({ jid }) => jid);
}

function contactRecord(site: Site, caller: Caller, row: ContactRow): ContactRecord {
  const uploaded = JSON.parse(row.contact) as Omit<ContactUpload, 'mobile_contact_id'>;
  const home = homeOf(site, caller.id);
  // Normalised on reading, with the home of the caller; the number as typed stays beside it.
  const phone_numbers = uploaded.phone_numbers.map((phone) => ({
    ...phone,
    normalized_phone_number: e164(phone.phone_number, home) ?? '',
  }));
  // Email addresses are trimmed and put in lower case for the lookup only; the record returns them
  // as uploaded.
  const people = peopleAt(site, caller, [
    ...phone_numbers.map((phone) => phone.normalized_phone_number),
    ...uploaded.email_addresses.map(({ email_address }) => email_address.trim().toLowerCase()),
  ]);
  // The first match wins, so a colleague goes before a user of another company.
  const user = people.find((jid) => !isCustomer(jid));
  // Without a match the user and participant fields are undefined. People the caller has no chat
  // with add an empty list, which flatMap drops, so `conversation_ids` holds existing chats only.
  return {
    ...uploaded,
    phone_numbers,
    mobile_contact_id: row.mobile_contact_id,
    contact_id: row.id,
    user_id: user && localPart(user),
    user_jid: user,
    participant_jid: people.find(isCustomer),
    conversation_ids: people.flatMap((jid) => chatBetween(site, caller.jid, jid)?.id ?? []),
  };
}

/**
 * Duplicate: a user's devices mostly have the same contacts. Equal entries of two address books share one id, so that
 * the user sees each person once. An entry gets its own id when only one of them changes.
 */
function contactIdFor(site: Site, entry: Omit<ContactRow, 'id'>): Id {
  const { user_id, device_id, mobile_contact_id, contact } = entry;
  const known = site.db.one<ContactRow>(
    'SELECT * FROM contacts WHERE user_id = ? AND device_id = ? AND mobile_contact_id = ?',
    user_id,
    device_id,
    mobile_contact_id,
  );
  if (known?.contact === contact) {
    return known.id;
  }
  // Looks for an equal entry under an id this device doesn't use yet. Without that condition, two
  // equal entries in one address book would get the same id and show up as one.
  const like = site.db.one<ContactRow>(
    `SELECT * FROM contacts AS other WHERE user_id = ? AND contact = ?
     AND NOT EXISTS (SELECT 1 FROM contacts WHERE id = other.id AND device_id = ?)`,
    user_id,
    contact,
    device_id,
  );
  if (like) {
    return like.id;
  }
  // Asks whether another device still uses the old id; if so, keeping it would put two different
  // contacts under one id.
  const isShared = site.db.one(
    'SELECT 1 FROM contacts WHERE id = ? AND device_id <> ?',
    known?.id,
    device_id,
  );
  // Say phone and tablet share id A. A change on the phone gets a new id B, as the tablet still
  // holds A. When the tablet uploads the same change, the query above finds the phone's row and
  // returns B, and both are one again.
  return known && !isShared ? known.id : newId();
}

/** The contacts of all the user's devices. */
function contactsOf(site: Site, userId: Id): ContactRow[] {
  // Grouping leaves one row for each id, and it matters little which, as rows with the same id
  // hold equal contacts. The id as second sort key keeps people of the same name in a fixed order,
  // so that pages don't overlap.
  return site.db.all<ContactRow>(
    'SELECT * FROM contacts WHERE user_id = ? GROUP BY id ORDER BY name COLLATE NOCASE, id',
    userId,
  );
}

export const contacts: Handlers<'ContactService'> = {
  synchronizeContactsBatch: forUser(
    [
      v.object({
        batch_id: id,
        batch_size: unused,
        contacts_size: unused,
        contacts_batch: v.object({ device_id: id, saved: list(contact), removed: list(id) }),
      }),
      unused,
    ],
    ({ site, caller }, { batch_id, contacts_batch: { device_id, saved, removed } }) => {
      const user_id = caller.id;
      // Remembered for `resumeSynchronization`, which tells the device which batches have arrived.
      site.db.save('contact_uploads', ['user_id', 'device_id', 'batch_id'], { user_id, device_id, batch_id });
      // Removals go first, so an entry named in both lists ends up saved.
      for (const gone of removed) {
        site.db.run(
          'DELETE FROM contacts WHERE user_id = ? AND device_id = ? AND mobile_contact_id = ?',
          user_id,
          device_id,
          gone,
        );
      }
      const succeeded = saved.map(({ mobile_contact_id, ...uploaded }) => {
        const contact = JSON.stringify(uploaded);
        const entry = { user_id, device_id, mobile_contact_id, name: uploaded.name, contact };
        // The id has to be settled before the save below, which replaces the old row that
        // `contactIdFor` compares with. Entries are handled one by one, so each sees those saved
        // before it.
        const row = { ...entry, id: contactIdFor(site, entry) };
        site.db.save('contacts', ['user_id', 'device_id', 'mobile_contact_id'], row);
        return contactRecord(site, caller, row);
      });
      return { succeeded };
    },
  ),

  resumeSynchronization: forUser([id], ({ site, caller }, device_id) => {
    const uploads = site.db.all<{ batch_id: Id }>(
      'SELECT batch_id FROM contact_uploads WHERE user_id = ? AND device_id = ?',
      caller.id,
      device_id,
    );
    // A device with no batch on record gets an empty id and an empty list.
    return {
      device_id: uploads.length ? device_id : '',
      batch_content_ids: uploads.map(({ batch_id }) => batch_id),
    };
  }),

  getSynchronizedContacts: forUser(
    [v.pipe(v.number(), v.integer(), v.minValue(0))],
    ({ site, caller }, page) => ({
      data: contactsOf(site, caller.id)
        .slice(page * pageSize, (page + 1) * pageSize)
        .map((row) => contactRecord(site, caller, row)),
    }),
  ),

  searchContacts: forUser([text], ({ site, caller }, words) => {
    const isFound = matcher(words);
    // Spaces, brackets and hyphens are dropped here and from the stored numbers below, so that
    // "(030) 12-34" is searched as "0301234". Both the typed and the normalised form of a number
    // are tried, and either can match.
    const isNumberFound = matcher(words.replace(/[\s()-]/g, ''));
    return {
      data: contactsOf(site, caller.id)
        .map((row) => contactRecord(site, caller, row))
        .filter(
          ({ name, company_name, email_addresses, phone_numbers }) =>
            isFound(name, company_name, ...email_addresses.map(({ email_address }) => email_address)) ||
            isNumberFound(
              ...phone_numbers.flatMap((phone) => [
                phone.normalized_phone_number,
                phone.phone_number.replace(/[\s()-]/g, ''),
              ]),
            ),
        ),
    };
  }),
};
