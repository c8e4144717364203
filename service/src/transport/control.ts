/*
 * Serves the control interface: GET lists the action names, and POST runs the action named in the
 * path with the JSON body as its input. Both check first that the request is local. Refusals are
 * thrown, and the HTTP listener turns them into answers.
 */
import { actionNames, type Control, isAction } from '../control/control.ts';
import { Refusal } from '../refusal.ts';
import { bodyOf } from './body.ts';
import { isLocal } from './origins.ts';
import { type Call, type Route, sendJson } from './route.ts';

function checkLocal({ request }: Call): void {
  if (!isLocal(request)) {
    throw new Refusal('The control interface is only for this machine.', 403);
  }
}

async function inputOf({ request }: Call): Promise<never> {
  const text = String(await bodyOf(request));
  try {
    // An empty body counts as `{}`, so an action can be called without one.
    return JSON.parse(text || '{}') as never;
  } catch {
    throw new Refusal('The input is no JSON.');
  }
}

export const control: Route[] = [
  {
    method: 'GET',
    path: /^\/control\/?$/,
    answer(call) {
      checkLocal(call);
      sendJson(call.response, 200, actionNames);
    },
  },
  {
    method: 'POST',
    path: /^\/control\/(\w+)$/,
    async answer(call) {
      checkLocal(call);
      const [name = ''] = call.parts;
      if (!isAction(name)) {
        throw new Refusal(`There is no action “${name}”.`, 404);
      }
      // The body is only read once the name is known to be an action.
      const input = await inputOf(call);
      const happen = call.service.control[name] as Control[typeof name] & ((input: never) => unknown);
      sendJson(call.response, 200, happen(input));
    },
  },
];
