/*
 * Takes one feedback model through loading, answering, a failed sending, a repeated one and one
 * overtaken by closing, against a mocked service.
 */
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ANN, service, startCalls } from '../../testing/steeredCalls';
import { Call } from '../call/Call';
import { CallFeedbackModel } from './CallFeedbackModel';

jest.mock('../../app/session/coreClient', () => require('../../testing/steeredCalls').coreClient);

const option = (option_number: string, option_type: 'boolean' | 'string') => ({
  option_number,
  option_type,
  option_value: `${option_type} ${option_number}`,
});

test('what the user has marked and typed is sent once, in the order of the questions', async () => {
  await startCalls();
  Object.assign(StoreAwareModel.stores.userStore, { id: 'me', language: 'eng' });
  const list = [
    option('3', 'boolean'),
    option('5', 'boolean'),
    option('7', 'boolean'),
    option('8', 'string'),
    option('9', 'string'),
  ];
  service.getFeedbackQuestions.mockResolvedValue({ list, optionsetversion: '2' });
  const leave = jest.fn();
  const feedback = new CallFeedbackModel(new Call({ id: 'c1', jid: ANN }), leave);
  // show() returns the function that closes the model again, which the last part of the test
  // needs.
  const close = feedback.show();
  await feedback.loadFeedbackOptions();
  const [three, five, seven, eight, nine] = list;
  // Marked as 7 and then 3 but expected as '3,7', since the order of the questions counts. Option
  // 5 is marked and unmarked, so it is left out. Of the texts, a single space is sent and an empty
  // one isn't.
  feedback.answer(seven!, true);
  feedback.answer(three!, true);
  feedback.answer(five!, true);
  feedback.answer(five!, false);
  feedback.answer(eight!, ' ');
  feedback.answer(nine!, '');
  // The answers stay with their questions.
  await feedback.loadFeedbackOptions();

  // Only the first sending fails. The callback isn't called then, and the answers are still there
  // for the second try.
  service.addFeedback.mockRejectedValueOnce(new Error('later'));
  await feedback.onSendFeedbackClick();
  expect(leave).not.toHaveBeenCalled();
  await feedback.onSendFeedbackClick();
  expect(leave).toHaveBeenCalledTimes(1);
  expect(service.addFeedback).toHaveBeenLastCalledWith(
    expect.objectContaining({
      user_id: 'me',
      call_identifier: 'c1',
      call_type: 'normal',
      call_timestamp: expect.stringMatching(/^\d{8}T\d\d:\d\d:\d\dZ$/),
      optionset_version: '2',
      selected_options: '3,7',
      values: [{ option_number: '8', option_value: ' ' }],
    }),
  );

  // Closed while the request is under way: the sending runs to its end, but the callback stays at
  // one call.
  const sending = feedback.onSendFeedbackClick();
  close();
  await sending;
  expect(leave).toHaveBeenCalledTimes(1);
});
