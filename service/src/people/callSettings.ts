/*
 * Reads, checks and stores how a user's calls are routed and which number they show. Reading falls
 * back to a shared default until something is saved. Saving loads the user, tests the first two
 * forwarding targets and both shown numbers, and only then replaces the stored JSON as a whole, so
 * a refusal leaves the earlier settings in place.
 */
import type { CallSettings, Id } from 'core-client';
import { voiceApps } from '../calls/voiceApps.ts';
import { userAddress } from '../messaging/addresses.ts';
import { Refusal } from '../refusal.ts';
import type { Site } from '../site.ts';
import { phonesOf, type UserRow, userAt, userById } from './people.ts';
import { e164, homeOf } from './reachable.ts';

const ring = { action: 'ring', ring_time: '20' } as const;

const firstCallSettings: CallSettings = {
  incoming: {
    first_action: { ...ring, show: 'caller', to: 'myphones', id: '' },
    second_action: { action: 'forward', to: 'voicemail', id: '' },
    standard_action: { ...ring, to: 'all_internet' },
  },
  outgoing: { show: 'auto', callthru_pin: '' },
};

/**
 * The fallback is one module-level object handed to every caller without saved settings, so treat
 * the result as read-only.
 */
export function callSettingsOf(site: Site, userId: Id): CallSettings {
  const { call_settings } = userById(site, userId);
  return call_settings ? JSON.parse(call_settings) : firstCallSettings;
}

/** The checked part of the settings. The apps define the rest. */
interface CheckedSettings {
  incoming: Record<'first_action' | 'second_action', { to: string; id: string }> & {
    first_action: { show: string };
  };
  outgoing: { show: string };
}

/** Numbers that the user can show to the people they call. */
export function shownNumbers(site: Site, { id, account_id }: Pick<UserRow, 'id' | 'account_id'>): string[] {
  // A row without `user_id` belongs to the whole account, so each of its users may show that
  // number.
  const virtual = site.db.all<{ phnum: string }>(
    'SELECT phnum FROM virtual_numbers WHERE account_id = ? AND (user_id IS NULL OR user_id = ?)',
    account_id,
    id,
  );
  const own = phonesOf(site, id).filter(({ verified }) => verified === 'yes');
  return [...virtual, ...own].map(({ phnum }) => phnum);
}

/**
 * The table holds functions so that only the check for the chosen kind runs its query. Kinds
 * without an entry, such as the default `voicemail` and `myphones`, pass without a check.
 */
function checkTarget(site: Site, user: UserRow, { to, id }: { to: string; id: string }): void {
  const isKnown: Record<string, () => unknown> = {
    phone: () => phonesOf(site, user.id).some(({ phone_id }) => phone_id === id),
    user: () => userAt(site, userAddress(id))?.account_id === user.account_id,
    voiceapp: () => voiceApps.some(({ app_id }) => app_id === id),
    phnum: () => e164(id, homeOf(site, user.id)),
    sip: () => /^(sips?:)?[^@\s]+@[^@\s]+$/.test(id),
  };
  if (isKnown[to] && !isKnown[to]()) {
    throw new Refusal(`Calls can’t be forwarded to “${id}”.`);
  }
}

export function keepCallSettings(site: Site, userId: Id, settings: CheckedSettings): void {
  const user = userById(site, userId);
  const { first_action, second_action } = settings.incoming;
  checkTarget(site, user, first_action);
  checkTarget(site, user, second_action);
  const numbers = shownNumbers(site, user);
  // The accepted words differ by direction: `caller` passes for incoming calls but not for
  // outgoing ones.
  const isShown = (show: string, words: string[]) => words.includes(show) || numbers.includes(show);
  if (
    !isShown(first_action.show, ['caller', 'called', 'none', '']) ||
    !isShown(settings.outgoing.show, ['auto', 'none', ''])
  ) {
    throw new Refusal('Only your own numbers can be shown.');
  }
  site.db.update('users', userId, { call_settings: JSON.stringify(settings) });
}
