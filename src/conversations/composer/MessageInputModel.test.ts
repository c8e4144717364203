/*
 * Tests the composer's model without drawing it: drafts, sending, the size limit for files, voice
 * messages and photos that arrive after a restart. The devices, the file system and the dialogs
 * are mocks. Models opened within one test share one store of drafts, so opening a conversation a
 * second time stands for coming back to it. `onChange` and `onFileSelected` play the screen that
 * owns the composer.
 */
import { observable, runInAction } from 'mobx';
import { MessageInputDataStore } from '../../messaging/drafts/MessageInputDataStore';
import { Person } from '../../people/team/Person';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { captureDevices } from '../../platform/media/__mocks__/captureDevices';
import { pickFile } from '../../platform/media/__mocks__/filePicker';
import { photoPicker } from '../../platform/media/__mocks__/photoPicker';
import { recorder, takeMicrophone } from '../../platform/media/__mocks__/recorder';
import { fileSizes, files } from '../../platform/storage/__mocks__/files';
import { setStores } from '../../testing/stores';
import { MAX_FILE_SIZE, MessageInputModel } from './MessageInputModel';

const ann = Object.assign(new Person(), { jid: 'ann@x', firstName: 'Ann' });
const onChange = jest.fn();
const onFileSelected = jest.fn();
/**
 * Observable, because the model reacts to the start of a call while it records. Unlike the drafts
 * it is not made anew for each test, so a test that starts a call has to end it.
 */
const callsStore = observable({ isCallHere: false });
let drafts: MessageInputDataStore;

/**
 * Each call makes a new model, but the draft comes from the shared store, as after leaving the
 * screen and returning.
 */
function open(jid = 'team@x'): MessageInputModel {
  const input = new MessageInputModel(jid);
  input.listener = { onChange, onFileSelected };
  return input;
}

beforeEach(() => {
  jest.clearAllMocks();
  fileSizes.clear();
  drafts = new MessageInputDataStore();
  const userStore = { throwIfOtherUser() {} };
  setStores({ callsStore, messageInputDataStore: drafts, userStore });
});

test('each conversation keeps its own draft', () => {
  const input = open();
  input.onTextChange('Ask @an');
  input.onPersonSelected(ann);
  input.onNoteClick();
  // Only the typing is reported. Choosing a person changes the text to "Ask Ann " without a call
  // of `onChange`, and so does the note button.
  expect(onChange.mock.calls).toEqual([['Ask @an']]);
  expect(open()).toMatchObject({ text: 'Ask Ann ', references: [{ uri: 'ann@x' }], noteActive: true });
  expect(open('other@x')).toMatchObject({ text: '', noteActive: false });

  // The screen goes on with the person's other conversation.
  input.setConversationJid('other@x');
  // The same model now writes to the other draft, and the first one keeps its text.
  input.onTextChange('Hello');
  expect([open().text, open('other@x').text]).toEqual(['Ask Ann ', 'Hello']);
});

test('race: a sent text doesn’t come back with letters that are typed before the field is empty', async () => {
  jest.useFakeTimers();
  const input = open();
  // Returns what the model has made of the text that the field reports.
  const type = (text: string) => {
    input.onTextChange(text);
    return input.text;
  };
  type('No');
  await input.send(async () => 'id');
  // The field still shows the sent "No" when the next letters come, so the model cuts it off:
  // "NoAr" becomes "Ar". "Are" doesn't begin with "No", so the field has been emptied and the text
  // counts as a whole.
  expect(['NoA', 'NoAr', 'Are'].map(type)).toEqual(['A', 'Ar', 'Are']);

  input.clearText();
  jest.runAllTimers();
  // This text begins with the "Are" that was just cleared. Once the timers have run, that is no
  // longer cut off; otherwise " you there?" would be left.
  expect(type('Are you there?')).toBe('Are you there?');
  // Other tests wait with a real `setTimeout` and would hang on fake timers.
  jest.useRealTimers();
});

test('sending empties only the text, and a failure puts it back before what was written since', async () => {
  const input = open();
  input.onTextChange('Hi');
  input.onSmsClick();
  // Not awaited yet, so that the checks in the callback see the model in the middle of sending.
  const sending = input.send(async ({ text }) => {
    expect(text).toBe('Hi');
    expect(input).toMatchObject({ text: '', canSend: false, smsActive: true });
    input.onTextChange('Are you there?');
    // A second message can't be sent meanwhile: the result is `undefined` instead of "other".
    expect(await input.send(async () => 'other')).toBeUndefined();
    throw new Error('No');
  });
  await expect(sending).rejects.toThrow('No');
  expect(input.text).toBe('Hi\nAre you there?');

  const error = new Error('No answer yet');
  // After `onKept` the text is not put back, although the error still reaches the caller.
  const late = input.send(async ({ onKept }) => {
    onKept?.();
    throw error;
  });
  await expect(late).rejects.toBe(error);
  expect(input.text).toBe('');
});

test('SMS can’t be switched off where there is no other channel', () => {
  const input = open();
  input.smsOnly = true;
  input.onSmsClick();
  expect(input.smsActive).toBe(true);
  input.smsOnly = false;
  // The press was ignored rather than remembered: the draft's own flag is still off.
  expect(input.smsActive).toBe(false);
});

test('a suggested answer is added to the text', () => {
  const input = open();
  input.appendText('Yes');
  input.appendText('please');
  expect(input.text).toBe('Yes please');
  // Added text is reported like typed text, each time as a whole.
  expect(onChange.mock.calls).toEqual([['Yes'], ['Yes please']]);
  // Spaces and line breaks alone can't be sent.
  input.onTextChange(' \n');
  expect(input.canSend).toBe(false);
});

// The columns are the size that the picker tells and the one found on the phone, which is asked
// only without the first. The limit itself is refused: 10,485,760 bytes are too many, 10,485,759
// are not. With neither size known, the file is passed on.
test.each([
  ['told by the picker', MAX_FILE_SIZE, undefined, false],
  ['just within the limit', MAX_FILE_SIZE - 1, undefined, true],
  ['read from the phone', undefined, MAX_FILE_SIZE, false],
  ['not to be found out', undefined, undefined, true],
])('a file is sent or refused by its size: %s', async (_, size, sizeOnPhone, isSent) => {
  if (sizeOnPhone) {
    fileSizes.set('file:///a', sizeOnPhone);
  }
  pickFile.mockResolvedValueOnce({ uri: 'file:///a', name: 'a.pdf', type: 'application/pdf', size });
  await open().onFileIconClick();
  // The alert is deferred, so it gets a turn of the timers before it is counted.
  await new Promise((resolve) => setTimeout(resolve));
  expect(onFileSelected.mock.calls).toEqual(isSent ? [['file:///a', 'a.pdf', 'application/pdf']] : []);
  expect(dialogs.alert).toHaveBeenCalledTimes(isSent ? 0 : 1);
});

test('a voice message is sent, or deleted when it is cancelled or left', async () => {
  jest.useFakeTimers();
  const input = open();
  const leave = input.show();
  await input.onRecordVoiceClick();
  // The fake timers move the clock along with the interval, and the model computes the time from
  // the clock: 75,000 ms are shown as 75.
  jest.advanceTimersByTime(75_000);
  expect(input).toMatchObject({ recordVoiceActive: true, recordVoiceTime: 75 });
  await input.onRecordVoiceSendClick();
  expect(input.recordVoiceActive).toBe(false);
  expect(onFileSelected).toHaveBeenCalledWith(
    expect.stringMatching(/voice_\d+\.mp4$/),
    expect.stringMatching(/^voice_\d+\.mp4$/),
    'audio/mp4',
  );

  await input.onRecordVoiceClick();
  await input.onRecordVoiceCancelClick();
  await input.onRecordVoiceClick();
  // Leaving cancels the recording without a promise to wait for, so the next line runs what is
  // still pending.
  leave();
  await jest.runAllTimersAsync();
  // One file was removed by the cancel button and one by leaving. The sent one was not removed.
  expect(files.remove).toHaveBeenCalledTimes(2);
  expect(onFileSelected).toHaveBeenCalledTimes(1);
  // Three recordings, three names: no recording overwrites the file of an earlier one.
  expect(new Set(recorder.start.mock.calls.map(([name]) => name)).size).toBe(3);
  jest.useRealTimers();
});

test('the composer stays unchanged when the microphone can’t be used', async () => {
  const input = open();
  input.onTextChange('Hi');
  captureDevices.request.mockResolvedValueOnce('denied');
  await input.onRecordVoiceClick();
  expect(recorder.start).not.toHaveBeenCalled();

  // The bar is opened before the microphone answers, so a failed start has to close it again.
  recorder.start.mockRejectedValueOnce(new Error('No microphone'));
  await input.onRecordVoiceClick();
  await new Promise((resolve) => setTimeout(resolve));
  expect(input).toMatchObject({ text: 'Hi', recordVoiceActive: false });
  expect(dialogs.alert).toHaveBeenCalledWith('Error', expect.stringContaining('could not be recorded'));
});

test('a photo that was taken while the system ended the app is sent in the conversation it was taken for', async () => {
  // The picking is never reported as ended, as when the system ends the app with the camera open.
  // The mark stays in the draft of this conversation, so the other one doesn't ask for the photo.
  open().onPhotoPicking(true);
  photoPicker.getLostPhoto.mockResolvedValueOnce({ uri: 'file:///1', name: '', type: 'image/jpeg' });
  open('other@x').show();
  expect(photoPicker.getLostPhoto).not.toHaveBeenCalled();
  open().show();
  await new Promise((resolve) => setTimeout(resolve));
  expect(onFileSelected.mock.calls).toEqual([['file:///1', 'camera_picture', 'image/jpeg']]);
  // The mark was removed before the photo was asked for, so showing the conversation again doesn't
  // fetch it twice.
  open().show();
  expect(photoPicker.getLostPhoto).toHaveBeenCalledTimes(1);
});

/**
 * The action lets the model's reaction run as soon as the change is complete, so the tests can
 * check the result on the next line.
 */
const setCall = (isCallHere: boolean) => runInAction(() => Object.assign(callsStore, { isCallHere }));

test.each([
  ['a call', () => setCall(true)],
  ['another app that takes the microphone', takeMicrophone],
])('%s ends a recording, which says so and can be sent afterwards', async (_, interrupt) => {
  const input = open();
  const leave = input.show();
  await input.onRecordVoiceClick();
  interrupt();
  // The end of the call doesn't resume the recording: it stays interrupted, with its bar open.
  setCall(false);
  expect(recorder.stop).toHaveBeenCalledTimes(1);
  expect(input).toMatchObject({ recordVoiceActive: true, isRecordingInterrupted: true });
  await input.onRecordVoiceSendClick();
  // Sending uses the recording that was kept at the interruption; the recorder is not stopped a
  // second time.
  expect(recorder.stop).toHaveBeenCalledTimes(1);
  expect(onFileSelected).toHaveBeenCalledTimes(1);

  await input.onRecordVoiceClick();
  expect(input.isRecordingInterrupted).toBe(false);
  leave();
});

test('no recording starts during a call', async () => {
  const input = open();
  setCall(true);
  await input.onRecordVoiceClick();
  expect(input.recordVoiceActive).toBe(false);
  setCall(false);
});
