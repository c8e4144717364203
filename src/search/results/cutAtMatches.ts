/** The text in pieces, as it was written; every second one is where the wanted text stands. */
export function cutAtMatches(text: string, wanted: string): string[] {
  const pattern = wanted.replace(/[.*+?^${}()|[\]\\/]/g, '\\$&');
  return pattern ? text.split(new RegExp(`(${pattern})`, 'giu')) : [text];
}
