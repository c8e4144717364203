import type { Addr } from 'core-client';
import * as v from 'valibot';
import { Connection } from '../connections.ts';
import { type Letter, sendPush } from '../letters.ts';
import { customerAddress, localPart, userAddress } from '../messaging/addresses.ts';
import { postNotice } from '../messaging/notices.ts';
import { announce, withdraw } from '../messaging/presence.ts';
import { devicesOf } from '../messaging/pushes.ts';
import { customerAt, userAt } from '../people/people.ts';
import { notFound } from '../refusal.ts';
import { growCompany } from '../seed/growCompany.ts';
import { seed } from '../seed/seed.ts';
import { endSessions } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';
import { action } from './action.ts';

const text = v.pipe(v.string(), v.nonEmpty());

/** Devices of simulated people. */
const pretended = new WeakMap<Site, Map<Addr, Connection>>();

function pretendedIn(site: Site): Map<Addr, Connection> {
  const devices = pretended.get(site) ?? new Map<Addr, Connection>();
  pretended.set(site, devices);
  return devices;
}

/** `person`: id of a user or customer. */
export const comesOnline = action(
  v.object({ person: text, isAway: v.optional(v.boolean(), false) }),
  (site, { person, isAway }) => {
    const found = userAt(site, userAddress(person)) ?? customerAt(site, customerAddress(person));
    if (!found) {
      throw notFound('person');
    }
    const { jid, id, account_id: accountId } = found;
    const devices = pretendedIn(site);
    const device =
      devices.get(jid) ??
      new Connection({ filesAddress: '', ipAddress: '', send() {}, confirm() {}, close() {} });
    device.caller = { jid, id, accountId, isGuest: jid === customerAddress(id), sessionId: '' };
    devices.set(jid, device);
    site.connections.add(device);
    announce(site, device, { type: 'available', ...(isAway && { show: 'away' }) });
  },
);

export const goesOffline = action(v.object({ person: text }), (site, { person }) => {
  const devices = pretendedIn(site);
  const [jid, device] = [...devices].find(([address]) => localPart(address) === person) ?? [];
  if (!jid || !device) {
    throw notFound('pretended device');
  }
  devices.delete(jid);
  site.connections.remove(device);
  withdraw(site, device);
});

const size = v.optional(v.pipe(v.number(), v.integer(), v.maxValue(20_000)), 0);

export const companyGrows = action(
  v.object({ members: size, chats: size, waiting: size, answered: size }),
  (site, growth) => site.db.atomically(() => growCompany(site, growth)),
);

export const noticeIsPosted = action(
  v.object({
    user: text,
    subject: text,
    body: v.optional(v.string(), ''),
    /** Keys of the notice's data, such as "notif-type" or "criticality". */
    data: v.optional(v.record(v.string(), v.string()), {}),
  }),
  (site, { user, ...notice }) => postNotice(site, userAddress(user), notice),
);

/**
 * Sends any data as a push, without a check. One that is tapped at once also starts the app the next time it is opened.
 */
export const pushArrives = action(
  v.object({
    user: text,
    title: v.optional(v.string(), ''),
    body: v.optional(v.string(), ''),
    data: v.optional(v.record(v.string(), v.string()), {}),
    isTapped: v.optional(v.boolean(), false),
  }),
  (site, { user, ...push }) => {
    for (const { token } of devicesOf(site, userAddress(user))) {
      sendPush(site, token, push);
    }
  },
);

/** The devices to which a user's pushes are sent. */
export const pushDevices = action(v.object({ user: text }), (site, { user }) =>
  devicesOf(site, userAddress(user)).map(({ id, token }) => ({ id, token })),
);

/** The e-mails, SMS and pushes that were "sent", with their codes and links, the newest first. */
export const letters = action(v.object({ recipient: v.optional(v.string()) }), (site, { recipient }) =>
  site.db.all<Letter & { sent_at: number }>(
    'SELECT kind, recipient, body, sent_at FROM letters WHERE recipient = coalesce(?, recipient) ORDER BY id DESC LIMIT 100',
    recipient,
  ),
);

/** Simulates a network failure, after which the clients reconnect. */
export const connectionsAreLost = action(v.object({ user: text }), (site, { user }) => {
  site.connections.cut(site.connections.of([userAddress(user)]));
});

/** Ends all access tokens, and with `refreshTokens` the sessions as well. */
export const tokensExpire = action(
  v.object({ user: text, refreshTokens: v.optional(v.boolean(), false) }),
  (site, { user, refreshTokens }) => {
    const jid = userAddress(user);
    if (refreshTokens) {
      endSessions(site, jid);
    } else {
      site.db.run('UPDATE sessions SET access_from = ? WHERE jid = ?', site.now() / 1000, jid);
    }
  },
);

/** Resets everything to the sample company, and signs everybody out. */
export const reset = action(v.object({}), (site) => {
  site.switchboard.endCalls();
  site.connections.cut(site.connections.all());
  site.db.clear();
  site.archiveIds.restart();
  seed(site);
});
