/*
 * Stores customer events as JSON rows and reads them back newest first. The chat functions only
 * build the details and hand them to `recordEvent`, which stamps the time; an omitted `time`
 * arrives there as undefined and so becomes the current one.
 */
import type { Addr, CustomerEvent, Id } from 'core-client';
import { newId } from '../ids.ts';
import type { Site } from '../site.ts';
import { customerAt } from './people.ts';

/**
 * Being conditional, the type applies Omit to each member of the union separately; a plain Omit
 * would keep only the fields they share.
 */
type WithoutTime<Event> = Event extends CustomerEvent ? Omit<Event, 'time-stamp'> : never;

/** Saves an event of a customer, such as a visited page. */
export function recordEvent(
  site: Site,
  customer: Addr,
  { 'event-type': type, ...details }: WithoutTime<CustomerEvent>,
  time = site.now(),
): void {
  // Cut to the minute: a `time` of 0 gives 19700101T00:00, and the Z is put back below.
  // `happened_at` keeps the full value for sorting.
  const minute = new Date(time).toISOString().slice(0, 16).replaceAll('-', '');
  const event = { 'event-type': type, 'time-stamp': `${minute}Z`, ...details };
  site.db.insert('customer_events', {
    id: newId(),
    customer_id: customerAt(site, customer)!.id,
    happened_at: time,
    event: JSON.stringify(event),
  });
}

export function recordChatStart(site: Site, customer: Addr, message: string, time?: number): void {
  const details = { 'chat-event-type': 'chat-started', 'chat-initial-message': message } as const;
  recordEvent(site, customer, { 'event-type': 'chat', 'event-details': details }, time);
}

export function recordChatEnd(site: Site, customer: Addr, conversationId: Id, time?: number): void {
  const details = { 'chat-event-type': 'chat-ended', 'chat-conversation-id': conversationId } as const;
  recordEvent(site, customer, { 'event-type': 'chat', 'event-details': details }, time);
}

/** The latest first. */
export function eventsOf(site: Site, customerId: Id): { _id: Id; _source: CustomerEvent }[] {
  // `rowid` settles events with the same time, the later insert first.
  return site.db
    .all<{ id: Id; event: string }>(
      'SELECT * FROM customer_events WHERE customer_id = ? ORDER BY happened_at DESC, rowid DESC',
      customerId,
    )
    .map(({ id, event }) => ({ _id: id, _source: JSON.parse(event) }));
}
