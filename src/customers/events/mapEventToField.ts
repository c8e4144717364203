import type { EventRecord } from './getHumanReadableEvent';
import { readableKey } from './readableKey';
import { textOf } from './textOf';

export interface EventField {
  key: string;
  value: string;
}

/** Technical fields, and those that are shown elsewhere. */
const LEFT_OUT = ['id', 'time-stamp'];

/** All other fields of an event. */
export function mapEventToField(event: EventRecord): EventField[] {
  return Object.entries(event).flatMap(([name, value]) => {
    if (!value || LEFT_OUT.includes(name)) {
      return [];
    }
    return name === 'event-details' && typeof value === 'object'
      ? mapEventToField(value as EventRecord)
      : { key: readableKey(name), value: textOf(value) };
  });
}
