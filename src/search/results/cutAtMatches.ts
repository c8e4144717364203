/** Splits the text at each match; every second piece is a match. */
export function cutAtMatches(text: string, wanted: string): string[] {
  const pattern = wanted.replace(/[.*+?^${}()|[\]\\/]/g, '\\$&');
  return pattern ? text.split(new RegExp(`(${pattern})`, 'giu')) : [text];
}
