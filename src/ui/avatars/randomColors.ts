import { useState } from 'react';
import { Palette } from '../tokens/Palette';

/** The backgrounds of initials. */
export const RANDOM_COLORS = [
  Palette.LightPurple,
  Palette.Pink,
  Palette.Madang,
  Palette.Yellow,
  Palette.LightPurple,
] as const;

/** The same number or text always has the same colour. Without one it is random. */
export function getRandomColor(value?: string | number | null): string {
  const text = String(value ?? Math.floor(Math.random() * RANDOM_COLORS.length));
  const place = /^\d+$/.test(text) ? Number(text) : sumOfLetters(text);
  return RANDOM_COLORS[place % RANDOM_COLORS.length]!;
}

const sumOfLetters = (text: string) =>
  Array.from(text).reduce((sum, letter) => sum + letter.codePointAt(0)!, 0);

/** The same, but without a value the random colour stays the same for the component. */
export function useRandomColor(value?: string | null): string {
  const [anyColor] = useState(() => getRandomColor());
  return value ? getRandomColor(value) : anyColor;
}
