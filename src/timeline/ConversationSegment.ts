import type { ArchiveId, Id, Segment } from 'core-client';
import { format } from 'date-fns/format';

type Analysis = NonNullable<Segment['analyzed_data']>[number];
type RelatedObject = NonNullable<Segment['related_objects']>[number];

/** A day, week or month of a conversation, with the service's analysis of its messages. */
export class ConversationSegment {
  readonly id: Id;
  readonly type: Segment['type'];
  /** Ids of label types. */
  readonly labels: readonly Id[];
  readonly start: Date;
  readonly end: Date;
  private readonly record: Segment;

  constructor(record: Segment) {
    this.id = record.id;
    this.type = record.type;
    this.labels = record.labels ?? [];
    this.start = new Date(record.start_date);
    this.end = new Date(record.end_date);
    this.record = record;
  }

  /** Undefined for a record without a date. */
  static deserialize(record: Segment): ConversationSegment | undefined {
    const segment = new ConversationSegment(record);
    return Number.isNaN(segment.start.getTime()) ? undefined : segment;
  }

  get displayName(): string {
    switch (this.type) {
      case 'day':
        return format(this.start, 'MMM dd yyyy');
      case 'week':
        return `${format(this.start, 'yyyy MMMM do')} - ${format(this.end, 'MMMM do')}`;
      case 'month':
        return format(this.start, 'yyyy MMMM');
      default:
        return '';
    }
  }

  get segmentTopics(): readonly string[] {
    return this.resultsOf('topics').map(String);
  }

  get segmentSentiments(): readonly string[] {
    return this.resultsOf('sentiment').map(String);
  }

  /** The number of words, or of messages where the words weren't counted. */
  get segmentBarWidthValue(): number {
    return this.countOf('word_count') || this.countOf('message_count');
  }

  get firstMessageInSegmentArchiveId(): ArchiveId | null {
    return this.related('first_msg_in_segment_archive_id');
  }

  get firstMessageInSegmentConversationId(): Id | null {
    return this.related('conversation_id');
  }

  /** The finer segment at which the timeline opens after a long press on this one. `finer` is sorted. */
  findRelatedSegment(finer: readonly ConversationSegment[]): ConversationSegment | undefined {
    // `end` is the start of the last day.
    const isWithin = (day: Date, { start, end }: ConversationSegment) => day >= start && day <= end;
    return (
      finer.find(({ start }) => isWithin(start, this)) ??
      // Fallback: all messages of a month may be in a week that began before it.
      finer.find((segment) => isWithin(this.start, segment))
    );
  }

  private resultsOf(key: Analysis['key']): readonly unknown[] {
    return this.record.analyzed_data?.find((analysis) => analysis.key === key)?.values ?? [];
  }

  private countOf(key: Analysis['key']): number {
    return Number.parseInt(String(this.resultsOf(key)[0]), 10) || 0;
  }

  private related(type: RelatedObject['type']): string | null {
    return this.record.related_objects?.find((related) => related.type === type)?.values[0] ?? null;
  }
}
