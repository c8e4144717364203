/*
 * Gathers the actions of the neighbouring modules in one table and binds them to a running
 * service. Each bound function runs its action inside the service's `act`, with that service's
 * site, and the action checks its own input.
 */
import type { Service } from '../service.ts';
import type { Action } from './action.ts';
import * as customers from './customers.ts';
import * as inbox from './inbox.ts';
import * as messages from './messages.ts';
import * as phones from './phones.ts';
import * as service from './service.ts';

/** Events that no client can cause, by name. */
const actions = { ...customers, ...inbox, ...messages, ...phones, ...service };

type Actions = typeof actions;
type ActionName = keyof Actions;

export type Control = {
  [Name in ActionName]: Actions[Name] extends Action<infer Input, infer Result>
    ? (input: Input) => Result
    : never;
};

export const actionNames = Object.keys(actions) as ActionName[];

/**
 * Only own keys count, so inherited names such as toString are refused.
 */
export const isAction = (name: string): name is ActionName => Object.hasOwn(actions, name);

export function controlOf(running: Service): Control {
  const entries = Object.entries(actions as Record<string, Action<never, unknown>>).map(([name, { run }]) => [
    name,
    (input: never) => running.act(() => run(running.site, input)),
  ]);
  return Object.fromEntries(entries);
}
