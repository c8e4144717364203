/*
 * Builds the request listener of the HTTP server. A request passes the origin check, gets the
 * headers for the app, and goes to the first route that fits its method and path. Whatever is
 * thrown on the way ends in one `catch`, which answers with the failure as JSON.
 */
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { Refusal } from '../refusal.ts';
import { failureOf, type Service } from '../service.ts';
import { control } from './control.ts';
import { isTrusted } from './origins.ts';
import { pages } from './pages.ts';
import { pictures } from './pictures.ts';
import { pushes } from './pushes.ts';
import { type Route, sendJson } from './route.ts';
import { uploads } from './uploads.ts';

const routes: Route[] = [...pictures, ...uploads, ...pages, ...pushes, ...control];

function decoded(parts: (string | undefined)[]): string[] {
  try {
    // An unmatched group becomes an empty string. A broken escape, such as a lone `%`, makes the
    // decoding throw.
    return parts.map((part) => decodeURIComponent(part ?? ''));
  } catch {
    throw new Refusal('The address is not valid.');
  }
}

function allowApp(request: IncomingMessage, response: ServerResponse): void {
  response.setHeader('X-Content-Type-Options', 'nosniff');
  if (!request.headers.origin) {
    return;
  }
  // The answer names the caller's own origin, so `Vary` must keep caches from reusing it for
  // another one.
  response.setHeader('Access-Control-Allow-Origin', request.headers.origin);
  response.setHeader('Access-Control-Allow-Headers', 'Authorization, Content-Type, Range');
  response.setHeader('Vary', 'Origin');
}

export const httpListener =
  (service: Service): RequestListener =>
  async (request, response) => {
    try {
      if (!isTrusted(request)) {
        throw new Refusal('This service is only for the app and this machine.', 403);
      }
      allowApp(request, response);
      if (request.method === 'OPTIONS') {
        response.writeHead(204).end();
        return;
      }
      const address = `http://service${request.url}`;
      if (!URL.canParse(address)) {
        throw new Refusal('The address is not valid.');
      }
      const url = new URL(address);
      // HEAD shares the GET routes, which may leave out the body themselves.
      const method = request.method === 'HEAD' ? 'GET' : request.method;
      const route = routes.find((one) => one.method === method && one.path.test(url.pathname));
      if (!route) {
        throw new Refusal('There is nothing at this address.', 404);
      }
      const parts = decoded(route.path.exec(url.pathname)!.slice(1));
      await route.answer({ service, request, response, url, parts });
    } catch (error) {
      const failure = failureOf(error, `${request.method} ${request.url?.split('?', 1)[0]}`);
      // Once the headers are out, the status can't change any more. Cutting the connection shows
      // the client that the answer is incomplete.
      if (response.headersSent) {
        response.destroy();
      } else {
        sendJson(response, failure.code, failure);
      }
    }
  };
