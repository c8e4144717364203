import type { Segment, SegmentLength } from 'core-client';
import { addDays } from 'date-fns/addDays';
import { addMonths } from 'date-fns/addMonths';
import { endOfDay } from 'date-fns/endOfDay';
import { format } from 'date-fns/format';
import { startOfDay } from 'date-fns/startOfDay';
import { readRecords } from '../app/records/readRecords';
import { ConversationSegment } from './ConversationSegment';

/** The kinds of timeline, and of segments, from the finest on. */
export const TimelinePeriod = { DAY: 'day', WEEK: 'week', MONTH: 'month' } as const satisfies Record<
  string,
  SegmentLength
>;
export type TimelinePeriod = SegmentLength;

/** One row of the calendar; most have no segment. */
export interface TimelinePeriodItem {
  label: string;
  /** The year or month under which the row is listed. */
  group: string;
  segment: ConversationSegment | undefined;
}

interface PeriodRule {
  /** The first row on or after that day. */
  first: (day: Date) => Date;
  next: (day: Date) => Date;
  label: string;
  group: string;
}

const rules: Record<TimelinePeriod, PeriodRule> = {
  day: { first: (day) => day, next: (day) => addDays(day, 1), label: 'dd', group: 'MMMM yyyy' },
  week: {
    first: (day) => addDays(day, (8 - day.getDay()) % 7),
    next: (day) => addDays(day, 7),
    label: 'MMM do',
    group: 'yyyy',
  },
  month: {
    first: (day) => (day.getDate() === 1 ? day : new Date(day.getFullYear(), day.getMonth() + 1, 1)),
    next: (day) => addMonths(day, 1),
    label: 'MMM',
    group: 'yyyy',
  },
};

/** The days, weeks or months from a conversation's first message to its last, also those without messages. */
export class Timeline {
  readonly period: TimelinePeriod;
  /** Sorted by time. */
  readonly conversationSegments: readonly ConversationSegment[];
  readonly items: readonly TimelinePeriodItem[];
  /** The value of the longest bar. */
  readonly maxBarWidthValue: number;

  constructor(period: TimelinePeriod, records: readonly Segment[]) {
    this.period = period;
    this.conversationSegments = readRecords(records, ConversationSegment.deserialize).sort(
      (one, other) => one.start.getTime() - other.start.getTime(),
    );
    this.items = this.makeItems();
    this.maxBarWidthValue = Math.max(
      0,
      ...this.conversationSegments.map(({ segmentBarWidthValue }) => segmentBarWidthValue),
    );
  }

  private makeItems(): TimelinePeriodItem[] {
    const { first, next, label, group } = rules[this.period];
    const segments = new Map(
      this.conversationSegments.map((segment) => [segment.start.toDateString(), segment]),
    );
    const items: TimelinePeriodItem[] = [];
    const [earliest, latest] = [this.conversationSegments[0], this.conversationSegments.at(-1)];
    if (earliest && latest) {
      // On days without midnight (summer time) a day starts later, and so do the ones that are counted from it.
      const end = endOfDay(latest.start);
      for (let day = first(startOfDay(earliest.start)); day <= end; day = next(day)) {
        const segment = segments.get(day.toDateString());
        items.push({ label: format(day, label), group: format(day, group), segment });
      }
    }
    return items;
  }
}
