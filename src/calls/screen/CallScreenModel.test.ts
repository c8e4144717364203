/*
 * Tests the model of the call screen together with the navigation and calls stores, while the core
 * client is a steered one. A test rings or places calls, raises the service's events by hand, and
 * then checks the stack of routes and the call that the screen would draw. Models opened with
 * show() run their reactions, so a screen may close or turn to another call without the test
 * asking for it. After each test these screens are left and the calls ended, so that no reaction
 * lives on into the next one.
 */
import type { MediaSession } from 'core-client';
import { LoginStatus } from '../../app/session/LoginStatus';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { Conversation } from '../../messaging/conversations/Conversation';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { NavigationStore } from '../../shell/navigation/NavigationStore';
import { backAction, navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { RouteName } from '../../start/routes';
import {
  ANN,
  BEN,
  outgoing,
  place,
  raise,
  service,
  sessionWith,
  settle,
  startCalls,
} from '../../testing/steeredCalls';
import { CallUiManager } from '../bar/CallUiManager';
import type { CallsStore } from '../CallsStore';
import { CallTransferScreenModel } from '../transfer/CallTransferScreenModel';
import { CallScreenModel } from './CallScreenModel';

jest.mock('../../app/session/coreClient', () => require('../../testing/steeredCalls').coreClient);

let store: CallsStore;
let navigation: NavigationStore;
/**
 * What the show() of each screen model has returned; afterEach calls it to leave the screen.
 */
const screens: (() => void)[] = [];

beforeEach(async () => {
  navigation = new NavigationStore();
  store = await startCalls({ navigationStore: navigation });
  Object.assign(StoreAwareModel.stores.userStore, { loginStatus: LoginStatus.LOGGED_IN });
  const conversation = new Conversation();
  // Where the user is before a call comes. An expected stack of "Conversations Conversation" means
  // that they are back here.
  navigation.dispatch(
    resetAction(navigateAction('Conversations'), navigateAction('Conversation', { conversation })),
  );
  CallUiManager.init();
});

afterEach(() => {
  CallUiManager.destroy();
  // splice(0) empties the list as it hands it over, so no screen is left a second time after the
  // next test.
  for (const leave of screens.splice(0)) {
    leave();
  }
  store.endAllCalls();
});

/**
 * The names of the routes from the bottom to the top, as in "Conversations Conversation Call".
 */
const stack = () => navigation.navigationState.routes.map(({ routeName }) => routeName).join(' ');

/** Opens the call screen that is on top, as the navigator does. */
function show(): CallScreenModel {
  // Takes the route that is active now, so a call route must be on top already. Each use makes a
  // new model, also for a route that has one.
  const screen = new CallScreenModel(new ScreenNavigation(navigation.getActiveRoute()));
  screens.push(screen.show());
  return screen;
}

function ring(jid: string) {
  const session = sessionWith(jid, `from ${jid}`);
  raise('jingle:incoming', session);
  return session;
}

/**
 * Real time passes, so that what an event has queued is done before the outcome is checked.
 */
const aMoment = () => new Promise((resolve) => setTimeout(resolve, 5));

test('an incoming call opens over any screen, and leaves it unchanged when the caller hangs up', async () => {
  const session = ring(ANN);
  expect(stack()).toBe('Conversations Conversation Call');
  const screen = show();
  expect(screen.renderedCall!.jid).toBe(ANN);
  // With no call left to show, the reaction in onShown takes the screen back.
  raise('jingle:terminated', session);
  await aMoment();
  expect(stack()).toBe('Conversations Conversation');
  expect(store.calls.size).toBe(0);
});

// The caller's end comes once as an event of the service and once through the screen, so each row
// gets both the session and the model.
test.each([
  ['gives up', async (session: MediaSession) => raise('jingle:terminated', session)],
  ['is sent to voicemail', async (_: MediaSession, screen: CallScreenModel) => screen.sendCallToVoicemail()],
])('a second caller who %s leaves the screen to the running call', async (_, end) => {
  const call = await place({ jid: ANN });
  navigation.dispatch(navigateAction('Call', { callId: call.id }));
  const screen = show();
  raise('jingle:accepted', outgoing[0]!);
  const session = ring(BEN);
  // A ringing call comes before the chosen one in shownCall, though the route still names the
  // first call.
  expect(screen.renderedCall!.jid).toBe(BEN);
  await end(session, screen);
  expect(stack()).toMatch(/ Call$/);
  expect(screen.renderedCall).toBe(call);
  // With no other call to give way to, the ended one stays until the user closes it.
  call.end();
  expect(screen.renderedCall).toBe(call);
});

test('race: no error tells of a caller who gives up while the user sends them to voicemail', async () => {
  const session = ring(ANN);
  const screen = show();
  // The call ends before the request is refused, so hasEnded is already true when ask() catches
  // the error and marks it as handled.
  service.redirect.mockImplementationOnce(async () => {
    raise('jingle:terminated', session);
    throw { message: 'There is no such call.' };
  });
  await screen.sendCallToVoicemail();
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(dialogs.alert).not.toHaveBeenCalled();
  // The counterpart: here the call still rings when the service refuses, so the user must be told.
  // Without it the first half would also pass if no error were ever shown.
  service.redirect.mockRejectedValueOnce({ message: 'Out of order' });
  ring(BEN);
  await show().sendCallToVoicemail();
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(dialogs.alert).toHaveBeenCalledTimes(1);
});

test('feedback that the user is giving is kept while another call rings', async () => {
  const call = await place({ jid: ANN });
  raise('jingle:accepted', outgoing[0]!);
  navigation.dispatch(navigateAction('Call', { callId: call.id }));
  const screen = show();
  call.end();
  // feedbackOn() keeps one model for each call; toBe below checks that it is the same object and
  // not a new one with the answers lost.
  const feedback = screen.feedbackOn(call);
  const session = ring(BEN);
  expect(screen.renderedCall!.jid).toBe(BEN);
  raise('jingle:terminated', session);
  await aMoment();
  expect(screen.renderedCall).toBe(call);
  expect(screen.feedbackOn(call)).toBe(feedback);

  // The next one is answered.
  const option = { option_number: '1', option_type: 'boolean', option_value: 'Echo' } as const;
  // Loaded options are what lets shownCall return to this call once another has been chosen and
  // closed.
  service.getFeedbackQuestions.mockResolvedValueOnce({ list: [option], optionsetversion: '1' });
  await feedback.loadFeedbackOptions();
  raise('jingle:incoming', sessionWith(BEN, 'again'));
  screen.answerCall();
  await settle();
  screen.endCall();
  screen.feedbackOn(screen.renderedCall!);
  // Deletes the ended second call from the store. The first is then found as the interrupted one,
  // so navigateBack() stops there and the screen stays open; the next navigateBack() deletes that
  // call too and leaves.
  screen.navigateBack();
  expect(screen.renderedCall).toBe(call);
  expect(screen.feedbackOn(call)).toBe(feedback);
  screen.navigateBack();
  expect(stack()).toBe('Conversations Conversation');
});

test('a call that the user’s other device has put on hold can be resumed on its screen', async () => {
  const call = await place({ jid: ANN });
  raise('jingle:accepted', outgoing[0]!);
  navigation.dispatch(navigateAction('Call', { callId: call.id }));
  const screen = show();
  // The hold arrives as an event of the service, with no request from this screen.
  raise('kv:call:call-held', { call_id: call.id, status: 'success' });
  expect(call.isOnHold).toBe(true);
  screen.resumeCall();
  await settle();
  expect(store.activeCall).toBe(call);
});

test('a second call that fails says so over the running one', async () => {
  const addTextNotification = jest.fn();
  Object.assign(StoreAwareModel.stores, { notificationsStore: { addTextNotification } });
  const call = await place({ jid: ANN });
  raise('jingle:accepted', outgoing[0]!);
  navigation.dispatch(navigateAction('Call', { callId: call.id }));
  const screen = show();
  ring(BEN);
  // Answering puts the running call on hold first. As that is refused, the second call fails, and
  // giveWayTo() tells of it before it turns the screen to the running call.
  service.hold.mockRejectedValueOnce(new Error('not now'));
  screen.answerCall();
  await settle();
  expect(screen.renderedCall).toBe(call);
  expect(addTextNotification).toHaveBeenCalledWith('The call ended because of an error.');
});

test('of two ringing calls the second is shown next, on the same screen', async () => {
  const ann = ring(ANN);
  const screen = show();
  ring(BEN);
  expect(screen.renderedCall!.jid).toBe(ANN);
  // shownCall passes from one ringing call to the other without being empty in between, so the
  // screen has no cause to close.
  raise('jingle:terminated', ann);
  await aMoment();
  expect(stack()).toBe('Conversations Conversation Call');
  expect(screen.renderedCall!.jid).toBe(BEN);
});

// Each row gives the routes below the call, whether there was a talk, and the stack after closing.
// From the dial pad the stack is Conversations, CreateCall, DialPad, Call: after a talk
// closeOpener() runs twice and leaves Conversations, otherwise once and leaves CreateCall, too. A
// conversation is no opener and stays.
test.each<[string, RouteName[], boolean, string]>([
  ['a conversation', ['Conversation'], true, 'Conversations Conversation'],
  ['the dial pad, after a talk', ['CreateCall', 'DialPad'], true, 'Conversations'],
  ['the dial pad, without an answer', ['CreateCall', 'DialPad'], false, 'Conversations CreateCall'],
])('closing an ended call that was begun from %s', async (_, openers, wasConnected, expected) => {
  const isFromDialpad = openers.includes('DialPad');
  navigation.dispatch(
    resetAction(...(['Conversations', ...openers] as RouteName[]).map((name) => navigateAction(name))),
  );
  const call = store.initiateCall({ jid: ANN });
  navigation.dispatch(navigateAction('Call', { callId: call.id, isFromDialpad }));
  const screen = show();
  await settle();
  raise('jingle:accepted', outgoing[0]!);
  screen.endCall();
  expect([stack(), screen.renderedCall]).toEqual([expect.stringMatching(/ Call$/), call]);
  // The two rows with the dial pad differ in this alone: 1 for a talk, 0 for none.
  call.duration = Number(wasConnected);
  screen.navigateBack();
  expect(stack()).toBe(expected);
  expect(store.calls.size).toBe(0);
  // While the screen slides out.
  expect(screen.renderedCall).toBe(call);
});

test.each([false, true])(
  'a call that is not taken leads back to where the user was, also beside another (to be transferred: %s)',
  async (isToBeTransferred) => {
    // This call gets no screen of its own, so the running call must not keep the other one's
    // screen open.
    await place({ jid: BEN });
    raise('jingle:accepted', outgoing[0]!);
    const session = ring(ANN);
    const screen = show();
    if (isToBeTransferred) {
      screen.transferCall();
      // The transfer screen lies over the call screen and has to go as well, so its model must be
      // running.
      screens.push(new CallTransferScreenModel(new ScreenNavigation(navigation.getActiveRoute())).show());
    }
    raise('jingle:terminated', session);
    expect(stack()).toBe('Conversations Conversation');
  },
);

test('a call that rings during a transfer is shown after it', async () => {
  const call = await place({ jid: ANN });
  raise('jingle:accepted', outgoing[0]!);
  navigation.dispatch(navigateAction('Call', { callId: call.id }));
  const screen = show();
  screen.transferCall();
  const transfer = new CallTransferScreenModel(new ScreenNavigation(navigation.getActiveRoute()));
  screens.push(transfer.show());
  transfer.onTargetChanged(0, { destination: 'carl', name: 'Carl' });
  const session = ring(BEN);
  await transfer.transfer();
  // Call lies directly on Conversation and on top: the transfer screen is gone, and the ringing
  // call has not added a second call screen.
  expect(stack()).toMatch(/Conversation Call$/);
  expect(screen.renderedCall!.jid).toBe(BEN);
  raise('jingle:terminated', session);
  expect(screen.renderedCall).toBe(call);
});

test('while the user reads something else, a call ends below it, and one that is not taken leaves them there', async () => {
  const call = await place({ jid: ANN });
  raise('jingle:accepted', outgoing[0]!);
  navigation.dispatch(navigateAction('Call', { callId: call.id }));
  const screen = show();
  navigation.dispatch(navigateAction('ActiveCalls'));
  const session = ring(BEN);
  // The ringing call has opened a screen of its own above the list, which gets a second model
  // here.
  expect(show().renderedCall!.jid).toBe(BEN);
  raise('jingle:terminated', session);
  expect(stack()).toMatch(/ Call ActiveCalls$/);
  // An ended call stays in the store until navigateBack() deletes it, so the lower screen still
  // has it to show once the list is closed.
  call.end();
  navigation.dispatch(backAction(navigation.getActiveRoute().key));
  expect(screen.renderedCall).toBe(call);
  screen.navigateBack();
  expect(stack()).toBe('Conversations Conversation');
});

test('a call that came while the user was dialling leads back to the number', async () => {
  // DialPad is among the OPENERS and would be closed with the call screen, were the route of an
  // incoming call not marked with cameFromOutside.
  navigation.dispatch(navigateAction('DialPad'));
  ring(ANN);
  const screen = show();
  screen.answerCall();
  await settle();
  screen.endCall();
  screen.navigateBack();
  expect(stack()).toBe('Conversations Conversation DialPad');
});

test('the screen of a call that no longer exists closes itself', () => {
  navigation.dispatch(navigateAction('Call', { callId: 'over' }));
  // The reaction in onShown fires immediately, so the screen is closed before show() returns.
  show();
  expect(stack()).toBe('Conversations Conversation');
});

describe('the bar above the screens leads', () => {
  const call = async (jid: string) => {
    await place({ jid });
    raise('jingle:accepted', outgoing.at(-1)!);
  };
  // Gives the route that the bar has opened and whose call it shows; the list of calls has no
  // callId, hence undefined.
  const press = () => {
    CallUiManager.onActiveCallTopBarPress();
    const { params, routeName } = navigation.getActiveRoute();
    return [routeName, params?.callId && store.getCallById(params.callId)!.jid];
  };

  test('to the one call, also while it rings, and resumes it if it was held; and to the list of several', async () => {
    ring(ANN);
    // Going back from a call that has not ended closes just the screen; the call rings on.
    show().navigateBack();
    expect(navigation.shouldShowActiveCallTopBar).toBe(true);
    expect(press()).toEqual(['Call', ANN]);
    await store.answerCall(store.getCallByJid(ANN)!);
    // Drops the call screen, so that the bar has to open it again.
    navigation.dispatch(resetAction(navigateAction('Conversations')));
    await store.activeCall!.hold();
    expect(press()).toEqual(['Call', ANN]);
    await settle();
    expect(store.activeCall!.jid).toBe(ANN);
    // Before the service has answered.
    store.activeCall!.hold();
    expect(press()).toEqual(['Call', ANN]);
    await settle();
    expect(store.activeCall!.jid).toBe(ANN);
    // With a second call there is no single one to lead to.
    await call(BEN);
    expect(press()).toEqual(['ActiveCalls', undefined]);
  });
});
