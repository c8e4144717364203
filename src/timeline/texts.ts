import { defineMessage, defineMessages } from 'react-intl';

/** Keyed by the period that they lead to. */
export const periodMessages = defineMessages({
  day: { id: 'views.messages.timeline.period_selector.day', defaultMessage: 'Day' },
  week: { id: 'views.messages.timeline.period_selector.week', defaultMessage: 'Week' },
  month: { id: 'views.messages.timeline.period_selector.month', defaultMessage: 'Month' },
});

/** Texts with a number and its plural. */
export const segmentMessages = defineMessages({
  topicsSuffix: defineMessage<{ topicsCount: number }>({
    id: 'views.messages.timeline.segment_info_box.topix_suffix',
    defaultMessage: '{topicsCount, plural, =1 {topic} other {topics}}',
  }),
  referredTopics: defineMessage<{ topicsCount: number }>({
    id: 'views.messages.timeline.segment_info_box.referred_topics',
    defaultMessage: '{topicsCount, plural, =1 {Topic} other {Topics}}',
  }),
  referredLabels: defineMessage<{ labelsCount: number }>({
    id: 'views.messages.timeline.segment_info_box.referred_labels',
    defaultMessage: '{labelsCount, plural, =1 {Label} other {Labels}}',
  }),
  sentiment: { id: 'views.messages.timeline.segment_info_box.sentiment', defaultMessage: 'Sentiment' },
});
