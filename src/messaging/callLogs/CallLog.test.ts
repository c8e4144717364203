/*
 * Checks how call records become CallLog models, which text a call shows and how long a fetched
 * file address is reused. The fake stores know one regular conversation, 'g', and one csg
 * conversation, 'c', so the line tests pass through both lookups of relatedConversation.
 */
import type { MessageData } from 'core-client';
import { ANN, ME, setPeople } from '../../testing/people';
import { CallLog } from './CallLog';

/**
 * The address holds for a minute from the moment of the request, so a second request within one
 * test finds it still valid.
 */
const mockCall = {
  getCallFile: jest.fn(async () => ({
    url: 'http://files.example/1',
    expires_at: new Date(Date.now() + 60_000).toISOString(),
  })),
};
jest.mock('../../app/session/coreClient', () => ({ getCoreClient: async () => ({ Call: mockCall }) }));

const noConversations = { getConversationById: () => undefined, getConversationByJid: () => undefined };

beforeEach(() =>
  setPeople({
    conversationsStore: {
      ...noConversations,
      getConversationById: (id: string) => (id === 'g' ? { name: 'the team' } : undefined),
    },
    csgConversationsStore: {
      ...noConversations,
      getConversationById: (id: string) => (id === 'c' ? { name: 'Cleo' } : undefined),
    },
  }),
);

const numbers = { from_number: '+1', to_number: '+2' };

test.each<[MessageData, Partial<CallLog>]>([
  [
    { from_jid: ME, to_jid: ANN, ...numbers },
    { otherPhoneNumber: '+2', toJID: ANN },
  ],
  [{ from_jid: ANN, ...numbers }, { otherPhoneNumber: '+1' }],
  [{ call_duration: '12.7' as never }, { callDuration: 12 }],
  [{ call_id: 'outer', call_log: [{ call_id: 'inner' }, { call_id: 'next' }] }, { callId: 'inner' }],
  [
    { call_id: 'outer', call_log: [] },
    { callId: 'outer', callDuration: 0 },
  ],
  [{ call_recording_id: '', voice_mail_id: 'v' }, { recordingId: 'v' }],
])('a call of %j', (data, expected) => {
  // toMatchObject compares just the listed fields. With both numbers given, a call from ME yields
  // '+2' and one from ANN yields '+1'.
  expect(CallLog.deserialize({ data })).toMatchObject(expected);
});

test.each<[string, MessageData, string | undefined]>([
  ['Missed call', { from_jid: ANN, log_type: 'MISSED' }, 'g'],
  ['The team called you', { from_jid: ANN }, 'g'],
  ['You called Cleo', { from_jid: ME }, 'c'],
  ['You called ', { from_jid: ME }, 'unknown'],
])('the line "%s"', (text, data, id) => {
  // No type here is 'csg', so 'c' is missed in the regular store first and then found as Cleo.
  expect(CallLog.deserialize({ data, conversationData: { type: 'one-to-one', id } }).callLogMainText).toBe(
    text,
  );
});

test('the address of a recording is asked for again once it has expired', async () => {
  const log = CallLog.deserialize({ data: { voice_mail_id: 'v' }, type: 'VOICEMAIL_LOG' });
  await log.getCallFileUrl();
  expect((await log.getCallFileUrl()).url).toBe('http://files.example/1');
  expect(mockCall.getCallFile.mock.calls).toEqual([[{ id: 'v', type: 'voicemail' }]]);
  // One millisecond in the past is enough for isExpired, which makes the next call fetch again.
  log.callFile!.expiresAtRaw = Date.now() - 1;
  await log.getCallFileUrl();
  expect(mockCall.getCallFile).toHaveBeenCalledTimes(2);
});
