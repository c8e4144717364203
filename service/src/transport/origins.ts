import type { IncomingMessage } from 'node:http';
import { isIP } from 'node:net';
import { isThisMachine } from '../web/addresses.ts';

const loopback = ['localhost', '127.0.0.1', '[::1]'];

function hostname(address: string | undefined): string {
  return address && URL.canParse(address) ? new URL(address).hostname : '';
}

/**
 * Security: another site's page must not use this service through its visitor's browser, whatever host name it uses for
 * this machine.
 */
export function isTrusted(request: IncomingMessage): boolean {
  const host = hostname(`http://${request.headers.host}`);
  const isOwnHost = loopback.includes(host) || isIP(host.replace(/^\[|\]$/g, '')) !== 0;
  const { origin } = request.headers;
  return isOwnHost && (!origin || loopback.includes(hostname(origin)) || hostname(origin) === host);
}

/** The control interface only accepts requests from this machine, even if the service is reachable from the network. */
export function isLocal(request: IncomingMessage): boolean {
  return (
    isThisMachine(request.socket.remoteAddress ?? '') &&
    loopback.includes(hostname(`http://${request.headers.host}`)) &&
    (!request.headers.origin || loopback.includes(hostname(request.headers.origin)))
  );
}
