import InCallManager from 'react-native-incall-manager';
import { inCallAudio } from './inCallAudio';

jest.unmock('./inCallAudio');

jest.mock('expo-audio', () => ({ setAudioModeAsync: async () => {} }));
jest.mock('react-native-incall-manager', () => ({ __esModule: true, default: mockLibrary }));

/** As the library does, whose ringing ends the sound of a call. */
const mockLibrary = {
  isInCall: false,
  isRinging: false,
  start: () => void Object.assign(mockLibrary, { isInCall: true }),
  stop: () => void Object.assign(mockLibrary, { isInCall: false }),
  startRingtone: () => void Object.assign(mockLibrary, { isInCall: false, isRinging: true }),
  stopRingtone: () => void Object.assign(mockLibrary, { isRinging: false }),
};

test('a call keeps its sound while another one rings, which is heard afterwards', () => {
  inCallAudio.start('audio');
  inCallAudio.startRingtone();
  expect(InCallManager).toMatchObject({ isInCall: true, isRinging: false });
  inCallAudio.stop();
  expect(InCallManager).toMatchObject({ isInCall: false, isRinging: true });
  inCallAudio.start('audio');
  expect(InCallManager).toMatchObject({ isInCall: true, isRinging: false });
  inCallAudio.stopRingtone();
  inCallAudio.stop();
  expect(InCallManager).toMatchObject({ isInCall: false, isRinging: false });
});
