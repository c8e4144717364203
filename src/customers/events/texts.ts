/*
 * Holds the react-intl messages for the list of events and for the titles and values made by
 * getHumanReadableEvent. Voice events have just a value here, since their title is built from the
 * type of the event.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * The placeholders are typed as strings because the values have been through textOf, where a
 * missing one becomes ''. The label then stays with nothing after it, as in "Email: ". A name in
 * braces must match the one passed by getHumanReadableEvent, or react-intl reports an error
 * instead of filling it in. The ids don't follow the property names closely, voiceMessage having
 * one under "chat", so search for the id itself when looking for a translation.
 */
export const participantEventsMessages = defineMessages({
  title: { id: 'csg.participant.events.title', defaultMessage: 'Recent events' },
  webNavigationTitle: {
    id: 'participant_events.event.web.navigation.title',
    defaultMessage: 'Web page visit',
  },
  chatStartedTitle: { id: 'participant_events.event.chat.started.title', defaultMessage: 'Chat started' },
  chatStartedMessage: defineMessage<{ message: string }>({
    id: 'participant_events.event.chat.started.message',
    defaultMessage: 'Message: {message}',
  }),
  chatEndedTitle: { id: 'participant_events.event.chat.ended.title', defaultMessage: 'Chat ended' },
  chatEndedMessage: defineMessage<{ id: string }>({
    id: 'participant_events.event.chat.ended.message',
    defaultMessage: 'Chat ID: {id}',
  }),
  chatFeedbackTitle: defineMessage<{ score: string }>({
    id: 'participant_events.event.chat.feedback.title',
    defaultMessage: 'Chat feedback: {score}/10',
  }),
  chatFeedbackMessage: defineMessage<{ feedback: string }>({
    id: 'participant_events.event.chat.feedback.message',
    defaultMessage: 'Feedback: {feedback}',
  }),
  chatTranscriptTitle: {
    id: 'participant_events.event.chat.transcript.title',
    defaultMessage: 'Chat transcript requested',
  },
  chatTranscriptMessage: defineMessage<{ email: string }>({
    id: 'participant_events.event.chat.transcript.message',
    defaultMessage: 'Email: {email}',
  }),
  chatNotificationTitle: defineMessage<{ type: string }>({
    id: 'participant_events.event.chat.notification.title',
    defaultMessage: 'Notification on answer by {type}',
  }),
  chatNotificationMessageEmail: defineMessage<{ email: string }>({
    id: 'participant_events.event.chat.notification.message.email',
    defaultMessage: 'Email: {email}',
  }),
  chatNotificationMessageSms: defineMessage<{ number: string }>({
    id: 'participant_events.event.chat.notification.message.sms',
    defaultMessage: 'Mobile: {number}',
  }),
  voiceMessage: defineMessage<{ initiator: string; content: string }>({
    id: 'participant_events.event.chat.voice.message',
    defaultMessage: 'Initiator: {initiator}. Content: {content}',
  }),
});
