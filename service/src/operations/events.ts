/*
 * Stores usage events that clients post, and lists the events of one customer. Both posting
 * handlers accept requests from anyone and share keepEvent, which limits the size.
 */
import * as v from 'valibot';
import { customerAddress } from '../messaging/addresses.ts';
import { eventsOf } from '../people/customerEvents.ts';
import { customerFor } from '../people/customers.ts';
import { Refusal } from '../refusal.ts';
import type { Site } from '../site.ts';
import { id } from './arguments.ts';
import { forAnyone, forUser, type Handlers } from './operation.ts';

const largestEvent = 10_000;

/**
 * Only the device id is required. Other fields pass unchecked and are stored with it.
 */
const event = v.looseObject({ 'device-id': v.string() });

export function keepEvent(site: Site, given: object): void {
  const json = JSON.stringify(given);
  // Counts UTF-16 code units of the JSON, not bytes. Exactly 10,000 still passes.
  if (json.length > largestEvent) {
    throw new Refusal('The event is too large.', 413);
  }
  site.db.insert('usage_events', { event: json, received_at: site.now() });
}

export const events: Handlers<'EventsService'> = {
  postNavigationEvent: forAnyone([event], ({ site }, given) => keepEvent(site, given)),

  postIngestionEvent: forAnyone([event], ({ site }, given) => keepEvent(site, given)),

  getParticipantEvents: forUser([v.object({ 'participant-id': id })], ({ site, caller }, query) => {
    // Looks the customer up for this caller before any events are read.
    const customer = customerFor(site, caller, customerAddress(query['participant-id']));
    return eventsOf(site, customer.id);
  }),
};
