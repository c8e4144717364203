import type { Route } from './route.ts';

/** A browser with the app keeps this connection open, and gets each push to its token. */
export const pushes: Route[] = [
  {
    method: 'GET',
    path: /^\/pushes\/([^/]+)$/,
    answer({ service, response, parts }) {
      response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' });
      response.flushHeaders();
      const stop = service.site.pushCarrier.receive(parts[0]!, (push) =>
        response.write(`data: ${JSON.stringify(push)}\n\n`),
      );
      response.on('close', stop);
    },
  },
];
