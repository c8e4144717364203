/*
 * Checks that decimal references are decoded in one pass while named, hexadecimal and out-of-range
 * ones stay.
 */
import { decodeNumericEntities } from './decodeNumericEntities';

test.each([
  ['Get &#36;5 &amp; more &#x24;', 'Get $5 &amp; more &#x24;'],
  ['&#38;#65;', '&#65;'],
  ['&#128222;', '📞'],
  ['&#1114112;', '&#1114112;'],
])('"%s" is decoded as "%s"', (text, decoded) => {
  expect(decodeNumericEntities(text)).toBe(decoded);
});
