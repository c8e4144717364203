/*
 * Runs getMessageSelection through a table of taps. A selection is written as a list: empty for
 * none, one id when only `single` is set, two when `double` is set as well; positions beyond its
 * end read as undefined.
 */
import { getMessageSelection } from './messageSelection';

const [none, single, double] = [[], ['a'], ['a', 'a']] as const;

test.each([
  [none, 'a', false, single],
  [single, 'a', false, double],
  [double, 'a', false, none],
  [none, 'a', true, double],
  [single, 'b', false, ['b']],
  [double, 'b', false, ['b']],
  [double, 'b', true, ['b', 'b']],
])('with %j selected, a tap on %s, first in its group: %s, selects %j', (current, tapped, isFirst, next) => {
  const selection = getMessageSelection({
    selectedMessageId: tapped,
    isFirstMessageInGroup: isFirst,
    currentSingleSelected: current[0],
    currentDoubleSelected: current[1],
  });
  expect(selection).toEqual({ single: next[0], double: next[1] });
});
