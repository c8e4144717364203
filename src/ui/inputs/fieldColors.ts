import { Palette } from '../tokens/Palette';

/** The colours of all text fields. */
export const fieldColors = {
  placeholderTextColor: Palette.DarkGreyPlaceholder,
  selectionColor: Palette.DarkBlueHalfOpacity,
  cursorColor: Palette.DarkBlue,
  underlineColorAndroid: 'transparent',
} as const;
