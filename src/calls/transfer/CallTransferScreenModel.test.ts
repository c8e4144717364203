/*
 * Runs the transfer model against a steered service and a real calls store. One call goes through
 * four attempts: from a tab without a choice, refused, accepted and repeated.
 */
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { ANN, BEN, outgoing, place, raise, service, settle, startCalls } from '../../testing/steeredCalls';
import type { CallsStore } from '../CallsStore';
import { CallTransferScreenModel } from './CallTransferScreenModel';

// Jest lifts this above the imports, so the factory has to require the helper itself.
jest.mock('../../app/session/coreClient', () => require('../../testing/steeredCalls').coreClient);

let store: CallsStore;

beforeEach(async () => {
  jest.clearAllMocks();
  store = await startCalls({ navigationStore: { isRouteInStack: () => true, updateStatusBarColor() {} } });
});

afterEach(() => store.endAllCalls());

test('a call goes once to the choice of the tab in view, and stays when the service refuses', async () => {
  const told = jest.fn();
  EventBus.on(appEventNames.CALL_TRANSFERRED, told);
  const { id: callId } = await place({ jid: ANN });
  raise('jingle:accepted', outgoing[0]!);
  const goBack = jest.fn();
  const params = { callId };
  const screen = new CallTransferScreenModel({ params, goBack } as unknown as ScreenNavigation);
  screen.onTargetChanged(0, { destination: BEN, name: 'Ben' });
  // Ben was chosen in tab 0, so with tab 1 in view there is no target and the service must not be
  // asked.
  screen.onTabChange(1);
  await screen.transfer();
  expect(service.transfer).not.toHaveBeenCalled();

  screen.onTabChange(0);
  // Refuses only the next transfer; the one after it succeeds.
  service.transfer.mockRejectedValueOnce(new Error('busy'));
  await screen.transfer();
  await settle();
  expect(dialogs.alert).toHaveBeenCalledTimes(1);
  expect(goBack).not.toHaveBeenCalled();
  expect(store.activeCall!.jid).toBe(ANN);

  await screen.transfer();
  // Leaves out the refused attempt, which is the first recorded call.
  expect(service.transfer.mock.calls.slice(1)).toEqual([[outgoing[0]!.sid, BEN]]);
  expect(told.mock.calls).toEqual([[{ destination: 'Ben' }]]);
  expect(goBack).toHaveBeenCalledTimes(1);

  await screen.transfer();
  // Two in all, the refused and the accepted one, so the last attempt added none.
  expect(service.transfer).toHaveBeenCalledTimes(2);
});
