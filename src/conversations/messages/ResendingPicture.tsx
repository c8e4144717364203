import { StyleSheet, View } from 'react-native';
import { icon_progress_color } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';

/** Lies over a message while it is being sent again. */
export function ResendingPicture() {
  return (
    <View style={styles.place}>
      <PictureView src={icon_progress_color} style={styles.picture} />
    </View>
  );
}

const styles = StyleSheet.create({
  place: {
    ...StyleSheet.absoluteFill,
    pointerEvents: 'none',
    alignItems: 'center',
    justifyContent: 'center',
  },
  picture: { width: 26, height: 26 },
});
