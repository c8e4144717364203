/*
 * Tests the transport with a running server, over HTTP and WebSocket. One service and one server
 * are shared by all tests, so data that one test changes stays changed for the next. Messages
 * arrive through the control interface, which also shows what was pushed.
 */
import { once } from 'node:events';
import { request, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Duplex } from 'node:stream';
import { encodeFrame } from 'core-client/wire';
import { WebSocket } from 'ws';
import { fileAddress, fileById } from '../files/files.ts';
import { userAddress } from '../messaging/addresses.ts';
import { changeView } from '../messaging/conversations.ts';
import { Service } from '../service.ts';
import { openSession } from '../sessions/sessions.ts';
import { waitFor } from '../testing/waitFor.ts';
import { listen } from './server.ts';

let service: Service;
let server: Server;
let address: string;

beforeAll(async () => {
  // With 0.2 seconds `Pulse` checks the link every 100 ms. It pings at two checks without an
  // answer and closes the link at the third, so a silent client is cut off within about 300 ms.
  service = new Service({ linkPatienceSeconds: 0.2 });
  // Port 0 lets the system choose a free one, which is then read from the server.
  server = await listen(service, 0, '127.0.0.1');
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  service.close();
  server.close();
});

/**
 * Uses Node's `request`, since it sends a given `Host` header in place of its own.
 */
function statusOf(
  path: string,
  headers: Record<string, string>,
  method = 'GET',
): Promise<number | undefined> {
  return new Promise((resolve, reject) => {
    const call = request(address + path, { method, headers }, (response) => {
      // The body isn't needed, but unread it would keep the connection occupied.
      response.resume();
      resolve(response.statusCode);
    });
    call.on('error', reject).end(method === 'POST' ? '{}' : undefined);
  });
}

test.each([
  ['this machine', {}, 200],
  ['the app in a browser', { Origin: 'http://localhost:8081' }, 200],
  ['another site’s page', { Origin: 'https://evil.example' }, 403],
  ['a name that points here', { Host: 'evil.example' }, 403],
])('the control interface answers %s with the right status', async (_name, headers, status) => {
  expect(await statusOf('/control/letters', headers, 'POST')).toBe(status);
});

// `//` can be parsed but fits no route, while the lone `%` fits one and then fails to decode.
test.each([
  ['/nothing', 404],
  ['//', 404],
  ['/sso-mobile/%', 400],
])('a request for %s is refused with %i', async (path, status) => {
  expect(await statusOf(path, {})).toBe(status);
});

test('operations of the chat link are refused on other links', async () => {
  const send = jest.fn();
  // Connected directly to the service and without `chat.open`, so this is not a chat link.
  const line = service.connect({
    filesAddress: address,
    ipAddress: '127.0.0.1',
    send,
    confirm() {},
    close() {},
  });
  const { accessToken } = openSession(service.site, userAddress('noam'));
  for (const operation of ['chat.closeConversation', 'chat.setComposing', 'chat.sendPresence', 'media.end']) {
    const args = operation === 'chat.setComposing' ? [userAddress('zoe')] : ['launch'];
    // The token travels with the request, so the refusal isn't about a missing sign-in. The
    // expected message makes sure of that.
    await service.answer(line, { kind: 'request', id: 1, operation, args, accessToken });
    expect(send.mock.lastCall[0].failure.message).toContain('chat link');
  }
});

test('fallback: events on a link that was dead without notice are pushed, unless the user has read them since', async () => {
  // Other kinds of letters become empty lists, which `flatMap` drops.
  const pushes = () =>
    service.control.letters({}).flatMap(({ kind, body }) => (kind === 'push' ? [JSON.parse(body).body] : []));
  // Each digit is another sender, which keeps the message read elsewhere apart from the missed
  // one.
  const write = (text: string, digit: number) =>
    service.control.smsArrives({ from: `+4670174069${digit}`, to: 'noam', text }) as { conversation: string };
  const client = new WebSocket(`${address.replace('http', 'ws')}/link`);
  await once(client, 'open');
  const { accessToken } = openSession(service.site, userAddress('noam'));
  const request = (id: number, operation: string, ...args: unknown[]) =>
    client.send(encodeFrame({ kind: 'request', id, operation, args }));
  request(1, 'chat.open', { accessToken });
  request(2, 'chat.enablePushNotifications', 'phone', 'token', 'fcm');
  // Without a registered device there would be nothing to push to.
  await waitFor(() => service.control.pushDevices({ user: 'noam' }).length > 0);
  write('Heard', 1);
  // Longer than the timeout of a link without answers.
  await new Promise((resolve) => setTimeout(resolve, 500));
  // The client answers pings by itself, so the link outlives its timeout, and the first message is
  // confirmed as received.
  expect(client.readyState).toBe(client.OPEN);

  // A paused client reads nothing and so answers no ping, while its connection stays open: a dead
  // link without notice.
  client.pause();
  write('Missed', 2);
  const { conversation } = write('Read elsewhere', 3);
  // Marked as read in the service itself, as if on another device, since the paused link can't
  // carry it.
  changeView(service.site, userAddress('noam'), conversation, { read_up_to: '~' });
  // Nothing was awaited since the pause, so the timeout can't have passed yet.
  expect(pushes()).toEqual([]);
  await waitFor(() => pushes().length > 0);
  // The first message is absent because it was confirmed, the third because it was read.
  expect(pushes()).toEqual(['Missed']);
  client.terminate();
});

test('a recording can be played in parts, but only with its signed address', async () => {
  const recording = fileById(service.site, 'recording-1')!;
  const given = fileAddress(service.site, address, recording, Date.now() + 60_000);
  // Both ends of a range count, so `0-3` is four bytes: the `RIFF` with which a WAV file starts.
  const piece = await fetch(given, { headers: { Range: 'bytes=0-3' } });
  expect([piece.status, await piece.text()]).toEqual([206, 'RIFF']);

  const outdated = fileAddress(service.site, address, recording, Date.now() - 1);
  // An address that has expired, one with the proof of another file, and one with a changed expiry
  // time.
  const others = [outdated, given.replace('recording-1', 'voicemail-1'), given.replace(/\/\d+\//, '/0/')];
  for (const other of others) {
    expect((await fetch(other)).status).toBe(404);
  }
});

test('a client that hangs up during a refusal doesn’t crash the service', async () => {
  // Each write to this socket fails, as if the client had gone. Without a listener the resulting
  // `error` event would be thrown.
  const socket = new Duplex({ read() {}, write: (_data, _encoding, done) => done(new Error('hung up')) });
  const closed = new Promise((resolve) => socket.on('close', resolve));
  // Emitted by hand to pass in that socket. The path is not `/link`, so the server tries to write
  // a refusal.
  server.emit('upgrade', { url: '/nowhere', headers: {} }, socket, Buffer.alloc(0));
  await closed;
});

test.each([
  ['a page', '<script>alert(1)</script>', 'FILE', 'text/html', 'attachment'],
  ['a page that is also a sound', '<script>alert(1)</script>', 'FILE', 'audio/wav, text/html', 'attachment'],
  [
    'a drawing that calls itself a page',
    '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>',
    'IMAGE',
    'image/png',
    null,
  ],
])('security: %s is never run in a browser', async (_what, content, type, servedType, disposition) => {
  const form = new FormData();
  // The drawing is sent as `text/html`, so `image/png` in the answer shows that its content
  // decides, not the type it claims.
  const givenType = type === 'FILE' ? servedType : 'text/html';
  // The name is cut off in the middle of its last character.
  form.append('file', new File([content], encodeURIComponent(`${'x'.repeat(199)}😀`), { type: givenType }));
  const { accessToken } = openSession(service.site, userAddress('noam'));
  const headers = { Authorization: `Bearer ${accessToken}` };
  // The service knows no conversation `new`, so the file is kept without one.
  const upload = await fetch(`${address}/uploads/conversations/new`, { method: 'POST', headers, body: form });
  const record = await upload.json();
  const served = await fetch(record.url);
  expect([
    record.type,
    served.headers.get('content-type'),
    served.headers.get('content-disposition'),
  ]).toEqual([type, servedType, disposition]);
});
