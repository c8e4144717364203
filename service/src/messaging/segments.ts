/*
 * Divides the messages of one conversation into days, weeks or months and sums up each period. The
 * rows are read in the order of their ids and grouped by the first day of their period, and each
 * group becomes one segment with word count, topics, sentiment and label types. Periods without
 * messages get no segment. Nothing is stored: everything is computed from the archive again at
 * each call.
 */
import type { Segment, SegmentLength } from 'core-client';
import type { Site } from '../site.ts';
import type { ArchiveRow } from './archive.ts';
import { timeOf } from './archiveIds.ts';
import type { Conversation } from './conversations.ts';

/** In the time zone of the service's machine, which is also that of its clients. */
function firstDay(time: Date, length: SegmentLength): Date {
  const [year, month, day] = [time.getFullYear(), time.getMonth(), time.getDate()];
  if (length === 'month') {
    return new Date(year, month, 1);
  }
  if (length === 'day') {
    return new Date(year, month, day);
  }
  // getDay() counts from Sunday as 0, while weeks begin on Monday here: Sunday gives (0 + 6) % 7 =
  // 6, Wednesday gives 2.
  const daysSinceMonday = (time.getDay() + 6) % 7;
  // The day may be zero or negative, and Date then goes back into the month before: Wednesday 1
  // May 2024 gives day -1, which is Monday 29 April.
  return new Date(year, month, day - daysSinceMonday);
}

function lastDay(first: Date, length: SegmentLength): Date {
  const [year, month, day] = [first.getFullYear(), first.getMonth(), first.getDate()];
  if (length === 'month') {
    // Day 0 of the next month is the last day of this one, so leap years and December need no
    // special case: (2024, 2, 0) is 29 February.
    return new Date(year, month + 1, 0);
  }
  return new Date(year, month, day + (length === 'week' ? 6 : 0));
}

/**
 * The text has no zone, so it stands for local time. As an end date it names the beginning of the
 * last day, which still belongs to the segment.
 */
function midnight(day: Date): string {
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  return `${day.getFullYear()}-${twoDigits(day.getMonth() + 1)}-${twoDigits(day.getDate())}T00:00:00`;
}

/**
 * Apostrophes and hyphens don't split a word. Without a match, match() returns null, hence the
 * empty list.
 */
const wordsIn = (text: string) => text.match(/[\p{L}\p{N}’'-]+/gu) ?? [];

/** Words that don't tell anything about the topic. */
const everyday = new Set(
  'already another because before between everybody friday monday please really should somebody sunday thank thanks there these things thursday through tomorrow tuesday twice until wednesday without yesterday'.split(
    ' ',
  ),
);

/** The longer words that are most frequent. */
function topicsOf(words: string[]): string[] {
  const counts = new Map<string, number>();
  for (const word of words) {
    const topic = word.toLowerCase();
    if (topic.length > 5 && !/[\d’']/.test(topic) && !everyday.has(topic)) {
      counts.set(topic, (counts.get(topic) ?? 0) + 1);
    }
  }
  // The sort is stable, so among equally frequent topics the one that appeared first wins. With
  // budget 1, invoice 3, travel 1 and office 1, the result is invoice, budget, travel.
  return [...counts]
    .sort(([, one], [, other]) => other - one)
    .slice(0, 3)
    .map(([topic]) => topic);
}

const glad =
  /[\u{1F600}-\u{1F60D}\u{1F389}\u{1F44D}\u{1F44F}\u{1F64F}]|thank|great|perfect|love|wonderful|tack|merci/iu;
const sad = /[\u{1F61E}-\u{1F62D}]|sorry|broken|late|wrong|afraid|problem|missing/iu;

/** A simple replacement for real analysis: it only knows a few words and emojis. */
function sentimentsOf(texts: string[]): string[] {
  const isGlad = texts.some((text) => glad.test(text));
  const isSad = texts.some((text) => sad.test(text));
  if (!isGlad && !isSad) {
    return ['NEUTRAL'];
  }
  // One message of each sort is enough, so a segment can be both positive and negative.
  return [...(isGlad ? ['POSITIVE'] : []), ...(isSad ? ['NEGATIVE'] : [])];
}

/** The types of the labels that the messages carry. */
function labelTypesOf(site: Site, rows: ArchiveRow[]): string[] {
  const ids = rows.flatMap(({ labels }) => labels.split(',').filter(Boolean));
  // The ids are passed as a single JSON parameter, so the statement stays the same for any number
  // of labels.
  const types = site.db.all<{ type_id: string }>(
    'SELECT DISTINCT type_id FROM labels WHERE id IN (SELECT value FROM json_each(?))',
    JSON.stringify(ids),
  );
  return types.map(({ type_id }) => type_id);
}

function segmentOf(
  site: Site,
  conversation: Conversation,
  rows: ArchiveRow[],
  start: Date,
  type: SegmentLength,
): Segment {
  // A group has at least one row, and its rows keep the order of the query, so these are its two
  // ends.
  const [first, last] = [rows[0]!, rows.at(-1)!];
  const texts = rows.map(({ body }) => body);
  const words = texts.flatMap(wordsIn);
  const analysed = { last_analyzed: new Date(site.now()).toISOString() };
  return {
    id: `${conversation.id}-${type}-${midnight(start)}`,
    type,
    analyzed_data: [
      { key: 'sentiment', values: sentimentsOf(texts), ...analysed },
      { key: 'word_count', values: [words.length], ...analysed },
      { key: 'topics', values: topicsOf(words), ...analysed },
      { key: 'message_count', values: [rows.length], ...analysed },
    ],
    labels: labelTypesOf(site, rows),
    start_date: midnight(start),
    end_date: midnight(lastDay(start, type)),
    start_message_id: first.message_id,
    end_message_id: last.message_id,
    related_objects: [
      { type: 'first_msg_in_segment_archive_id', values: [first.id] },
      { type: 'message_id', values: [first.message_id] },
      { type: 'first_msg_in_segment_mam_id', values: [first.id] },
      { type: 'conversation_id', values: [conversation.id] },
    ],
  };
}

/** The days, weeks or months with messages. */
export function segmentsOf(site: Site, conversation: Conversation, length: SegmentLength): Segment[] {
  const rows = site.db.all<ArchiveRow>(
    "SELECT * FROM archive WHERE conversation_id = ? AND kind = 'message' ORDER BY id",
    conversation.id,
  );
  // The key is a number because a Map compares Date objects by identity, which would put every
  // message into its own group.
  const byStart = Map.groupBy(rows, ({ id }) => firstDay(timeOf(id), length).getTime());
  return Array.from(byStart, ([start, own]) => segmentOf(site, conversation, own, new Date(start), length));
}
