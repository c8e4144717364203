/*
 * Checks how a refusal is classified, against a phone that has a limited number of questions left.
 * Microphone and camera share its state and its request function, so each case resets them.
 */
import { captureDevices } from './captureDevices';

jest.unmock('./captureDevices');

/** The user's answer to each question. iOS asks once, Android twice. */
const mockPhone = { answer: false, granted: false, questionsLeft: 0 };

const mockStatus = () => ({ granted: mockPhone.granted, canAskAgain: mockPhone.questionsLeft > 0 });
/**
 * Without questions left, the former answer stands and the user sees nothing.
 */
const mockRequest = jest.fn(async () => {
  if (mockPhone.questionsLeft > 0) {
    mockPhone.granted = mockPhone.answer;
    mockPhone.questionsLeft--;
  }
  return mockStatus();
});

jest.mock('expo-audio', () => ({
  getRecordingPermissionsAsync: async () => mockStatus(),
  requestRecordingPermissionsAsync: () => mockRequest(),
}));
jest.mock('expo-image-picker', () => ({
  getCameraPermissionsAsync: async () => mockStatus(),
  requestCameraPermissionsAsync: () => mockRequest(),
}));

test.each([
  ['microphone', 1],
  ['camera', 2],
] as const)(
  'a refused %s is told apart from one that can’t be asked for any more',
  async (device, questions) => {
    Object.assign(mockPhone, { answer: false, granted: false, questionsLeft: questions });
    // What counts is whether a question was left before asking. With two, the camera's requests
    // see 2, 1 and 0 left, which gives denied, denied and blocked.
    for (let question = 0; question < questions; question++) {
      expect(await captureDevices.request(device)).toBe('denied');
    }
    expect(await captureDevices.request(device)).toBe('blocked');

    // The user changes it in the system's settings.
    mockPhone.granted = true;
    // Forgets the requests above, so that the last check covers only the one after the change.
    mockRequest.mockClear();
    expect(await captureDevices.request(device)).toBe('granted');
    expect(mockRequest).not.toHaveBeenCalled();
  },
);
