/** Accents and case don't matter to people who search. */
const plain = (text: string) => text.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase();

/** Whether the words stand anywhere in these texts, as typed. */
export function matcher(words: string): (...texts: string[]) => boolean {
  const wanted = plain(words.trim());
  return (...texts) => wanted !== '' && plain(texts.join(' ')).includes(wanted);
}
