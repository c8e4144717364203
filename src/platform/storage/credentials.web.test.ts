/*
 * Tests the encrypted credentials against a simulated IndexedDB. Each `openPage` loads fresh
 * modules, so the pages share nothing but the database, and each has to find or make the
 * encryption key by itself.
 */
import 'fake-indexeddb/auto';

// Expo's polyfill turns keys into plain objects, which a browser doesn't.
globalThis.structuredClone = (value) => value;

/** A page of the browser: it has its own modules, and shares the database with the others. */
function openPage(): typeof import('./credentials.web') {
  let page!: typeof import('./credentials.web');
  jest.isolateModules(() => {
    page = jest.requireActual('./credentials.web');
  });
  return page;
}

test('race: two pages that save secrets at the same time can read each other’s', async () => {
  const [first, second] = [openPage().credentials, openPage().credentials];
  // Both pages may find no key and make one, but only the first can be added. The other page has
  // to adopt it, or its secret would be unreadable later.
  await Promise.all([first.write('access', 'första'), second.write('refresh', 'второй')]);
  const later = openPage().credentials;
  expect([await later.read('access'), await later.read('refresh')]).toEqual(['första', 'второй']);
  await later.remove('access');
  expect(await first.read('access')).toBeUndefined();
});

test('the database contains neither the secret nor a key that can be exported', async () => {
  await openPage().credentials.write('access', 'the secret');
  const { askDatabase } = jest.requireActual<typeof import('./browserDatabase')>('./browserDatabase');
  const held = await askDatabase<unknown[]>(['credentials'], 'readonly', (shelf) => shelf!.getAll());
  const key = held.find((each) => each instanceof CryptoKey)!;
  await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow();
  // Latin-1 has a character for each byte, so a secret stored as plain text would show up here.
  // The key has no `bytes` and yields an empty text.
  const texts = held.map((each) => new TextDecoder('latin1').decode((each as { bytes?: ArrayBuffer }).bytes));
  expect(texts.join()).not.toContain('secret');
});

test('retry: after a failure the database is opened with the next request', async () => {
  const open = jest.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
    const opening = { error: new Error('Locked') } as unknown as IDBOpenDBRequest;
    // The opening fails in a microtask, after the module has set `onerror` and the read below has
    // joined the same attempt.
    queueMicrotask(() => opening.onerror!(new Event('error')));
    return opening;
  });
  const { credentials } = openPage();
  await expect(credentials.read('access')).rejects.toThrow('Locked');
  await credentials.write('access', 'secret');
  expect(await credentials.read('access')).toBe('secret');
  open.mockRestore();
});
