/*
 * Follows messages from being built to being stored and sorted: the wait for an acknowledgement,
 * damaged file references, what the data turns a message into, labels, language, and the time in
 * archive ids. The core client is replaced by one whose getFile gives a fixed answer, so files
 * load without a service, and fake timers let the wait pass at once.
 */
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { fill, toRecord } from '../../app/state/model';
import { ANN, BEN, ME, messageAt, setPeople } from '../../testing/people';
import { FileReference } from '../files/FileReference';
import { AckStatus } from './ackStatus';
import { convertArchiveIdToRawTimestamp } from './archiveTime';
import { Message, type MessageFields } from './Message';
import { sortMessagesByTimestamp } from './timeOrder';

const mockGetFile = jest.fn(async () => ({
  url: 'http://files.example/1',
  resolutions: { '20x10': 'small' },
}));
// Jest moves this call above the imports and lets its factory use outer variables whose names
// begin with "mock". The function is read when getCoreClient is called, by which time it exists.
jest.mock('../../app/session/coreClient', () => ({
  getCoreClient: async () => ({ Conversations: { getFile: mockGetFile } }),
}));

beforeEach(() => {
  // Forgets the calls but keeps the implementations, so getFile goes on answering.
  jest.clearAllMocks();
  setPeople();
});

describe('the wait for an acknowledgement', () => {
  const timedOut = jest.fn();
  // SENT starts the timer while the message is being built, so the fake timers must be in place
  // before this is called.
  const send = () => messageAt(1, { from: ME, archiveId: undefined, acknowledgedStatus: AckStatus.SENT });

  beforeEach(() => {
    jest.useFakeTimers();
    EventBus.on(appEventNames.MESSAGE_ACK_TIMEOUT, timedOut);
  });

  afterEach(() => {
    EventBus.off(appEventNames.MESSAGE_ACK_TIMEOUT, timedOut);
    jest.useRealTimers();
  });

  test('ends with the answer, which brings the id and time of the archive', () => {
    const message = send();
    expect(message).toMatchObject({ isPending: true, isArchived: false });
    message.acknowledge('cvq9m3j8g000');
    // Would set off the time-out if acknowledge had left its timer running.
    jest.runAllTimers();
    expect(timedOut).not.toHaveBeenCalled();
    expect(message).toMatchObject({ isPending: false, isArchived: true, archiveIdLoaded: true, ackTrial: 0 });
    expect(message.timestamp?.getTime()).toBe(convertArchiveIdToRawTimestamp('cvq9m3j8g000'));
  });

  test('runs out once for each time that the message was sent', () => {
    const message = send();
    const seen: unknown[] = [];
    // Notes the values at the moment of the event, as the same message object changes afterwards.
    timedOut.mockImplementation((late: Message) => seen.push([late.acknowledged, late.ackTrial]));
    jest.advanceTimersByTime(10_000);
    // Starts a new wait but keeps the count of earlier ones, which is why the second time-out
    // reports 2.
    message.markAsResent();
    expect(message.acknowledged).toBe(AckStatus.RESEND);
    jest.advanceTimersByTime(10_000);
    expect(seen).toEqual([
      [AckStatus.ACKNOWLEDGE_TIME_OUT, 1],
      [AckStatus.ACKNOWLEDGE_TIME_OUT, 2],
    ]);

    // An answer after the time-out still counts and sets the trials back to 0. Resending an
    // acknowledged message then changes nothing.
    message.acknowledge('cvq9m3j8g000');
    message.markAsResent();
    expect(message).toMatchObject({
      acknowledged: AckStatus.ACKNOWLEDGED,
      ackTrial: 0,
      isAwaitingAck: false,
    });
  });
});

test.each(['{', 'null', '"text"', '', '{"id":{},"originalResolution":5,"resolutions":{"2x1":{}}}'])(
  'a message with the unreadable file %j is shown without it',
  (uri) => {
    // The null entry is filtered out before the references are built, so the file comes first in
    // the result.
    const message = messageAt(1, {
      references: [null as never, { type: 'file', uri }, { type: 'mention', uri: ANN }],
    });
    const [file, mention] = message.references as [FileReference, unknown];
    expect(file).toMatchObject({
      id: '',
      name: '',
      url: '',
      imageDimensions: undefined,
      previewData: undefined,
    });
    expect(mention).toMatchObject({ type: 'mention', uri: ANN });
    // None of these descriptions yields an id, and without one no file is asked for.
    expect(mockGetFile).not.toHaveBeenCalled();
  },
);

test('what a message carries decides what line it is, and who wrote it', () => {
  const made = (data: MessageFields['data']) => messageAt(1, { data });
  // A voice mail has a call id as well, so its own id has to be looked at first.
  expect(made({ voice_mail_id: 'v', call_id: 'c' }).callLog?.isVoiceMail).toBe(true);
  const event_data = { event: 'mute', value: {} };
  // Any call id takes precedence, and the event beside it is not read.
  expect(made({ call_id: 'c', event_data })).toMatchObject({ pushNotificationLog: undefined });
  expect(made({ event_data }).pushNotificationLog?.event).toBe('mute');
  expect(made({ parent_message_from: BEN }).from).toBe(BEN);
});

test('labels are taken once each', () => {
  expect(messageAt(1, { labels: '1,2,1' }).selectedLabelIds).toEqual(['1', '2']);
  // Splitting an empty text would give one empty label id, so it has to be passed over.
  expect(messageAt(1, { labels: '' }).selectedLabelIds).toEqual([]);
});

test('the language is that of the surest detection', () => {
  const detect = (...detections: [string, number][]) =>
    messageAt(1, {
      metadata: { detections: detections.map(([language, confidence]) => ({ language, confidence })) },
    }).detectedLanguage;
  // "sv" and "en" share the highest confidence of 0.9, and the earlier one is taken.
  expect(detect(['de', 0.4], ['sv', 0.9], ['en', 0.9])).toBe('sv');
  // The maximum of no numbers is -Infinity, which matches no detection.
  expect(detect()).toBeUndefined();
  expect(messageAt(1, { metadata: { detections: 'sv' as never } }).detectedLanguage).toBeUndefined();
});

test('a message comes back from storage with its files, and waits for nothing', async () => {
  jest.useFakeTimers();
  const uri = JSON.stringify({ id: 'f', name: 'a.png', type: 'IMAGE', originalResolution: '40X20' });
  const references = [{ type: 'file', uri } as const];
  const sent = messageAt(1, { archiveId: undefined, acknowledgedStatus: AckStatus.SENT, references });
  // Lets the file's answer arrive before the message is saved, without advancing the clock towards
  // the time-out.
  await jest.advanceTimersByTimeAsync(0);
  const record = JSON.parse(JSON.stringify(toRecord(sent)));
  // The record holds the time in seconds, the message in milliseconds.
  expect(record.timestamp).toBe(sent.timestampRaw! / 1000);

  // Building the first message has asked for the file once; from here on, calls made by restoring
  // alone are counted.
  mockGetFile.mockClear();
  const restored = new Message();
  fill(restored, record);
  // The timer is not saved and filling starts none, so the message is still SENT but no longer
  // waits.
  expect(restored).toMatchObject({ acknowledged: AckStatus.SENT, isAwaitingAck: false, isArchived: false });
  expect(restored.timestamp).toEqual(sent.timestamp);
  const [file] = restored.references as [FileReference];
  expect(file).toBeInstanceOf(FileReference);
  expect(file).toMatchObject({
    url: 'http://files.example/1',
    isImage: true,
    imageDimensions: { width: 40, height: 20 },
    previewData: { url: 'small', width: 20, height: 10 },
  });
  expect(JSON.parse(file.serializeToXMPP().uri)).toMatchObject({ id: 'f', name: 'a.png' });
  expect(mockGetFile).not.toHaveBeenCalled();
  jest.useRealTimers();
});

test('the time of an archive id is that of its leading base-32 digits', () => {
  const time = Date.UTC(2026, 4, 4);
  // The id is the time multiplied by 256,000 plus a remainder. 255,999 is the largest remainder
  // that fits, so the time must be rounded down to come out right.
  const id = (BigInt(time) * 256_000n + 255_999n).toString(32);
  expect(convertArchiveIdToRawTimestamp(id)).toBe(time);
  // Upper case and whatever follows the digits make no difference.
  expect(convertArchiveIdToRawTimestamp(`${id.toUpperCase()}-x`)).toBe(time);
  expect(convertArchiveIdToRawTimestamp('-')).toBeUndefined();
});

test('messages are in the order of their times, then of their archive ids, and what is unsent comes last', () => {
  // "unsent" has the earliest time and still goes last. At time 2, "a" precedes "b" and the entry
  // without an id follows both; "none", which has no time, comes after all the timed ones that are
  // not pending.
  const order = sortMessagesByTimestamp([
    { timestampRaw: 0, archiveId: 'unsent', isPending: true },
    { archiveId: 'none' },
    { timestampRaw: 2, archiveId: 'b' },
    { timestampRaw: 2 },
    { timestampRaw: 2, archiveId: 'a' },
    { timestampRaw: 1, archiveId: 'c' },
  ]);
  expect(order.map(({ archiveId }) => archiveId)).toEqual(['c', 'a', 'b', undefined, 'none', 'unsent']);
});
