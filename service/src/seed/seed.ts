import { userAddress } from '../messaging/addresses.ts';
import { hashPassword } from '../sessions/passwords.ts';
import type { Site } from '../site.ts';

export function seed(site: Site): void {
  if (site.db.one('SELECT 1 FROM accounts')) return;
  site.db.atomically(() => {
    site.db.insert('accounts', { id: 'northwind', name: 'Northwind', sms_number: '+46852500100' });
    const password = hashPassword(site.settings.devPassword);
    for (const name of ['admin', 'agent']) {
      site.db.insert('users', {
        id: name,
        account_id: 'northwind',
        jid: userAddress(name),
        email: `${name}@example.com`,
        password,
        first_name: name,
        last_name: 'X',
      });
    }
  });
}
