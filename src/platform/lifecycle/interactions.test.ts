/*
 * Checks that `runAfter` holds a callback back while animations run, and otherwise calls it at
 * once.
 */
import { interactions } from './interactions';

test('a callback waits until all animations have ended', () => {
  const step = jest.fn();
  const endFirst = interactions.begin();
  const endSecond = interactions.begin();
  interactions.runAfter(step);
  endFirst();
  // Ending the same animation twice counts once: the second one still runs.
  endFirst();
  expect(step).not.toHaveBeenCalled();
  endSecond();
  expect(step).toHaveBeenCalledTimes(1);
  interactions.runAfter(step);
  expect(step).toHaveBeenCalledTimes(2);
});
