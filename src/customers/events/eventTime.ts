/*
 * Reads the date of an event in the service's format; a missing or malformed one gives an Invalid
 * Date, not an exception.
 */
import { parse } from 'date-fns/parse';
import { EVENTS_TIME_FORMAT } from '../../app/dates/dateHelpers';
import type { EventRecord } from './getHumanReadableEvent';
import { textOf } from './textOf';

export function eventTime({ date }: EventRecord): Date {
  return parse(textOf(date), EVENTS_TIME_FORMAT, new Date());
}
