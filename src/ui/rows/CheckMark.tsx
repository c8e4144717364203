/*
 * Draws a filled circle with a check icon, or an empty one with a border. It takes no presses
 * itself: the row around it handles them and passes `checked` in.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { icon_check } from '../images/icons';
import { PictureView } from '../images/Picture';
import { Palette } from '../tokens/Palette';

/** The round check mark of a selectable row. */
export const CheckMark = memo(({ checked = false }: { checked?: boolean }) => (
  <View style={[styles.mark, checked ? styles.checked : styles.unchecked]}>
    {checked && <PictureView src={icon_check} style={styles.check} />}
  </View>
));

/**
 * A radius of 12 is half of the 24 points, which makes the mark round.
 */
const styles = StyleSheet.create({
  mark: { width: 24, height: 24, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  unchecked: { borderWidth: 1, borderColor: Palette.DarkGrey, backgroundColor: Palette.White },
  checked: { backgroundColor: Palette.Accent },
  check: { width: 16, height: 16, tintColor: Palette.White },
});
