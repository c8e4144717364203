/*
 * Compares the client library's operations with the served ones by full name; a failure lists the
 * names without a handler.
 */
import { operations as asked } from 'core-client/operations';
import { operations as served } from './index.ts';

test('the service has a handler for every operation of the client library', () => {
  const names = Object.entries(asked).flatMap(([service, operations]) =>
    Object.keys(operations).map((name) => `${service}.${name}`),
  );
  expect(names.filter((name) => !served.has(name))).toEqual([]);
});
