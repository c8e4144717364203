/*
 * Runs the contacts store in the started app against a test service and a mocked address book,
 * from reading the entries through the upload to what the service answers. A typical test signs
 * in, fills the address book, calls getContacts with manualContactSync and waits with isDone. Then
 * it changes the book, cuts the network, fails or delays a request, or restarts the app. The
 * results are read from the store's list, from the batches that watchUploads records and from what
 * heldByService counts.
 */
import type { ContactsBatch } from 'core-client';
import { autorun, when } from 'mobx';
import { refreshReachability } from '../../../service/src/people/phones';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { getCoreClient } from '../../app/session/coreClient';
import {
  phoneContacts,
  setPhoneContacts,
  setPhoneContactsAccess,
} from '../../platform/contacts/__mocks__/phoneContacts';
import { sampleContact } from '../../platform/contacts/sampleContacts';
import { setNetwork } from '../../platform/device/__mocks__/network';
import { permissionsToGrant } from '../../platform/device/__mocks__/permissions';
import { getService, restartApp, signIn, signInElsewhere, startApp } from '../../testing/app';
import { Contact } from './Contact';
import type { ContactsStore } from './ContactsStore';
import { CONTACT_STATES } from './contactConstants';

const { GATHERED_AND_SYNCED, GATHERING, NOT_PERMITTED, SYNC_ERROR } = CONTACT_STATES;
/**
 * The address belongs to a user of the test service, so an upload links this contact to that user,
 * whose name there isn't 'My boss'.
 */
const colleague = {
  identifier: 'colleague',
  displayName: 'My boss',
  emailAddresses: [{ value: 'admin@example.com' }],
};

const book = (size: number) => Array.from({ length: size }, (_, place) => sampleContact(place));
/**
 * Passes at once if the state is already reached, so the work to wait for must have begun before.
 */
const isDone = (store: ContactsStore) => when(() => store.state === GATHERED_AND_SYNCED);

/** The batches that reach the service from here on. */
async function watchUploads(fail: (batch: ContactsBatch) => boolean = () => false): Promise<ContactsBatch[]> {
  const { ContactService } = await getCoreClient();
  // The real method is kept and called in the end, so that recorded batches do arrive at the
  // service.
  const { synchronizeContactsBatch } = ContactService;
  const uploads: ContactsBatch[] = [];
  ContactService.synchronizeContactsBatch = async (batch, force) => {
    // Asked before the batch is recorded: one that fails is neither in the returned list nor at
    // the service.
    if (fail(batch)) {
      throw { message: 'Out of order' };
    }
    uploads.push(batch);
    return synchronizeContactsBatch(batch, force);
  };
  return uploads;
}

async function heldByService(): Promise<number> {
  const { ContactService } = await getCoreClient();
  // Three pages are enough for the 250 contacts that the largest count here expects.
  const pages = await Promise.all([0, 1, 2].map((page) => ContactService.getSynchronizedContacts(page)));
  return pages.flatMap(({ data }) => data).length;
}

/**
 * Lists only the contacts that were saved; the deletions are in contacts_batch.removed.
 */
const idsIn = (uploads: ContactsBatch[]) =>
  uploads.flatMap(({ contacts_batch }) => contacts_batch.saved.map((contact) => contact.mobile_contact_id));

beforeEach(() => {
  permissionsToGrant.add('READ_CONTACTS');
  setPhoneContactsAccess(true);
});

test('an address book is uploaded in batches, and later only what has changed in it', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  const entries = [...book(249), colleague];
  setPhoneContacts(entries);
  // Before the user has asked for it with manualContactSync, a plain call starts nothing. After
  // that, plain calls are enough, as further down.
  expect(await contactsStore.getContacts()).toBe(false);

  const progress: number[] = [];
  const stop = autorun(() => progress.push(contactsStore.syncProgress));
  expect(await contactsStore.getContacts({ manualContactSync: true })).toBe(true);
  await isDone(contactsStore);
  stop();
  // The 250 contacts go up 100 at a time: 100 of 250 are 40 percent, 200 are 80 and the last 50
  // make it 100. Then the progress falls back to 0 for the next upload.
  expect(progress).toEqual([0, 40, 80, 100, 0]);
  expect(await heldByService()).toBe(250);
  const found = contactsStore.getContactByMobileId('colleague')!;
  // The name of the linked user goes before the one in the address book.
  expect(found.displayName).not.toBe('My boss');
  expect(contactsStore.getContactByJid(found.userJid)).toBe(found);

  const uploads = await watchUploads();
  // The first entry gets another name and the second one is missing, so one contact has to be
  // saved and one removed. 'sample-1' is the first entry, as the identifiers count from 1.
  setPhoneContacts([{ ...entries[0]!, displayName: 'Changed' }, ...entries.slice(2)]);
  await contactsStore.getContacts();
  await isDone(contactsStore);
  expect(idsIn(uploads)).toEqual(['sample-1']);
  expect(contactsStore.contacts).toHaveLength(249);
  expect(await heldByService()).toBe(249);

  await contactsStore.getContacts();
  await isDone(contactsStore);
  // Still the one batch from before: reading an unchanged address book uploads nothing.
  expect(uploads).toHaveLength(1);
});

test('a contact whose name has changed moves to its place in the list', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  const [first, ...others] = book(3);
  setPhoneContacts([first!, ...others]);
  await contactsStore.getContacts({ manualContactSync: true });
  await isDone(contactsStore);
  let shown: Contact[] = [];
  const stop = autorun(() => {
    // renderedContacts watches the list but not the names in it. The autorun sees the new order
    // only if the store puts another list in place when a name changes.
    shown = contactsStore.renderedContacts;
  });
  setPhoneContacts([{ ...first!, displayName: 'Ö' }, ...others]);
  await contactsStore.getContacts();
  await isDone(contactsStore);
  stop();
  expect(shown.at(-1)!.name).toBe('Ö');
});

test('the app goes on while a large address book is read, and knows how far that is', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts(book(500));
  await contactsStore.getContacts({ manualContactSync: true });
  const seen = new Set<number>();
  while (contactsStore.state === GATHERING) {
    seen.add(contactsStore.gatherProgress);
    // Gives the event loop a turn. The loop can see the steps in between only if the reading gives
    // way, too; if it ran in one go, steps would be missing from the set.
    await new Promise(setImmediate);
  }
  expect([...seen]).toEqual([0, 20, 40, 60, 80, 100]);
  expect(contactsStore.contacts).toHaveLength(500);
});

test('race: a contact that is deleted while the address book is read deletes no other one', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  const entries = book(150);
  setPhoneContacts(entries);
  await contactsStore.getContacts({ manualContactSync: true });
  await isDone(contactsStore);

  const uploads = await watchUploads();
  const { getRange } = phoneContacts;
  const read = getRange.getMockImplementation()!;
  getRange.mockImplementation(async (offset, count) => {
    const page = await read(offset, count);
    // The page has been read from the old book when its first entry is deleted, which moves all
    // later entries up one place. If the running pass simply went on at the next offset, it would
    // skip one entry, and that one would look deleted.
    if (offset === 20) {
      // Put back first, so that the second reading isn't disturbed as well.
      getRange.mockImplementation(read);
      setPhoneContacts([{ ...entries[1]!, displayName: 'Changed' }, ...entries.slice(2)]);
      contactsStore.getContacts();
    }
    return page;
  });
  contactsStore.getContacts();
  // Waits for the new name first, since the state may still be the one from the first upload.
  await when(() => contactsStore.contacts.some(({ name }) => name === 'Changed'));
  await isDone(contactsStore);
  expect(contactsStore.contacts).toHaveLength(149);
  // Of 150 entries only the first is gone, so no other identifier may be reported.
  expect(uploads.flatMap(({ contacts_batch }) => contacts_batch.removed)).toEqual([entries[0]!.identifier]);
});

test('a contact who joins the service later is known as its user an hour after the last look, also after a restart', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts([
    { identifier: 'eve', displayName: 'Eve', emailAddresses: [{ value: 'eve@cafe.example' }] },
  ]);
  await contactsStore.getContacts({ manualContactSync: true });
  await isDone(contactsStore);
  // Nobody at the service has this address yet, so there is no userJid and no person to call.
  expect(contactsStore.contacts[0]!.isFreeToCall).toBe(false);

  const { site } = getService();
  getService().act(() => {
    site.db.update('users', 'zoe', { email: 'eve@cafe.example' });
    refreshReachability(site, 'zoe');
  });
  const restarted = (await restartApp()).contactsStore;
  const { ContactService } = await getCoreClient();
  const getPage = jest.spyOn(ContactService, 'getSynchronizedContacts');
  await restarted.serviceContacts.findNewUsers();
  // The last look was less than an hour ago, and the restart hasn't made the store forget it, so
  // no page is asked for.
  expect(getPage).not.toHaveBeenCalled();

  // 3,600,000 milliseconds are one hour. The next start then looks by itself, without a call from
  // here.
  restarted.lastLookAt -= 3_600_000;
  const later = (await restartApp()).contactsStore;
  await when(() => later.contacts[0]!.isFreeToCall);
});

test('who has the address of a contact without a name is found, too', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts([{ identifier: 'cafe', emailAddresses: [{ value: 'eve@cafe.example' }] }]);
  await contactsStore.getContacts({ manualContactSync: true });
  await isDone(contactsStore);
  const { site } = getService();
  getService().act(() => site.db.update('users', 'zoe', { email: 'eve@cafe.example' }));
  refreshReachability(site, 'zoe');
  const [contact] = contactsStore.contacts;
  // There is no name to search for, so the right contact has to be picked from the answer by its
  // id. It is enriched in place, which is why the same object can be checked below.
  await contactsStore.lookUpAgain(contact!);
  expect(contact!.userJid).toMatch(/^zoe@/);
});

test('an upload that fails goes on after a restart, and what was deleted is deleted then', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts([...book(3), colleague]);
  await contactsStore.getContacts({ manualContactSync: true });
  await isDone(contactsStore);

  // Lets one batch through and fails the next. The callback may name `uploads` because it runs
  // only when a batch is sent, after the assignment.
  const uploads = await watchUploads(() => uploads.length === 1);
  setPhoneContacts(book(250));
  contactsStore.getContacts();
  await when(() => contactsStore.state === SYNC_ERROR);

  const restarted = (await restartApp()).contactsStore;
  const laterUploads = await watchUploads();
  await isDone(restarted);
  expect(new Set([...idsIn(uploads), ...idsIn(laterUploads)]).size).toBe(247);
  // Three of the 250 entries were known, so 247 are new. The first batch took 100 of them, and 147
  // are left for the time after the restart; none is sent twice.
  expect(idsIn(laterUploads)).toHaveLength(147);
  // The 3 known and 247 new ones. It would be 251 if the deletion of the colleague had been lost
  // with the failed upload.
  expect(await heldByService()).toBe(250);
});

test('lost response: a contact whose upload has arrived is still recognised as a colleague', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts([colleague]);
  const { ContactService } = await getCoreClient();
  const { synchronizeContactsBatch } = ContactService;
  // The service takes the batch in, but the app sees an error and so never gets the answer that
  // names the user.
  ContactService.synchronizeContactsBatch = async (batch, force) => {
    await synchronizeContactsBatch(batch, force);
    throw { message: 'Connection lost' };
  };
  contactsStore.getContacts({ manualContactSync: true });
  await when(() => contactsStore.state === SYNC_ERROR);
  ContactService.synchronizeContactsBatch = synchronizeContactsBatch;
  await contactsStore.resumeSync();
  const [boss] = contactsStore.contacts;
  expect(boss!.userJid).toBe('admin@chat.kalvora.example');

  // As an earlier version has left it.
  Object.assign(boss!, { id: boss!.mobileId, userJid: null });
  // An id equal to the mobileId means that the service hasn't named the contact. Reading the
  // address book has to mend this although the entry itself is unchanged.
  await contactsStore.gatherPhoneContacts();
  expect(boss!.userJid).toBe('admin@chat.kalvora.example');
});

test('a deletion that the service didn’t hear of is told with the next connection', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts([...book(3), colleague]);
  await contactsStore.getContacts({ manualContactSync: true });
  await isDone(contactsStore);

  let isOut = true;
  await watchUploads(() => isOut);
  setPhoneContacts(book(3));
  contactsStore.getContacts();
  await when(() => contactsStore.state === SYNC_ERROR);
  // The deleted colleague stays in the list until the service has heard of it, or the deletion
  // would be forgotten.
  expect(contactsStore.contacts).toHaveLength(4);

  isOut = false;
  setNetwork('none');
  // The connection must be seen to end before the network returns, as it is the next connection
  // that starts the upload again.
  await when(() => !ConnectionStore.connectedOverXMPP);
  setNetwork('wifi');
  await isDone(contactsStore);
  expect(contactsStore.contacts).toHaveLength(3);
  expect(await heldByService()).toBe(3);
});

test.each([
  ['without a network', () => setNetwork('none')],
  [
    'while the upload has failed',
    async (store: ContactsStore) => {
      let isOut = true;
      await watchUploads(() => isOut);
      setPhoneContacts(book(3));
      store.getContacts();
      await when(() => store.state === SYNC_ERROR);
      // From here on uploads work again, but the store is left in SYNC_ERROR with its third
      // contact not yet sent.
      isOut = false;
    },
  ],
])('a contact that is added %s is there after the next connection', async (_, disturb) => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts(book(2));
  await contactsStore.getContacts({ manualContactSync: true });
  await isDone(contactsStore);

  await disturb(contactsStore);
  setPhoneContacts([...book(3), colleague]);
  await contactsStore.getContacts();
  setNetwork('none');
  await when(() => !ConnectionStore.connectedOverXMPP);
  setNetwork('wifi');
  // Waiting for the fourth contact first keeps isDone from passing on an earlier upload.
  await when(() => contactsStore.contacts.length === 4);
  await isDone(contactsStore);
  expect(await heldByService()).toBe(4);
});

test('the contacts of the user’s other phone are kept apart from this one’s address book', async () => {
  const entry = (identifier: string, displayName: string, value: string) => ({
    identifier,
    displayName,
    phoneNumbers: [{ label: 'mobile', value }],
  });
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  // Fills the address book as the other phone has it, only to make the records that are uploaded
  // from there. On that phone '1' is Dan, while on this one '1' is Ann.
  setPhoneContacts([entry('1', 'Dan', '08-1'), entry('2', 'Ann', '08-2')]);
  const saved = (await phoneContacts.getRange(0, 2)).map((one) =>
    Contact.deserializeRawContact(one).serializeToSync(),
  );
  const { ContactService } = await signInElsewhere('agent@example.com');
  await ContactService.synchronizeContactsBatch(
    {
      batch_id: '1',
      batch_size: 2,
      contacts_size: 2,
      contacts_batch: { device_id: 'other', saved, removed: [] },
    },
    false,
  );
  const listed = () => contactsStore.renderedContacts.map(({ name, phones }) => [name, phones[0]!.number]);

  setPhoneContacts([entry('1', 'Ann', '08-3'), entry('3', 'Eve', '08-4')]);
  await contactsStore.getContacts({ manualContactSync: true });
  await isDone(contactsStore);
  // Brings in Dan, whom only the other phone has. The other phone's Ann is left out because an own
  // contact is listed under the same name, so the number 08-3 stays.
  await contactsStore.getAccountContactsWithAvatars();
  // Ann has another number by now.
  const everybody = [
    ['Ann', '08-3'],
    ['Dan', '08-1'],
    ['Eve', '08-4'],
  ];
  expect(listed()).toEqual(everybody);
  const { contacts } = contactsStore;
  // Own contacts are keyed by their mobileId and Dan by the service's id, so the two kinds can't
  // clash.
  expect(new Set(contacts.map(({ key }) => key)).size).toBe(3);
  expect(contacts.map((contact) => contactsStore.findOriginal(contact))).toEqual(contacts);
  // A search result has no mobileId, so its original is found by the id that the service gave it.
  const [found] = await contactsStore.searchContacts('08-3');
  expect(contactsStore.findOriginal(found!)).toBe(contactsStore.getContactByMobileId('1'));

  // As an earlier version has left them.
  contactsStore.contacts = contacts.map((contact) =>
    contact.name === 'Dan' ? Object.assign(contact, { mobileId: '1' }) : contact,
  );
  await contactsStore.getContacts();
  await isDone(contactsStore);
  // Dan now shares the mobileId '1' with Ann, who stands first in the list and keeps it. Dan is
  // dropped until the service's list brings him back as a contact of the other phone.
  expect(listed()).toEqual(everybody.filter(([name]) => name !== 'Dan'));
  await contactsStore.getAccountContactsWithAvatars();
  expect(listed()).toEqual(everybody);

  const uploads = await watchUploads();
  setPhoneContacts([]);
  await contactsStore.getContacts();
  await isDone(contactsStore);
  // Only this phone's entries are reported as deleted; Dan isn't in its address book and must
  // survive its emptying.
  expect(uploads.map(({ contacts_batch }) => contacts_batch.removed)).toEqual([['1', '3']]);
  expect(listed()).toEqual([['Dan', '08-1']]);
});

test('an address book that was read in part when the app ended loses no contacts', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts(book(150));
  await contactsStore.getContacts({ manualContactSync: true });
  await isDone(contactsStore);

  const { getRange } = phoneContacts;
  const read = getRange.getMockImplementation()!;
  // Pages from place 120 on never arrive, so the reading hangs with part of the book read until
  // the app is restarted.
  getRange.mockImplementation((offset, count) =>
    offset < 120 ? read(offset, count) : new Promise(() => {}),
  );
  contactsStore.getContacts();
  await when(() => contactsStore.state === GATHERING);
  const restarted = (await restartApp()).contactsStore;
  getRange.mockImplementation(read);
  await isDone(restarted);
  // Had the part been taken for the whole book, the entries that weren't read would have been
  // deleted here and at the service.
  expect(restarted.contacts).toHaveLength(150);
  expect(await heldByService()).toBe(150);
});

test('stale response: the next user sees nothing of the contacts', async () => {
  const { contactsStore, userStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts(book(20));
  const { ContactService } = await getCoreClient();
  const { synchronizeContactsBatch, getSynchronizedContacts } = ContactService;
  // Resolves when the logout has finished. Both requests below wait for it, so that their answers
  // reach the app only after the user has left. The logout itself is started by the request for a
  // page.
  const signedOut = new Promise((resolve) => {
    ContactService.synchronizeContactsBatch = async (batch, force) => {
      const answer = await synchronizeContactsBatch(batch, force);
      await signedOut;
      return answer;
    };
    ContactService.getSynchronizedContacts = async (page) => {
      const answer = await getSynchronizedContacts(page);
      resolve(userStore.logout());
      await signedOut;
      return answer;
    };
  });
  await contactsStore.getContacts({ manualContactSync: true });
  // The upload has to be under way before the logout, or there would be no late answer to it.
  await when(() => contactsStore.contacts[0]?.syncState === 'SYNCING');
  await expect(contactsStore.getAccountContactsWithAvatars()).rejects.toMatchObject({ cancelled: true });
  await signIn('admin@example.com');
  expect(contactsStore).toMatchObject({ state: NOT_PERMITTED, userGaveConsent: false, contacts: [] });
});

test('race: whoever signs out while the address book is being counted takes it along', async () => {
  const { contactsStore, userStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts(book(1));
  const count = Promise.withResolvers<number>();
  // Holds back the count, so that the logout falls between the start of the reading and its first
  // result.
  phoneContacts.getCount.mockReturnValueOnce(count.promise);
  const gathering = contactsStore.gatherPhoneContacts();
  await userStore.logout();
  count.resolve(1);
  await gathering;
  // The count of 1 arrives for a user who has left, and must not bring the entry into the emptied
  // store.
  expect(contactsStore.contacts.length).toBe(0);
});

test('without the permission nothing is read, and taking it back empties the list', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts(book(20));
  setPhoneContactsAccess(false);
  expect(await contactsStore.getContacts({ manualContactSync: true })).toBe(false);
  expect(contactsStore.state).toBe(NOT_PERMITTED);

  setPhoneContactsAccess(true);
  const request = { manualContactSync: true, syncOnlyIfNotPermitted: true };
  expect(await contactsStore.getContacts(request)).toBe(true);
  await isDone(contactsStore);
  // With syncOnlyIfNotPermitted a store that already has its contacts says yes and starts nothing,
  // so the state can be checked right away without waiting.
  expect(await contactsStore.getContacts(request)).toBe(true);
  expect(contactsStore.state).toBe(GATHERED_AND_SYNCED);

  setPhoneContactsAccess(false);
  expect(await contactsStore.refreshContactsPermission()).toBe(NOT_PERMITTED);
  expect(contactsStore.contacts).toEqual([]);
});

test('the service’s list completes the phone’s, and a failed request leaves both alone', async () => {
  const { contactsStore } = await startApp();
  await signIn('agent@example.com');
  setPhoneContacts([...book(120), colleague]);
  await contactsStore.getContacts({ manualContactSync: true });
  await isDone(contactsStore);
  await contactsStore.getAccountContactsWithAvatars();
  // The service hands out the same contacts that this phone has uploaded. They are matched by id,
  // so the 120 and the colleague stay 121.
  expect(contactsStore.contacts).toHaveLength(121);

  const { ContactService } = await getCoreClient();
  ContactService.getSynchronizedContacts = () => Promise.reject({ message: 'Out of order' });
  // The caller gets the error as it is, and the list is untouched because it changes only once an
  // answer is there.
  await expect(contactsStore.getAccountContactsWithAvatars()).rejects.toEqual({ message: 'Out of order' });
  expect(contactsStore.contacts).toHaveLength(121);
});
