/*
 * Draws a cross on a bordered disc and takes no presses itself, so whoever uses it wraps it in
 * something touchable and gives that a label.
 */
import { StyleSheet, View } from 'react-native';
import { icon_close_small } from '../images/icons';
import { PictureView } from '../images/Picture';
import { Palette } from '../tokens/Palette';

/** A small round icon for closing or removing something. */
export function ModalCloseIcon() {
  return (
    <View style={styles.disc}>
      <PictureView src={icon_close_small} style={styles.cross} />
    </View>
  );
}

/**
 * The radius is half of 22, which makes a circle.
 */
const styles = StyleSheet.create({
  disc: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 1,
    borderColor: Palette.White,
    backgroundColor: Palette.MidGrey,
    alignItems: 'center',
    justifyContent: 'center',
  },
  cross: { width: 9, height: 9, tintColor: Palette.DarkGrey },
});
