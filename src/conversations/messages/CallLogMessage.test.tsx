/*
 * Draws `CallLogMessage` for the different kinds of call log and checks which controls each one
 * offers. It also follows a voice mail from a failed request for its file to the playing sound,
 * and the card's menu to the labels.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import type { CallLog } from '../../messaging/callLogs/CallLog';
import { actionSheet } from '../../platform/dialogs/__mocks__/actionSheet';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { openedSounds } from '../../platform/media/__mocks__/sound';
import { draw } from '../../testing/draw';
import { setStores } from '../../testing/stores';
import { CallLogMessage } from './CallLogMessage';

// The audio player inside the card watches this store for calls.
setStores({ callsStore: { isCallHere: false } });

/**
 * A duration of 185 seconds is shown as "3m 5s".
 */
const log = (fields: Partial<CallLog>) =>
  ({ callLogMainText: 'Call', callDuration: 185, ...fields }) as CallLog;

// A missed call that was recorded shows its duration and no "Call back", and an entry of none of
// these kinds draws nothing.
test.each<[Partial<CallLog>, string[]]>([
  [{ isDetailedCallLog: true, isMissedCall: true }, ['Call back']],
  [{ isDetailedCallLog: true }, ['3m 5s']],
  [{ isCallRecording: true, isMissedCall: true }, ['3m 5s', 'Play']],
  [{ isVoiceMail: true }, ['Call back', 'Play']],
  [{}, []],
])('an entry that is %j has %j', async (kind, expected) => {
  await draw(<CallLogMessage callLog={log(kind)} onCallBackClick={() => {}} />);
  expect(screen.queryAllByText('Call')).toHaveLength(expected.length > 0 ? 1 : 0);
  const controls = ['3m 5s', 'Call back', 'Play'];
  // The result follows the order of `controls`, not that on the screen, so the expected names must
  // be in that order too. "Play" is found by its label, as its button has only an icon.
  expect(controls.filter((name) => screen.queryByText(name) ?? screen.queryByLabelText(name))).toEqual(
    expected,
  );
});

test('a recording is loaded once the user wants to hear it', async () => {
  // Only the first request fails, so that the second press can succeed.
  const getCallFileUrl = jest.fn().mockRejectedValueOnce(new Error('Offline'));
  getCallFileUrl.mockResolvedValue({ url: 'https://files/voice' });
  await draw(<CallLogMessage callLog={log({ isVoiceMail: true, getCallFileUrl })} />);
  await fireEvent.press(screen.getByLabelText('Play'));
  // Gives the rejection time to reach the alert.
  await new Promise((resolve) => setTimeout(resolve));
  expect(dialogs.alert).toHaveBeenCalledWith('Error', 'Offline');
  await fireEvent.press(await screen.findByLabelText('Play'));
  // No third press is needed: the player starts as soon as it gets the address.
  await screen.findByLabelText('Pause');
  expect(openedSounds).toMatchObject([{ source: 'https://files/voice', isPlaying: true }]);
});

test('the card offers labels to users who can set them', async () => {
  const onShowLabels = jest.fn();
  await draw(<CallLogMessage callLog={log({ isDetailedCallLog: true })} onShowLabels={onShowLabels} />);
  await fireEvent.press(screen.getByText('Call'));
  const [{ options }, choose] = actionSheet.show.mock.lastCall!;
  expect(options).toMatchObject([{ text: 'Labels' }, { text: 'Cancel', cancel: true }]);
  // The menu answers with the index of the chosen option, and 0 is "Labels".
  choose(0);
  expect(onShowLabels).toHaveBeenCalledTimes(1);
});
