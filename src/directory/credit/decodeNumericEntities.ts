const LAST_CODE_POINT = 0x10ffff;

/** Decodes references such as "&#36;". The result is not decoded again. */
export function decodeNumericEntities(text: string): string {
  return text.replace(/&#(\d+);/g, (reference, number) =>
    Number(number) <= LAST_CODE_POINT ? String.fromCodePoint(Number(number)) : reference,
  );
}
