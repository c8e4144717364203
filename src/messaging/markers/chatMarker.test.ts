/*
 * Checks which records count as a sign that a member has read up to a message. Live items have
 * their archive id in stanza_id and archived ones in archiveId; both forms must give the same
 * marker.
 */
import { ANN } from '../../testing/people';
import { deserializeChatMarker } from './chatMarker';

const room = 'r1@rooms.example';
/**
 * The sender's address names the room, then the member, then the device; the marker keeps the
 * member alone.
 */
const seen = { id: 'k1', from: { full: `${room}/${ANN}/phone` }, marker: { displayed: { id: 'm1' } } };

test('a marker of a room is from the member who has read', () => {
  const expected = { messageId: 'k1', archiveId: 'cvq9m3j8g000', markedMessageId: 'm1', from: ANN };
  expect(deserializeChatMarker({ ...seen, stanza_id: { id: 'cvq9m3j8g000' } }, true)).toMatchObject(expected);
  expect(deserializeChatMarker({ ...seen, archiveId: 'cvq9m3j8g000' })).toMatchObject(expected);
});

test.each<[string, object, boolean]>([
  ['tells of something else', { archiveId: 'a', marker: { received: { id: 'm1' } } }, false],
  ['tells of nothing', { archiveId: 'a', marker: undefined }, false],
  ['marks no message', { archiveId: 'a', marker: { displayed: null } }, false],
  ['has no sender', { archiveId: 'a', from: undefined }, false],
  ['is not archived', { archiveId: 'a' }, true],
])('a marker that %s is none', (_, change, live) => {
  // The last row has an archiveId but is read as live, where stanza_id counts instead.
  expect(deserializeChatMarker({ ...seen, ...change }, live)).toBeUndefined();
});
