/*
 * Draws one selectable row for the caller ID screens, along with the small pictures that can stand
 * in it. The row keeps no state: the tick comes from comparing `value` with `chosen`, and a press
 * only reports `value`.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { CountryFlag } from '../../../ui/flags/CountryFlag';
import { type Picture, PictureView } from '../../../ui/images/Picture';
import { ListRow } from '../../../ui/rows/ListRow';
import { Palette } from '../../../ui/tokens/Palette';

interface ShownNumberRowProps {
  text: string;
  /** In the call settings. */
  value: string;
  /** The value that is set. */
  chosen: string | undefined;
  /**
   * Gets the `value` of the pressed row, even if that row is already ticked.
   */
  onChosen: (value: string) => void;
  image?: ReactNode;
}

/** One of the numbers that a call can show. */
export function ShownNumberRow({ text, value, chosen, onChosen, image }: ShownNumberRowProps) {
  return (
    <ListRow
      text={text}
      image={image}
      selectable="check"
      checked={value === chosen}
      onPress={() => void onChosen(value)}
    />
  );
}

/**
 * Takes an undefined country too, so callers can pass on what a number has without checking it
 * first.
 */
export const flagOf = (country: { shortCode?: string | null } | undefined) => (
  <CountryFlag country={country} style={styles.flag} />
);

export const pictureOf = (picture: Picture) => <PictureView src={picture} style={styles.picture} />;

/**
 * Flags and icons both take 24 + 16 = 40 points of width, which keeps the texts beside them in
 * line. A radius of 12, half of 24, makes the flag round.
 */
const styles = StyleSheet.create({
  flag: { width: 24, height: 24, borderRadius: 12, marginRight: 16 },
  picture: { width: 24, height: 24, marginRight: 16, tintColor: Palette.DarkBlue },
});
