import { Palette } from '../tokens/Palette';

/** The colours that every text field has in common. */
export const fieldColors = {
  placeholderTextColor: Palette.DarkGreyPlaceholder,
  selectionColor: Palette.DarkBlueHalfOpacity,
  cursorColor: Palette.DarkBlue,
  underlineColorAndroid: 'transparent',
} as const;
