/*
 * Loads the day, week and month timelines of a conversation when the screen is shown, and keeps
 * which period is open, which segment was opened last and where the calendar starts. A press on a
 * segment opens its info; a long press goes one step finer, from month to week to day, and from a
 * day to its messages. The three timelines are loaded together, so changing the period needs no
 * request.
 */
import { action } from 'mobx';
import { handleApiError } from '../app/errors/apiErrors';
import { getCoreClient } from '../app/session/coreClient';
import { observed } from '../app/state/model';
import type { Conversation } from '../messaging/conversations/Conversation';
import type { CsgConversation } from '../messaging/conversations/CsgConversation';
import { NavigatingScreenModel } from '../shell/navigation/NavigatingScreenModel';
import { conversationAction } from '../shell/navigation/navigationActions';
import type { ConversationSegment } from './ConversationSegment';
import { Timeline, TimelinePeriod } from './Timeline';

const { DAY, WEEK, MONTH } = TimelinePeriod;

/** The timeline that opens after a long press on a month or a week. */
const finerPeriods: Partial<Record<TimelinePeriod, TimelinePeriod>> = { [MONTH]: WEEK, [WEEK]: DAY };

export class TimelineScreenModel extends NavigatingScreenModel {
  @observed accessor loadingData = true;
  @observed accessor currentSelectedTimelineMode: TimelinePeriod = DAY;
  /** The segment that was opened last. */
  @observed accessor currentSelectedConversationSegment: ConversationSegment | undefined;
  /** The segment at which the calendar opens, after a long press on a month or week. */
  @observed accessor relatedSegment: ConversationSegment | undefined;
  /** Timelines with messages, the finest first. */
  @observed accessor timelines: readonly Timeline[] = [];

  /**
   * Derived from the timelines and the mode, so it can't disagree with them.
   */
  get currentTimelineData(): Timeline | undefined {
    return this.timelines.find(({ period }) => period === this.currentSelectedTimelineMode);
  }

  protected override onShown(): void {
    this.load();
  }

  private async load(): Promise<void> {
    try {
      const { Conversations } = await getCoreClient();
      const conversationId = this.conversation.id;
      // The requests run side by side, yet the result keeps the order day, week, month. If one
      // fails, none of the timelines is kept.
      const timelines = await Promise.all(
        [DAY, WEEK, MONTH].map(
          async (type) =>
            new Timeline(type, await Conversations.getConversationSegments({ conversationId, type })),
        ),
      );
      // Also drops a timeline whose records all lack a valid date.
      this.timelines = timelines.filter(({ conversationSegments }) => conversationSegments.length > 0);
    } catch (error) {
      handleApiError({ error, errorHandled: this.isGone });
    }
    // Reached after a handled error too; otherwise the progress view would stay.
    this.loadingData = false;
  }

  /**
   * As one action the three changes reach the screen together. In between, the new period would be
   * paired with the old related segment.
   */
  @action
  showPeriod(period: TimelinePeriod, within?: ConversationSegment): void {
    // Must come first: `currentTimelineData` below then gives the segments of the new period.
    this.currentSelectedTimelineMode = period;
    this.currentSelectedConversationSegment = undefined;
    // Undefined without `within`, or when the finer timeline is missing or has no match; the
    // calendar then starts at its top.
    this.relatedSegment = within?.findRelatedSegment(this.currentTimelineData?.conversationSegments ?? []);
  }

  handleSelectConversationSegment = (segment: ConversationSegment): void => {
    this.navigation.navigate('TimelineConversationSegmentInfoBox', { segment });
    this.currentSelectedConversationSegment = segment;
  };

  /** Opens the weeks of a month, the days of a week, or the messages of a day. */
  handleLongPressOnConversationSegment = (segment: ConversationSegment): void => {
    // Goes by the segment's own type; a day has no entry here.
    const finer = finerPeriods[segment.type];
    if (finer) {
      this.showPeriod(finer, segment);
    } else {
      this.openConversation(segment);
    }
  };

  private openConversation(segment: ConversationSegment): void {
    const { conversation } = this;
    // Null if the record names no first message; the long press then does nothing.
    const archiveId = segment.firstMessageInSegmentArchiveId;
    if (archiveId) {
      const convId = segment.firstMessageInSegmentConversationId;
      this.stores.globalSearchStore.selectMessage(archiveId, conversation, convId);
      this.navigation.dispatch(conversationAction(conversation, { messageParams: { archiveId } }));
    }
  }

  private get conversation(): Conversation | CsgConversation {
    const { conversation, csgConversation } = this.navigation.params;
    // The route must carry one of the two; `conversation` wins if both are there.
    return (conversation ?? csgConversation)!;
  }
}
