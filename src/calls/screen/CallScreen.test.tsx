/*
 * Draws the call screen over steered calls and taps it right after the other side has answered.
 * The layout changes from outgoing to talk at that moment, but both belong to the same running
 * stage, so "End" must work at once while the buttons that have just appeared must not.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { NavigationStore } from '../../shell/navigation/NavigationStore';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { draw, see } from '../../testing/draw';
import { ANN, outgoing, place, raise, startCalls } from '../../testing/steeredCalls';
import { CallScreen } from './CallScreen';

jest.mock('../../app/session/coreClient', () => require('../../testing/steeredCalls').coreClient);

test('"End" takes taps at once when the other one answers, and what has come with the answer doesn’t', async () => {
  const navigationStore = new NavigationStore();
  await startCalls({ navigationStore });
  const call = await place({ jid: ANN });
  navigationStore.dispatch(navigateAction('Call', { callId: call.id }));
  await draw(<CallScreen navigation={new ScreenNavigation(navigationStore.getActiveRoute())} />);
  await see();
  await act(async () => raise('jingle:accepted', outgoing.at(-1)!));
  await fireEvent.press(screen.getByText('Mute'));
  // The tap on "Mute" was ignored: a tap that counted would have turned the audio off.
  expect(call.useAudio).toBe(true);
  await fireEvent.press(screen.getByLabelText('End call'));
  expect(call.hasEnded).toBe(true);
});
