import { useState } from 'react';
import { Palette } from '../tokens/Palette';

/** What stands behind the initials of those without a picture. */
export const RANDOM_COLORS = [
  Palette.LightPurple,
  Palette.Pink,
  Palette.Madang,
  Palette.Yellow,
  Palette.LightPurple,
] as const;

/** The same colour for the same number or text; any colour for nothing. */
export function getRandomColor(value?: string | number | null): string {
  const text = String(value ?? Math.floor(Math.random() * RANDOM_COLORS.length));
  const place = /^\d+$/.test(text) ? Number(text) : sumOfLetters(text);
  return RANDOM_COLORS[place % RANDOM_COLORS.length]!;
}

const sumOfLetters = (text: string) =>
  Array.from(text).reduce((sum, letter) => sum + letter.codePointAt(0)!, 0);

/** A colour that a redraw doesn't change, also where nothing is there to choose it by. */
export function useRandomColor(value?: string | null): string {
  const [anyColor] = useState(() => getRandomColor());
  return value ? getRandomColor(value) : anyColor;
}
