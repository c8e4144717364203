/*
 * Drives the address book watcher with a mocked clock and counts calls on two fakes, one for the
 * permission and one for reading the contacts. Each count is taken just before and just after the
 * 15-second interval ends.
 */
import { setPhoneContacts } from '../../platform/contacts/__mocks__/phoneContacts';
import { setStores } from '../../testing/stores';
import { automaticContactsCheck } from './automaticContactsCheck';

test('a burst of changes in the address book leads to one more check', async () => {
  jest.useFakeTimers();
  const refreshContactsPermission = jest.fn(async () => 'GATHERED_AND_SYNCED');
  const getContacts = jest.fn();
  setStores({ contactsStore: { refreshContactsPermission, getContacts } });
  const change = () => setPhoneContacts([]);

  automaticContactsCheck.init();
  change();
  change();
  // The start has checked at once, so both changes wait: one call after 14,999 ms, the second a
  // millisecond later.
  await jest.advanceTimersByTimeAsync(14_999);
  expect(getContacts).toHaveBeenCalledTimes(1);
  await jest.advanceTimersByTimeAsync(1);
  expect(getContacts).toHaveBeenCalledTimes(2);
  change();
  await jest.advanceTimersByTimeAsync(14_999);
  expect(getContacts).toHaveBeenCalledTimes(2);
  // The waiting check runs after 1 ms. Nothing asks during the interval that follows, so the
  // remaining time brings no fourth one.
  await jest.advanceTimersByTimeAsync(60_000);
  expect(getContacts).toHaveBeenCalledTimes(3);

  // The interval has run out by now, so this change checks at once. It raises the permission count
  // to 4, but without permission no contacts are read. The change after the destroy reaches no
  // listener.
  refreshContactsPermission.mockResolvedValue('NOT_PERMITTED');
  change();
  automaticContactsCheck.destroy();
  change();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(refreshContactsPermission).toHaveBeenCalledTimes(4);
  expect(getContacts).toHaveBeenCalledTimes(3);
  jest.useRealTimers();
});
