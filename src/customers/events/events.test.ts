/*
 * Checks how raw events become a title with a value, a list of fields and a time. Small builders
 * make records in the shape of the service, and the shared intl object formats them, so the
 * expected texts are the English ones.
 */
import { intl } from '../../app/language/intl';
import { eventTime } from './eventTime';
import { getHumanReadableEvent } from './getHumanReadableEvent';
import { mapEventToField } from './mapEventToField';

const chat = (type: string, details: object = {}) => ({
  'event-type': 'chat',
  'event-details': { 'chat-event-type': type, ...details },
});
/**
 * Every notification has the same value, so the cases differ just by type: email, sms or one
 * without a text of its own.
 */
const notification = (type: string) =>
  chat('notification', { 'chat-notification-type': type, 'chat-notification-value': '+46 1' });
const web = (type: string) => ({
  'event-type': 'web',
  'event-details': { 'web-type': type, 'web-parameter': '/shop' },
});
const voice = (type: string) => ({ 'event-type': 'voice', 'event-details': { 'voice-event-type': type } });

// Besides the normal kinds, these cases cover missing details, unknown types and values that
// aren't text. "Hi <b>" must come through unchanged, as a value is not read as markup.
// "callStarted2HTTPServers" is split into call, Started, 2, HTTP and Servers: a run of capitals
// ends before the one that starts the next word.
test.each([
  [web('navigation'), 'Web page visit', '/shop'],
  [web('scroll'), '', ''],
  [chat('chat-started', { 'chat-initial-message': 'Hi <b>' }), 'Chat started', 'Message: Hi <b>'],
  [chat('chat-ended', { 'chat-conversation-id': 'c1' }), 'Chat ended', 'Chat ID: c1'],
  [chat('chat-feedback', { 'chat-feedback-score': 7 }), 'Chat feedback: 7/10', 'Feedback: '],
  [chat('chat-feedback', { 'chat-feedback-content': ['?'] }), 'Chat feedback: /10', 'Feedback: ["?"]'],
  [chat('chat-transcript-requested'), 'Chat transcript requested', 'Email: '],
  [notification('email'), 'Notification on answer by email', 'Email: +46 1'],
  [notification('sms'), 'Notification on answer by sms', 'Mobile: +46 1'],
  [notification('pigeon'), 'Notification on answer by pigeon', ''],
  [voice('CALL_STARTED'), 'Call started', 'Initiator: . Content: '],
  [voice('callStarted2HTTPServers'), 'Call started 2 http servers', 'Initiator: . Content: '],
  [{ 'event-type': 'chat' }, '', ''],
  [{ 'event-type': 'sneeze', 'event-details': 'loud' }, '', ''],
])('%j is shown as "%s"', (event, title, value) => {
  expect(getHumanReadableEvent(intl, event)).toEqual({ title, value });
});

// The details are flattened in their place, before the date. The id is left out at both levels,
// and 0 and false count as empty.
test('all fields of an event are listed, except empty and technical ones', () => {
  const event = {
    'event-type': 'web',
    'time-stamp': '20200131T10:20+01:00',
    'event-details': { id: 7, 'web-type': 'navigation', retries: 0, isNew: false, path: ['a'] },
    date: '20200131T10:20+01:00',
    id: '1',
  };
  expect(mapEventToField(event).map(({ key, value }) => `${key}: ${value}`)).toEqual([
    'Event type: web',
    'Web type: navigation',
    'Path: ["a"]',
    'Date: 20200131T10:20+01:00',
  ]);
  // 10:20 at an offset of +01:00 is 09:20 in UTC, so the result doesn't depend on the time zone of
  // the machine.
  expect(eventTime(event)).toEqual(new Date('2020-01-31T09:20Z'));
});
