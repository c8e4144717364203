import { format } from 'date-fns/format';
import { isThisWeek } from 'date-fns/isThisWeek';
import { isToday } from 'date-fns/isToday';
import { isYesterday } from 'date-fns/isYesterday';
import { startOfToday } from 'date-fns/startOfToday';
import { subDays } from 'date-fns/subDays';
import { intl } from '../language/intl';
import { dateMessages, elapsedMessages } from './texts';

/**
 * Weekdays, months and times are English in every language of the app; only the words for today and yesterday
 * are translated.
 */
const TIME = 'h:mm a';
const SHORT_WEEKDAY = 'EEE';
const WEEKDAY = 'EEEE';
const DAY = 'MMM d';

/** The dates of a customer's events as the service sends them: 20200131T10:20+01:00. */
export const EVENTS_TIME_FORMAT = "yyyyMMdd'T'HH:mmXXX";

export function getDisplayTime(date: Date): string {
  return write(date, TIME);
}

/** The short date of a list's row. */
export function getDisplayDate(date: Date | null | undefined): string {
  if (!date) {
    return '';
  }
  if (isToday(date)) {
    return getDisplayTime(date);
  }
  return write(date, date > subDays(startOfToday(), 7) ? SHORT_WEEKDAY : DAY);
}

export function getDisplayDateAndTime(date: Date): string {
  const time = getDisplayTime(date);
  return isToday(date) ? time : `${getDisplayDay(date)}, ${time}`;
}

/** The same for every day: Jan 05 3:07 PM. */
export function getFixedDisplayTime(date: Date): string {
  return write(date, `MMM dd ${TIME}`);
}

/** The heading over a day's messages. */
export function getDisplayDay(date: Date): string {
  if (isToday(date)) {
    return intl.formatMessage(dateMessages.dateToday);
  }
  if (isYesterday(date)) {
    return intl.formatMessage(dateMessages.dateYesterday);
  }
  return write(date, isThisWeek(date) ? WEEKDAY : DAY);
}

/** 01:02:05, or in its long form 1h 2m 5s; hours only from the first full one on. */
export function getDisplayDuration(duration: number, verbose = false): string {
  const whole = Math.max(0, Math.floor(duration));
  const [hours, minutes, seconds] = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60];
  if (verbose) {
    const parts = [`${hours}h`, `${minutes}m`, `${seconds}s`];
    return parts.slice(hours > 0 ? 0 : minutes > 0 ? 1 : 2).join(' ');
  }
  const parts = hours > 0 ? [hours, minutes, seconds] : [minutes, seconds];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}

const { years, months, days, hours, minutes, seconds } = elapsedMessages;
const UNITS = [
  { text: years, length: 31_557_600 },
  { text: months, length: 2_629_800 },
  { text: days, length: 86_400 },
  { text: hours, length: 3600 },
  { text: minutes, length: 60 },
];

/** In the largest unit that it fills, and how often it does: 3 minutes. Not every phone's JavaScript engine can write it. */
export function getElapsedTime(since: Date): string {
  const elapsed = Math.max(0, Date.now() - since.getTime()) / 1000;
  const { text, length } = UNITS.find((unit) => elapsed >= unit.length) ?? { text: seconds, length: 1 };
  return intl.formatMessage(text, { count: Math.floor(elapsed / length) });
}

/** 20200131T10:20:30Z, the time stamp of what the app reports to the service. */
export function formatDateToISO(date: Date): string {
  return date
    .toISOString()
    .replace(/\.\d+Z$/, 'Z')
    .replaceAll('-', '');
}

/** A record of the service can hold a time that is none. */
function write(date: Date, pattern: string): string {
  return Number.isNaN(date.getTime()) ? '' : format(date, pattern);
}
