/*
 * Checks the timeline and its segments through plain records: which rows a period gets, how long
 * the longest bar is, what segments are called and where a long press leads. The helpers build
 * records with only the fields that a test cares about.
 */
import type { Segment, SegmentLength } from 'core-client';
import { Timeline } from './Timeline';

/**
 * A record of one day unless told otherwise, with its start as id. `fields` is spread last, so it
 * wins over the defaults.
 */
function segment(start: string, end = start, fields: Partial<Segment> = {}): Segment {
  // Without an offset these times are read as local ones, so the rows fall on the days as written.
  const dates = { start_date: `${start}T00:00:00`, end_date: `${end}T00:00:00` };
  return {
    id: start,
    type: 'day',
    labels: [],
    start_message_id: '',
    end_message_id: '',
    ...dates,
    ...fields,
  };
}

const analysis = (key: 'word_count' | 'message_count', value: unknown) => ({
  key,
  values: [value],
  last_analyzed: '',
});

// The first case gives its days out of order: sorted, they run from 30 January to 2 February,
// which makes four rows, and 1 February has no segment.
test.each<[SegmentLength, string[], string]>([
  [
    'day',
    ['2019-02-02', '2019-01-30', '2019-01-31'],
    'January 2019 30*, January 2019 31*, February 2019 01, February 2019 02*',
  ],
  ['week', ['2018-12-24', '2018-12-31', '2019-01-07'], '2018 Dec 24th*, 2018 Dec 31st*, 2019 Jan 7th*'],
  // A week that doesn't begin on a Monday has no row.
  ['week', ['2019-03-03', '2019-03-11'], '2019 Mar 4th, 2019 Mar 11th*'],
  ['month', ['2018-11-01', '2019-01-01'], '2018 Nov*, 2018 Dec, 2019 Jan*'],
  ['month', ['2018-11-05'], ''],
  // Because of summer time there is no midnight on that Friday.
  ['day', ['2026-04-23', '2026-04-25'], 'April 2026 23*, April 2026 24, April 2026 25*'],
  ['week', ['2026-04-24', '2026-04-27'], '2026 Apr 27th*'],
  ['day', [], ''],
])('the rows of a %s timeline of %j', (period, starts, expected) => {
  const timeline = new Timeline(
    period,
    starts.map((start) => segment(start)),
  );
  // A star marks a row that has a segment.
  const rows = timeline.items.map(({ group, label, segment: own }) => `${group} ${label}${own ? '*' : ''}`);
  expect(rows.join(', ')).toBe(expected);
});

test('the longest bar is the segment with the most words, or messages where the words weren’t counted', () => {
  const { maxBarWidthValue, conversationSegments } = new Timeline('day', [
    segment('2019-03-01', undefined, { analyzed_data: [analysis('word_count', '60')] }),
    segment('2019-03-02', undefined, {
      analyzed_data: [analysis('word_count', 0), analysis('message_count', 7)],
    }),
    segment('2019-03-03'),
    segment('no day at all'),
  ]);
  // Three values for four records, as the one without a valid date is dropped. The text `'60'` is
  // read as a number, and a word count of 0 gives way to the 7 messages.
  expect(conversationSegments.map(({ segmentBarWidthValue }) => segmentBarWidthValue)).toEqual([60, 7, 0]);
  expect(maxBarWidthValue).toBe(60);
});

test('segments have the name of their time, and know the finer one at which to open', () => {
  const [week, month] = [
    segment('2019-12-30', '2020-01-05', { type: 'week' }),
    segment('2020-01-01', '2020-01-31', { type: 'month' }),
  ].map((record) => new Timeline('week', [record]).conversationSegments[0]!);
  expect(week!.displayName).toBe('2019 December 30th - January 5th');
  expect(month!.displayName).toBe('2020 January');

  const days = new Timeline('day', [segment('2020-01-05'), segment('2020-01-06')]).conversationSegments;
  expect(days[0]!.displayName).toBe('Jan 05 2020');
  // 5 January is the week's last day and still counts as within it; 6 January doesn't.
  expect(week!.findRelatedSegment(days)).toBe(days[0]);
  expect(week!.findRelatedSegment(days.slice(1))).toBeUndefined();
  // The week begins on 30 December, before the month, so it is found by the fallback: it contains
  // 1 January.
  expect(month!.findRelatedSegment([week!])).toBe(week);
});
