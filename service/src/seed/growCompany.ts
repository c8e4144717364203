import type { Id } from 'core-client';
import { newId } from '../ids.ts';
import { userAddress } from '../messaging/addresses.ts';
import { openChat } from '../messaging/conversations.ts';
import { openCase } from '../messaging/newCases.ts';
import { archive } from '../messaging/posting.ts';
import { addCustomer } from '../people/customers.ts';
import type { Site } from '../site.ts';
import { accountId } from './seedPeople.ts';

export interface Growth {
  /** They are the first in the team. */
  members: number;
  /** The number of them who have written to the agent. */
  chats: number;
  /** Customers whom the agent has answered before (`answered`), and later ones who are unassigned (`waiting`). */
  waiting: number;
  answered: number;
}

/** Adds many made-up people to the company, to test the app with a large one. */
export function growCompany(site: Site, { members, chats, waiting, answered }: Growth): void {
  const agent = userAddress('agent');
  // Before the members, to whom events would be sent for each customer.
  for (let number = 1; number <= waiting + answered; number++) {
    const { jid: customer } = addCustomer(site, accountId, { firstName: 'Aaron', lastName: String(number) });
    const message = { id: newId(), author: customer, body: `When will order ${number} be here?` };
    const assigned = number <= answered ? { assigned: agent } : {};
    const detail = { csg_id: 'orders', type: 'one-to-many', channel: 'chat', customer, ...assigned } as const;
    openCase(site, accountId, detail, message);
  }
  for (let number = 1; number <= members; number++) {
    const id: Id = newId();
    const jid = userAddress(id);
    const names = { first_name: 'Aaron', last_name: String(number) };
    site.db.insert('users', { id, account_id: accountId, jid, email: `${id}@example.com`, ...names });
    if (number <= chats) {
      const message = { id: newId(), author: jid, body: `Is table ${number} free at noon?` };
      archive(site, openChat(site, accountId, jid, agent), message);
    }
  }
}
