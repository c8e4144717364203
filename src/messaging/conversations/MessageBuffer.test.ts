/*
 * Checks which messages and read markers a buffer hands out for each page, and which it keeps. The
 * buffers are filled out of order with small numbers as times, emptied from one side, and compared
 * as flat lists of ids, messages before markers.
 */
import { ANN, messageAt, setPeople } from '../../testing/people';
import type { ChatMarker } from '../markers/chatMarker';
import { MessageBuffer, type MessagePage } from './MessageBuffer';

beforeEach(() => setPeople());

/**
 * A marker shares its time with the message of the same number, so `k3` ties with `m3` and the
 * tests cover the boundary itself.
 */
function filled(messages: number[], markers: number[]): MessageBuffer {
  const buffer = new MessageBuffer();
  buffer.pushMessages(messages.map((second) => messageAt(second)));
  buffer.pushMarkers(
    markers.map((second) => ({
      ...markerFields,
      messageId: `k${second}`,
      timestampRaw: messageAt(second).timestampRaw,
    })),
  );
  return buffer;
}

const markerFields: ChatMarker = {
  messageId: '',
  archiveId: 'z',
  markedMessageId: 'm1',
  type: 'displayed',
  from: ANN,
  timestampRaw: 0,
};

const idsOf = ({ messages, markers }: MessagePage) =>
  [...messages, ...markers].map(({ messageId }) => messageId);

test('pages leave on the side next to the window, each with the markers that belong there', () => {
  const newer = filled([4, 1, 3, 2], [1, 3, 5]);
  expect(idsOf(newer.popMessagesAndMarkers({ messagesCount: 2, getOldestMessages: true }))).toEqual([
    'm1',
    'm2',
    'k1',
  ]);
  // No message is left after this page, so `k5` goes along although it is newer than `m4`.
  expect(idsOf(newer.popMessagesAndMarkers({ getOldestMessages: true }))).toEqual(['m3', 'm4', 'k3', 'k5']);
  // Others may only have read since.
  expect(idsOf(filled([], [6]).popMessagesAndMarkers({ getOldestMessages: true }))).toEqual(['k6']);

  const older = filled([4, 1, 3, 2], [1, 3, 5]);
  // The page begins at `m3`, so markers from that time on leave with it and `k1` stays.
  expect(idsOf(older.popMessagesAndMarkers({ messagesCount: 2 }))).toEqual(['m3', 'm4', 'k3', 'k5']);
  expect(idsOf(older)).toEqual(['m1', 'm2', 'k1']);
});

test('the buffer goes on from its outermost item, be it a message or a marker', () => {
  const buffer = filled([3, 2], [1, 3]);
  expect(buffer.oldestXmppMessageInBuffer).toMatchObject({ messageId: 'k1' });
  expect(buffer.newestXmppMessageInBuffer).toMatchObject({ messageId: 'k3' });
  expect(new MessageBuffer().newestXmppMessageInBuffer).toBeUndefined();
});
