/*
 * Runs the page fetcher against a real HTTP server on the loopback interface, and tests the
 * address rules without a request. The server answers with a redirect, a picture or, for all other
 * paths, a small HTML page.
 */
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { isPublic } from './addresses.ts';
import { openGraphOf } from './openGraph.ts';
import { fetchPage } from './page.ts';

let server: Server;
let port: number;

beforeAll(async () => {
  server = createServer((request, response) => {
    if (request.url === '/moved') {
      response.writeHead(302, { Location: '/page' }).end();
    } else if (request.url === '/picture') {
      response.writeHead(200, { 'Content-Type': 'image/png' }).end('x');
    } else {
      response.writeHead(200, { 'Content-Type': 'text/html' });
      response.end(
        '<title>Plain</title><meta property="og:title" content="Caf&eacute; &amp; more"><meta property=og:image content="/a.png">',
      );
    }
  });
  // Port 0 lets the system choose a free port, so the number can be read only once the server
  // listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  port = (server.address() as AddressInfo).port;
});
afterAll(() => server.close());

test('a page’s title and picture are found, also after a redirect', async () => {
  const page = await fetchPage(`http://127.0.0.1:${port}/moved`, true);
  expect(openGraphOf(page)).toMatchObject({
    'og:url': `http://127.0.0.1:${port}/page`,
    'og:title': 'Café & more',
    'og:image': `http://127.0.0.1:${port}/a.png`,
  });
  // The status is 200, so it is the content type alone that makes this fail.
  await expect(fetchPage(`http://127.0.0.1:${port}/picture`, true)).rejects.toThrow('can’t be reached');
});

// 2130706433 is 127 × 2^24 + 1, which URL parsing turns into 127.0.0.1. `localhost` is no IP
// address, so it passes `checkHost` and is refused during the lookup.
test.each(['127.0.0.1', 'localhost', '2130706433', '[::ffff:127.0.0.1]'])(
  'security: %s is not requested',
  async (host) => {
    await expect(fetchPage(`http://${host}:${port}/`, false)).rejects.toThrow('private');
  },
);

test.each([
  ['93.184.216.34', true],
  ['2606:2800:220:1::1', true],
  ['10.1.2.3', false],
  ['169.254.169.254', false],
  ['fd00::1', false],
  ['::1', false],
])('%s is public: %s', (address, expected) => {
  expect(isPublic(address)).toBe(expected);
});
