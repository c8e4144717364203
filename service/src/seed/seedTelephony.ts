/*
 * Writes the sample phone numbers and desk phones into the site's database, from two constant
 * tables. The user ids in these tables link the rows to people, and a virtual number without one
 * goes in under the account alone.
 */
import type { Id, VirtualNumber } from 'core-client';
import type { Site } from '../site.ts';
import { accountId } from './seedPeople.ts';

/** Number, city, and the user who owns it; the others are the company's. All are reserved for fiction. */
const virtualNumbers: [string, string, Id?][] = [
  ['+46 8 465 004 30', 'Stockholm', 'agent'],
  ['+44 20 7946 0130', 'London', 'agent'],
  ['+46 8 465 004 31', 'Stockholm', 'admin'],
  ['+46 8 465 004 40', 'Stockholm'],
  ['+1 202 555 0140', 'Washington'],
];

/**
 * A city that is missing here yields an empty country, so a new city in the table above needs an
 * entry too.
 */
const countryOf = (city: string) => ({ Stockholm: 'SWE', London: 'GBR', Washington: 'USA' })[city] ?? '';

const deskPhones: [Id, string][] = [
  ['agent', 'Desk phone T41'],
  ['admin', 'Conference phone C60'],
];

export function seedTelephony(site: Site): void {
  for (const [phone_number, city_name, user_id] of virtualNumbers) {
    // '+46 8 465 004 30' becomes '+46846500430'; the spaced form survives only inside the record.
    const phnum = phone_number.replaceAll(' ', '');
    const record: VirtualNumber = {
      phnum,
      phone_number,
      country: countryOf(city_name),
      city_name,
      cli_support: 'yes',
      sms_enabled: city_name !== 'Washington',
      branded: false,
      connect_to: user_id ?? '',
    };
    site.db.insert('virtual_numbers', {
      phnum,
      account_id: accountId,
      user_id,
      record: JSON.stringify(record),
    });
  }
  // The row's id comes from the user, so a second desk phone for one user would repeat it. The
  // index only gives each phone its own last MAC digit, which fits up to nine phones.
  deskPhones.forEach(([user_id, useragent], index) => {
    const address = `sip:${user_id}-desk@sip.kalvora.example`;
    site.db.insert('phones', {
      id: `${user_id}-desk`,
      user_id,
      number: address,
      name: 'Desk',
      type: 'sip',
      verified: 'yes',
      sip_details: JSON.stringify({
        registered: true,
        registered_since: '2026-11-02 08:14',
        auto_provision: true,
        address,
        useragent,
        mac: `00:00:5E:00:53:0${index + 1}`,
      }),
    });
  });
}
