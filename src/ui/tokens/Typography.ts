import { Platform } from 'react-native';
import { Palette } from './Palette';
import { FACES } from './typeface';

const { Regular, Medium, DemiBold } = FACES;

const style = (fontFamily: string, fontSize: number) => ({ fontFamily, fontSize, color: Palette.DarkBlue });

/**
 * Every text style of the app. Below the headings the name's stem is the size and its digit the weight: 1 medium, 2
 * regular, 3 demi-bold. For a variant, copy an entry and replace single fields.
 */
export const Typography = {
  HeadingMain: style(Regular, 40),
  Heading0: style(Medium, 32),
  Heading1: style(Regular, 28),
  Heading2: style(Medium, 18),
  Heading3: style(DemiBold, 17),
  Heading4: style(Medium, 24),
  Regular1: style(Medium, 17),
  Regular2: style(Regular, 17),
  Regular3: style(DemiBold, 17),
  Small1: style(Medium, 15),
  Small2: style(Regular, 15),
  Small3: style(DemiBold, 15),
  MediumSmall1: style(Medium, 14),
  MediumSmall2: style(Regular, 14),
  MediumSmall3: style(DemiBold, 14),
  ExtraSmall1: style(Medium, 11),
  ExtraSmall2: style(Regular, 11),
  ExtraSmall3: style(DemiBold, 11),
  /** For texts in capitals, which are too high in their line on the iPhone. */
  UPPERCASE: { ...style(DemiBold, 11), ...(Platform.OS === 'ios' && { paddingTop: 2 }) },
};
