/*
 * Checks how links are found in a text, how previews are fetched and kept, and which address a
 * preview opens. The fetching test runs a small web server that notes each path it is asked for,
 * which shows when a page was really loaded and when an earlier result was used.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { signIn, signInElsewhere, startApp, startService, stopService } from '../../testing/app';
import { linkify } from './linkify';
import { addressToOpen, openGraphStore } from './openGraphStore';

test('web and mail addresses are found by their top-level domains', () => {
  expect(linkify.pretest('nothing')).toBe(false);
  // The last name looks like a host, but txt is no top-level domain, so it gives no match.
  const links = linkify.match('see kalvora.academy, http://a.b/c?d or ann@kalvora.com, not kalvora.txt');
  expect(links?.map(({ url }) => url)).toEqual([
    'http://kalvora.academy',
    'http://a.b/c?d',
    'mailto:ann@kalvora.com',
  ]);
});

test('previews come from the service, and an address that answers nothing is asked once', async () => {
  const asked: (string | undefined)[] = [];
  const site = createServer((request, response) => {
    asked.push(request.url);
    if (request.url === '/dead') {
      response.destroy();
    } else {
      response.setHeader('Content-Type', 'text/html').end('<meta property="og:title" content="Boats">');
    }
  }).listen(0, '127.0.0.1');
  // Port 0 lets the system choose a free port, which can be read only once the server listens.
  await once(site, 'listening');
  const address = `http://127.0.0.1:${(site.address() as AddressInfo).port}`;
  stopService();
  startService({ previewPrivatePages: true });
  await startApp();
  await signIn('agent@example.com');

  expect(await openGraphStore.getData(`${address}/boats`)).toMatchObject({ 'og:title': 'Boats' });
  // The second call begins while the first is running and gets its promise from the store.
  await Promise.all([openGraphStore.getData(`${address}/dead`), openGraphStore.getData(`${address}/dead`)]);
  expect(await openGraphStore.getData(`${address}/dead`)).toEqual({ url: `${address}/dead` });
  // The colleague's client asks the service without this app's store, so a single "/dead" in the
  // list shows that the service remembers the failure itself.
  const colleague = await signInElsewhere('admin@example.com');
  await colleague.OpenGraph.getOGData(`${address}/dead`);
  expect(asked).toEqual(['/boats', '/dead']);

  stopService();
  // A failed request is not kept and leaves the running ones, so the same address can be asked for
  // again below.
  await expect(openGraphStore.getData(`${address}/later`)).rejects.toBeTruthy();
  startService({ previewPrivatePages: true });
  expect(await openGraphStore.getData(`${address}/later`)).toMatchObject({ 'og:title': 'Boats' });
  site.close();
});

test.each([
  ['https://page', 'https://page'],
  ['/boats', 'http://link'],
  ['javascript:alert(1)', 'http://link'],
  [undefined, undefined],
])('a page that calls itself %s opens %s', (own, opened) => {
  expect(addressToOpen({ url: 'http://link', 'og:url': own })).toBe(opened);
});
