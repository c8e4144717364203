/**
 * Reduces typed text to its digits or drops its whitespace; a missing text gives ''.
 */
type Text = string | null | undefined;

export function removeNonDigits(text: Text): string {
  return text?.replace(/[^0-9]/g, '') ?? '';
}

export function removeWhitespaces(text: Text): string {
  return text?.replace(/\s/g, '') ?? '';
}
