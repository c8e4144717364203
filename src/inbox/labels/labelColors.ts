import { colorMessages } from './texts';

/** The colours of labels with their names. They are not part of the app's palette. */
export const colorsTranslationNameMap = {
  '#a5bcff': 'Blue',
  '#faf374': 'Yellow',
  '#ffcb44': 'Orange',
  '#81daff': 'Teal',
  '#cfa5ff': 'Purple',
  '#bdee71': 'Green',
  '#fd6fd4': 'Pink',
  '#626477': 'Grey',
  '#637aff': 'DarkBlue',
  '#ae9689': 'Brown',
} as const;

export type LabelColor = keyof typeof colorsTranslationNameMap;

export const colors = Object.keys(colorsTranslationNameMap) as LabelColor[];

export function getColorMessage(color: LabelColor) {
  return colorMessages[`color${colorsTranslationNameMap[color]}`];
}

/** Takes "#" and six hex digits: whether white text is easier to read on it than dark text. */
export function isLightColor(color: string): boolean {
  const [red = 0, green = 0, blue = 0] = (color.slice(1).match(/../g) ?? []).map((part) =>
    Number.parseInt(part, 16),
  );
  return 0.299 * red + 0.587 * green + 0.114 * blue > 150;
}
