import InCallManager from 'react-native-incall-manager';
import { inCallAudio } from './inCallAudio';

jest.unmock('./inCallAudio');

jest.mock('expo-audio', () => ({ setAudioModeAsync: async () => {} }));

jest.mock('react-native-incall-manager', () => {
  const now = { isInCall: false, isRinging: false };
  const change = (next: Partial<typeof now>) => () => void Object.assign(now, next);
  const library = {
    now,
    start: change({ isInCall: true }),
    stop: change({ isInCall: false }),
    // This ends the sound of a call.
    startRingtone: change({ isInCall: false, isRinging: true }),
    stopRingtone: change({ isRinging: false }),
  };
  return { __esModule: true, default: library };
});

test('a call keeps its sound while another one rings, which is heard afterwards', () => {
  const { now } = InCallManager as unknown as { now: object };
  inCallAudio.start('audio');
  inCallAudio.startRingtone();
  expect(now).toEqual({ isInCall: true, isRinging: false });
  inCallAudio.stop();
  expect(now).toEqual({ isInCall: false, isRinging: true });
  inCallAudio.start('audio');
  expect(now).toEqual({ isInCall: true, isRinging: false });
  inCallAudio.stopRingtone();
  inCallAudio.stop();
  expect(now).toEqual({ isInCall: false, isRinging: false });
});
