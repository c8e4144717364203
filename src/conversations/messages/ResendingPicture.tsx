import { StyleSheet, View } from 'react-native';
import { ProgressView } from '../../ui/images/ProgressView';

/** Lies over a message while it is being sent again. */
export function ResendingPicture() {
  return (
    <View style={styles.place}>
      <ProgressView />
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
});
