import { when } from 'mobx';
import { setPhoneContacts } from '../platform/contacts/__mocks__/phoneContacts';
import { sampleContact } from '../platform/contacts/sampleContacts';
import { permissionsToGrant } from '../platform/device/__mocks__/permissions';
import { setPushToken } from '../platform/notifications/__mocks__/pushMessaging';
import { storedCredentials } from '../platform/storage/__mocks__/credentials';
import { storedEntries, storedTexts } from '../platform/storage/__mocks__/storage';
import { getService, signIn, signInElsewhere, startApp, stopApp } from '../testing/app';
import type { StoreRegistry } from './storeRegistry';

const memory: Map<string, unknown>[] = [storedTexts, storedEntries, storedCredentials];

let stores: StoreRegistry;

async function useContacts(): Promise<void> {
  const { contactsStore, notificationsStore } = stores;
  await when(() => notificationsStore.pushNotificationTokenSent);
  await contactsStore.getContacts({ manualContactSync: true });
  await when(() => contactsStore.state === 'GATHERED_AND_SYNCED');
}

test('a phone that was set up from another one’s backup keeps its own pushes and contacts', async () => {
  permissionsToGrant.add('READ_CONTACTS');
  setPhoneContacts([sampleContact(0)]);
  stores = await startApp();
  await signIn('agent@example.com');
  await useContacts();
  const formerToken = stores.notificationsStore.pushNotificationToken;
  await stopApp();
  const former = memory.map((held) => structuredClone([...held]));

  // Backups don't contain the credentials.
  storedCredentials.clear();
  stores = await startApp();
  // The app reports that the session has expired.
  await when(() => stores.notificationsStore.pendingNotifications.length > 0);
  await signIn('agent@example.com');
  await useContacts();
  const token = stores.notificationsStore.pushNotificationToken;
  expect(token).not.toBe(formerToken);
  await stopApp();

  for (const [index, held] of memory.entries()) {
    held.clear();
    for (const [key, value] of former[index]!) {
      held.set(key, value);
    }
  }
  setPushToken(formerToken!);
  setPhoneContacts([]);
  stores = await startApp();
  await useContacts();
  await when(() => stores.contactsStore.contacts.length === 0);
  await stores.userStore.logout();

  const { ContactService } = await signInElsewhere('agent@example.com');
  expect((await ContactService.getSynchronizedContacts(0)).data).toHaveLength(1);
  expect(getService().control.pushDevices({ user: 'agent' })).toMatchObject([{ token }]);
});
