import { connect, createServer, type Server, type Socket } from 'node:net';

/** Stands before the service at its port, and holds every packet up for a while, each way. */
export function openSlowLine(port: number, servicePort: number, latency: number): Promise<Server> {
  const relay = createServer((app) => {
    const service = connect(servicePort, '127.0.0.1');
    carry(app, service, latency);
    carry(service, app, latency);
  });
  return new Promise((resolve, reject) => {
    relay.once('error', reject);
    relay.listen(port, '127.0.0.1', () => resolve(relay));
  });
}

/** Timers of the same length keep their order, and so do the packets. */
function carry(from: Socket, to: Socket, latency: number): void {
  from.on('data', (packet) => setTimeout(() => to.write(packet), latency));
  from.on('error', () => {});
  from.on('close', () => setTimeout(() => to.destroy(), latency));
}

/** One that nobody listens at. */
export function findFreePort(): Promise<number> {
  return new Promise((resolve) => {
    const server = createServer().listen(0, '127.0.0.1', () => {
      const { port } = server.address() as { port: number };
      server.close(() => resolve(port));
    });
  });
}
