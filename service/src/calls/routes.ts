import type { Addr } from 'core-client';
import { canWriteTo } from '../people/people.ts';
import { notFound } from '../refusal.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';
import type { Route } from './call.ts';
import { Person } from './person.ts';

/** Where a call to this address goes. */
export function routeTo(site: Site, caller: Caller, to: Addr): Route {
  if (!canWriteTo(site, caller, to)) throw notFound('person');
  return { to, attempts: [{ sides: (call, callId) => [new Person(call, callId, to)], seconds: 20 }] };
}
