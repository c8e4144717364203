/*
 * Holds the translatable words that the date helpers put on the screen: the names of the two
 * nearest days, and the elapsed time in each unit with its plural forms.
 */
import { defineMessage, defineMessages } from 'react-intl';

export const dateMessages = defineMessages({
  dateToday: { id: 'date.today', defaultMessage: 'Today' },
  dateYesterday: { id: 'date.yesterday', defaultMessage: 'Yesterday' },
});

/**
 * What an elapsed text is filled with. The helper passes a whole number, rounded down: 7199
 * seconds give a count of 1, so 1 hour. In English, 0 takes the plural.
 */
type Count = { count: number };

/** How long ago something was; the word for "ago" follows. */
export const elapsedMessages = defineMessages({
  seconds: defineMessage<Count>({
    id: 'date.elapsed.seconds',
    defaultMessage: '{count, plural, one {# second} other {# seconds}}',
  }),
  minutes: defineMessage<Count>({
    id: 'date.elapsed.minutes',
    defaultMessage: '{count, plural, one {# minute} other {# minutes}}',
  }),
  hours: defineMessage<Count>({
    id: 'date.elapsed.hours',
    defaultMessage: '{count, plural, one {# hour} other {# hours}}',
  }),
  days: defineMessage<Count>({
    id: 'date.elapsed.days',
    defaultMessage: '{count, plural, one {# day} other {# days}}',
  }),
  months: defineMessage<Count>({
    id: 'date.elapsed.months',
    defaultMessage: '{count, plural, one {# month} other {# months}}',
  }),
  years: defineMessage<Count>({
    id: 'date.elapsed.years',
    defaultMessage: '{count, plural, one {# year} other {# years}}',
  }),
});
