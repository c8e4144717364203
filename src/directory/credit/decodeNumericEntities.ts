const LAST_CODE_POINT = 0x10ffff;

/** Puts the characters themselves in place of references such as "&#36;". What comes of them is not read again. */
export function decodeNumericEntities(text: string): string {
  return text.replace(/&#(\d+);/g, (reference, number) =>
    Number(number) <= LAST_CODE_POINT ? String.fromCodePoint(Number(number)) : reference,
  );
}
