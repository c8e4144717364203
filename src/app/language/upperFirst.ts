/** The text with its first character, which may be an accented letter of two parts, made upper case. */
export function upperFirst(text: string): string {
  const [first = '', ...rest] = text;
  return first.toUpperCase() + rest.join('');
}
