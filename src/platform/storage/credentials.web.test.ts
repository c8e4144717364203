import 'fake-indexeddb/auto';

// The clone that Expo installs makes plain objects of keys, which a browser doesn't.
globalThis.structuredClone = (value) => value;

/** A page of the browser: each has modules of its own and shares the database with the others. */
function openPage(): typeof import('./credentials.web') {
  let page!: typeof import('./credentials.web');
  jest.isolateModules(() => {
    page = jest.requireActual('./credentials.web');
  });
  return page;
}

test('two pages that keep secrets at the same moment can read each other, now and later', async () => {
  const [first, second] = [openPage().credentials, openPage().credentials];
  await Promise.all([first.write('access', 'första'), second.write('refresh', 'второй')]);
  const later = openPage().credentials;
  expect([await later.read('access'), await later.read('refresh')]).toEqual(['första', 'второй']);
  await later.remove('access');
  expect(await first.read('access')).toBeUndefined();
});

test('the database holds neither the secret nor a key that anybody can take along', async () => {
  await openPage().credentials.write('access', 'the secret');
  const { askDatabase } = jest.requireActual<typeof import('./browserDatabase')>('./browserDatabase');
  const held = await askDatabase<unknown[]>(['credentials'], 'readonly', (shelf) => shelf!.getAll());
  const key = held.find((each) => each instanceof CryptoKey)!;
  await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow();
  const texts = held.map((each) => new TextDecoder('latin1').decode((each as { bytes?: ArrayBuffer }).bytes));
  expect(texts.join()).not.toContain('secret');
});

test('a database that can not be opened once is opened for whoever asks next', async () => {
  const open = jest.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
    const opening = { error: new Error('Locked') } as unknown as IDBOpenDBRequest;
    queueMicrotask(() => opening.onerror!(new Event('error')));
    return opening;
  });
  const { credentials } = openPage();
  await expect(credentials.read('access')).rejects.toThrow('Locked');
  await credentials.write('access', 'secret');
  expect(await credentials.read('access')).toBe('secret');
  open.mockRestore();
});
