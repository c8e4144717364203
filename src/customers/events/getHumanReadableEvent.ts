/*
 * Turns a raw event into a short title and value for display. The kind of event is chosen first,
 * and chat events are then told apart by a second switch. Every detail is read as text through one
 * helper, so missing or odd data leads to empty text rather than an error.
 */
import type { IntlShape } from 'react-intl';
import { readableKey } from './readableKey';
import { textOf } from './textOf';
import { participantEventsMessages as messages } from './texts';

/** An event from the service: any field may be missing or have an unexpected type. */
export type EventRecord = Readonly<Record<string, unknown>>;

interface HumanReadableEvent {
  title: string;
  value: string;
}

/**
 * The same object is returned for every unknown event, so callers must not change it.
 */
const UNKNOWN: HumanReadableEvent = { title: '', value: '' };

/** The title of an event. */
export function getHumanReadableEvent(
  { formatMessage }: Pick<IntlShape, 'formatMessage'>,
  event: EventRecord,
): HumanReadableEvent {
  // Just null and undefined are replaced. Details that are a string get through, but looking up
  // one of these names in it gives undefined, which becomes ''.
  const details = (event['event-details'] ?? {}) as EventRecord;
  const detail = (name: string) => textOf(details[name]);

  switch (event['event-type']) {
    case 'web':
      return detail('web-type') === 'navigation'
        ? { title: formatMessage(messages.webNavigationTitle), value: detail('web-parameter') }
        : UNKNOWN;
    // The title is made from the type itself, "CALL_STARTED" becoming "Call started", so a new
    // type of voice event needs no message.
    case 'voice':
      return {
        title: readableKey(detail('voice-event-type')),
        value: formatMessage(messages.voiceMessage, {
          initiator: detail('voice-call-initiator'),
          content: detail('voice-feedback-content'),
        }),
      };
    // Leaves this switch for the one below; the other cases have returned by then.
    case 'chat':
      break;
    default:
      return UNKNOWN;
  }

  switch (detail('chat-event-type')) {
    case 'chat-started':
      return {
        title: formatMessage(messages.chatStartedTitle),
        value: formatMessage(messages.chatStartedMessage, { message: detail('chat-initial-message') }),
      };
    case 'chat-ended':
      return {
        title: formatMessage(messages.chatEndedTitle),
        value: formatMessage(messages.chatEndedMessage, { id: detail('chat-conversation-id') }),
      };
    // The score is inserted as it comes: 7 gives "7/10", and a missing one gives "/10".
    case 'chat-feedback':
      return {
        title: formatMessage(messages.chatFeedbackTitle, { score: detail('chat-feedback-score') }),
        value: formatMessage(messages.chatFeedbackMessage, { feedback: detail('chat-feedback-content') }),
      };
    case 'chat-transcript-requested':
      return {
        title: formatMessage(messages.chatTranscriptTitle),
        value: formatMessage(messages.chatTranscriptMessage, { email: detail('chat-transcript-email') }),
      };
    case 'notification': {
      const type = detail('chat-notification-type');
      const address = detail('chat-notification-value');
      // An unknown type such as "pigeon" keeps its title and loses just the value, as it isn't
      // known how to label the address.
      const value =
        type === 'email'
          ? formatMessage(messages.chatNotificationMessageEmail, { email: address })
          : type === 'sms'
            ? formatMessage(messages.chatNotificationMessageSms, { number: address })
            : '';
      return { title: formatMessage(messages.chatNotificationTitle, { type }), value };
    }
    default:
      return UNKNOWN;
  }
}
