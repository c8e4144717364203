import { type OperationName, operations, type RemoteServices, type ServiceName } from './operations.ts';

type Ask = (operation: OperationName, args: never) => Promise<unknown>;

/** Creates a function for each operation of a service, which sends its arguments to the service. */
export function remoteService<Service extends ServiceName>(
  service: Service,
  ask: Ask,
): RemoteServices[Service] {
  const functions = Object.keys(operations[service]).map((name) => [
    name,
    (...args: unknown[]) => ask(`${service}.${name}` as OperationName, args as never),
  ]);
  return Object.fromEntries(functions);
}
