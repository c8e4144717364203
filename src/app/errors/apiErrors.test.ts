/*
 * Covers which words of a failure reach the user, and when an alert appears. Texts meant for
 * developers give way to the caller's fallback; alerts wait for running animations.
 */
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { interactions } from '../../platform/lifecycle/interactions';
import { createCustomError, getApiErrorMessage, handleApiError } from './apiErrors';

beforeEach(() => {
  jest.useFakeTimers();
  dialogs.alert.mockClear();
});

afterEach(() => jest.useRealTimers());

// A detail decides alone: if it is empty of meaning, the fallback is shown without a look at the
// message. Errors of the language are told by their name, so the wording of a TypeError doesn't
// matter.
test.each([
  ['a text', 'No credit left', 'No credit left'],
  ['its detail before its message', { detail: 'Number taken', message: 'ERR_7' }, 'Number taken'],
  ['its message', { message: 'Number taken' }, 'Number taken'],
  ['no empty detail, nor the message beside it', { detail: 'unknown error', message: 'ERR_7' }, 'fallback'],
  ['no empty message', { message: 'UNDEFINED ERROR MESSAGE' }, 'fallback'],
  ['no time-out', { message: 'Promise timed out.' }, 'fallback'],
  [
    "no words of the phone's modules",
    new Error("Call to function 'File.copy' has been rejected."),
    'fallback',
  ],
  ['no words of the language itself', new TypeError('Failed to fetch'), 'fallback'],
  ['nothing of its own', undefined, 'fallback'],
])('a failure shows %s', (_, error, shown) => {
  expect(getApiErrorMessage(error, 'fallback')).toBe(shown);
});

test('a failure is shown after the running animation, unless it was handled or means a cancellation', () => {
  const end = interactions.begin();
  // The result only tells whether the work was cancelled, not whether an alert is shown.
  expect(handleApiError({ error: createCustomError({ cancelled: true }) })).toBe(true);
  expect(handleApiError({ error: { message: 'Too long' }, errorHandled: true })).toBe(false);
  expect(handleApiError({ error: { message: 'Too long' } })).toBe(false);
  jest.runAllTimers();
  expect(dialogs.alert).not.toHaveBeenCalled();

  end();
  // The end of the animation only starts a timer of 0 ms, so the timers must run once more.
  jest.runAllTimers();
  expect(dialogs.alert.mock.calls).toEqual([['Error', 'Too long']]);
});
