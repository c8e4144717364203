/** Searches ignore accents and case. */
const plain = (text: string) => text.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase();

/** Yields a function that tells whether all the words occur in its texts. */
export function matcher(words: string): (...texts: string[]) => boolean {
  const wanted = plain(words.trim());
  return (...texts) => wanted !== '' && plain(texts.join(' ')).includes(wanted);
}
