import { createServer, type Server } from 'node:http';
import { decodeFrame, encodeFrame, type RequestFrame } from 'core-client/wire';
import { WebSocketServer } from 'ws';
import type { Service } from '../service.ts';
import { httpListener } from './http.ts';
import { isTrusted } from './origins.ts';
import { Pulse } from './Pulse.ts';
import { addressOf } from './uploads.ts';

/** Browsers close the links of a page with this code when it is closed or left. */
const pageLeft = 1001;

/** Generous, since a larger message would close the client's link with all its requests. */
const largestFrame = 20 * 1024 * 1024;

function readRequest(text: string): RequestFrame | undefined {
  try {
    const frame = decodeFrame(text);
    const isRequest =
      frame?.kind === 'request' &&
      typeof frame.id === 'number' &&
      typeof frame.operation === 'string' &&
      ['string', 'undefined'].includes(typeof frame.accessToken) &&
      Array.isArray(frame.args);
    return isRequest ? frame : undefined;
  } catch {
    return undefined;
  }
}

/** Serves files, pictures and pages over HTTP, and everything else over WebSocket at /link. */
export function listen(service: Service, port: number, host: string): Promise<Server> {
  const server = createServer(httpListener(service));
  // Compressed, a list takes a quarter of the room.
  const links = new WebSocketServer({ noServer: true, maxPayload: largestFrame, perMessageDeflate: true });

  server.on('upgrade', (request, socket, head) => {
    // A client that hangs up during the handshake must not crash the service.
    socket.on('error', () => socket.destroy());
    if (request.url !== '/link' || !isTrusted(request)) {
      socket.end('HTTP/1.1 403 Forbidden\r\n\r\n');
      return;
    }
    links.handleUpgrade(request, socket, head, (client) => {
      const pulse = new Pulse(client, service.site.settings.linkPatienceSeconds);
      const connection = service.connect({
        filesAddress: addressOf(request),
        ipAddress: request.socket.remoteAddress ?? '',
        send: (frame) => client.send(encodeFrame(frame)),
        confirm: (onArrived) => pulse.confirm(onArrived),
        close: () => client.close(),
      });
      client.on('message', (data) => {
        // A link that was just closed, for example with its session, may still get events.
        if (client.readyState !== client.OPEN) {
          return;
        }
        const frame = readRequest(String(data));
        if (frame) {
          service.answer(connection, frame);
        } else {
          client.close(1003, 'This is no request.');
        }
      });
      client.on('error', () => client.terminate());
      client.on('close', (code) => service.disconnect(connection, code === pageLeft));
    });
  });
  server.on('close', () => {
    for (const client of links.clients) {
      client.terminate();
    }
  });

  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, host, () => resolve(server));
  });
}
