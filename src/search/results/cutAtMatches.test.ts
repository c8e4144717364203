/*
 * Checks the splitting with different case, adjacent matches, characters that are special in a
 * pattern, and empty input.
 */
import { cutAtMatches } from './cutAtMatches';

// Joined, the pieces give the text again. In "aaaa" the empty pieces keep both matches at odd
// places, 1 and 3.
test.each([
  ['Call me at Noon, noon sharp', 'noon', ['Call me at ', 'Noon', ', ', 'noon', ' sharp']],
  ['Hello World', 'xyz', ['Hello World']],
  ['aaaa', 'aa', ['', 'aa', '', 'aa', '']],
  ['a (b) [c] $1.50 - d/e', '(b) [c] $1.50 - d/', ['a ', '(b) [c] $1.50 - d/', 'e']],
  ['İstanbul at noon', 'NOON', ['İstanbul at ', 'noon', '']],
  ['', 'a', ['']],
  ['Hello', '', ['Hello']],
])('"%s" is split at each match of "%s"', (text, wanted, pieces) => {
  expect(cutAtMatches(text, wanted)).toEqual(pieces);
});
