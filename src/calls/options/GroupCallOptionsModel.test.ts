/*
 * Tests the group call model against a real calls store, with the service, the media and the
 * signalling steered by the tests. Each test opens a model with `open`, triggers an option, and
 * lets pending work finish with `settle` before it checks the calls and the requests sent. Several
 * tests hold back or interleave responses to provoke races. The last one covers the joining info,
 * which has a race of its own.
 */
import { createCustomError } from '../../app/errors/apiErrors';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { callMedia } from '../../platform/calls/__mocks__/callMedia';
import { clipboard } from '../../platform/device/__mocks__/clipboard';
import {
  ANN,
  BEN,
  outgoing,
  raise,
  service,
  sessionWith,
  settle,
  startCalls,
} from '../../testing/steeredCalls';
import type { CallsStore } from '../CallsStore';
import { JoinInfoModel } from '../joinInfo/JoinInfoModel';
import { GroupCallOptionsModel } from './GroupCallOptionsModel';

// Jest hoists this call above the imports, so the factory has to require the helper itself and
// can't use an imported name.
jest.mock('../../app/session/coreClient', () => require('../../testing/steeredCalls').coreClient);

const ME = 'me@chat.kalvora.example';
/**
 * The address under which the store files a call entered with the token `CR1`.
 */
const CONFERENCE = 'cr1@conference.kalvora.example';

let store: CallsStore;
const navigate = jest.fn();

// Clearing the mocks forgets recorded calls but keeps implementations, so the usual response of
// `startGroupCall` is set again for each test.
beforeEach(async () => {
  jest.clearAllMocks();
  store = await startCalls({ notificationsStore: { addTextNotification: jest.fn() } });
  Object.assign(StoreAwareModel.stores.userStore, { id: 'u1' });
  service.startGroupCall.mockResolvedValue({ sip_token: 'CR1' });
});

afterEach(() => store.endAllCalls());

/**
 * Yields a model that has finished loading. By default nobody participates, so it knows of no
 * running conference, even though the response carries a token.
 */
async function open(participants: object[] = []): Promise<GroupCallOptionsModel> {
  service.getGroupCallInfo.mockResolvedValue({ participants, sip_token: 'CR1' });
  // Those who have left are among its people, and not among its users.
  const conversation = { id: 'g1', usersInGroup: [{ jid: ME }, { jid: ANN }, { jid: BEN }] };
  const options = new GroupCallOptionsModel({
    conversation: conversation as Conversation,
    navigate,
    onClose() {},
    onJoinInfoPress() {},
  });
  await options.loadOngoingConferenceMembers();
  return options;
}

describe('calling everybody in a group', () => {
  // The request that invites people. The user is left out of it, and the request that merely
  // starts the conference has no `participant`, so matching against this object tells the two
  // apart.
  const everybody = {
    userid: 'u1',
    conversationid: 'g1',
    participant: [ANN, BEN].map((participantid) => ({ participant_type: 'user jid', participantid })),
  };

  test('invites the others once the user is in, and ends the call when that fails', async () => {
    (await open()).onCallEveryone();
    await settle();
    const call = store.getCallByConversationId('g1')!;
    expect(navigate).toHaveBeenCalledWith('Call', { callId: call.id });
    // At this point the conference has been started and the call begun, but nobody has been
    // invited.
    expect(service.startGroupCall).not.toHaveBeenCalledWith(everybody);
    // Queued only after the starting request has been answered, so that the rejection hits the
    // invitation.
    service.startGroupCall.mockRejectedValueOnce(new Error('not now'));
    raise('jingle:accepted', outgoing[0]!);
    await settle();
    expect(service.startGroupCall).toHaveBeenLastCalledWith(everybody);
    expect(call.hasEndedWithError).toBe(true);
  });

  // The first attempt fails at the microphone. The second gets as far as a call, which ends before
  // it is accepted, so the wait in `callOnceIn` finishes with an ended call and sends nothing.
  test('invites nobody when the microphone is refused, or the user hangs up first', async () => {
    const options = await open();
    callMedia.capture.mockRejectedValueOnce(new Error('not allowed'));
    options.onCallEveryone();
    await settle();
    options.onCallEveryone();
    await settle();
    store.getCallByJid(CONFERENCE)!.end();
    await settle();
    expect(service.startGroupCall).not.toHaveBeenCalledWith(everybody);
  });
});

test('race: a call that the user calls off while it is being prepared does not begin', async () => {
  const options = await open();
  // A promise resolved by hand keeps the request open until after the sheet has been closed.
  const late = Promise.withResolvers<{ sip_token: string }>();
  service.startGroupCall.mockReturnValueOnce(late.promise);
  options.onCallEveryone();
  await settle();
  options.closeDialog();
  late.resolve({ sip_token: 'CR1' });
  await settle();
  expect(store.calls.size).toBe(0);
  expect(navigate).not.toHaveBeenCalled();
});

test('race: when a colleague calls everybody at the same moment, the user joins that call only', async () => {
  const invitation = sessionWith('team.g1@rooms.kalvora.example', 's1');
  const options = await open();
  options.onCallEveryone();
  // Raised before the start request has settled, so `enterConference` finds the incoming call of
  // the group and answers it instead of placing a second one.
  raise('jingle:incoming', invitation);
  await settle();
  expect(store.activeCall!.activeSession).toBe(invitation);
  expect(store.calls.size).toBe(1);
});

// With a participant present, the token from loading is used and no start request is needed.
test('a conference that is running is joined, and one that is over is begun anew', async () => {
  const options = await open([{ conf_participant_id: ANN }]);
  options.onJoinCall();
  await settle();
  expect(store.getCallByJid(CONFERENCE)).toBeDefined();
  expect(service.startGroupCall).not.toHaveBeenCalled();

  store.endAllCalls();
  // Without `participants` the list counts as empty, so the earlier token is dropped and joining
  // starts a conference again.
  service.getGroupCallInfo.mockResolvedValue({ sip_token: 'CR1' });
  await options.loadOngoingConferenceMembers();
  options.onJoinCall();
  await settle();
  expect(service.startGroupCall).toHaveBeenCalledWith({ userid: 'u1', conversationid: 'g1' });
});

// The start request does go out, but the check for a changed user throws, so its token never leads
// to a call.
test('stale response: after a sign-out no call is joined', async () => {
  const options = await open();
  jest.spyOn(StoreAwareModel.stores.userStore, 'throwIfOtherUser').mockImplementation(() => {
    throw createCustomError({ cancelled: true });
  });
  options.onJoinCall();
  await settle();
  expect(service.startGroupCall).toHaveBeenCalled();
  expect(store.calls.size).toBe(0);
});

// The answer for `g1` arrives after that for `g2` and must not replace it: the copied room is 222,
// not 111. The country code 46 and the number 8 123 are joined as +46 8 123.
test('stale response: the copied joining info is that of the group for which the sheet was opened last', async () => {
  const info = new JoinInfoModel();
  const instructions = (pin: string) => ({ display_number: '8 123', country_code: '46', pin });
  const late = Promise.withResolvers<object>();
  service.getGroupCallJoinInstructions.mockReturnValueOnce(late.promise);
  const first = info.loadInstructions('g1');
  await settle();
  service.getGroupCallJoinInstructions.mockResolvedValueOnce(instructions('222'));
  await info.loadInstructions('g2');
  late.resolve(instructions('111'));
  await first;
  info.copy();
  expect(clipboard.copy).toHaveBeenCalledWith(
    expect.stringContaining('Access number: +46 8 123\nRoom: 222\n'),
  );
});
