import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Palette } from '../tokens/Palette';

/** A red dot with a white ring, for controls that lead to something unread. */
export function UnreadDot({ style }: { style?: StyleProp<ViewStyle> }) {
  return (
    <View style={style}>
      <View style={styles.ring} />
      <View style={styles.dot} />
    </View>
  );
}

const styles = StyleSheet.create({
  ring: { width: 11, height: 11, borderRadius: 5.5, backgroundColor: Palette.White },
  dot: {
    position: 'absolute',
    top: 1.5,
    left: 1.5,
    width: 8,
    height: 8,
    borderRadius: 4,
    backgroundColor: Palette.AlertRed,
  },
});
