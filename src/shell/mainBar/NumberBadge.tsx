/*
 * Draws a number in a small red pill that widens with its digits.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

/** A count, whole, however large it is. */
export function NumberBadge({ number, style }: { number: number; style?: StyleProp<ViewStyle> }) {
  // The font must not grow with the system's setting, since the badge's height is fixed at 16.
  return (
    <View style={[styles.badge, style]}>
      <Text style={styles.number} maxFontSizeMultiplier={1}>
        {number}
      </Text>
    </View>
  );
}

/**
 * The radius is half the height: a narrow number gives a circle of 16, a longer one a pill.
 */
const styles = StyleSheet.create({
  badge: {
    minWidth: 16,
    height: 16,
    paddingHorizontal: 4,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Palette.AlertRed,
  },
  number: { ...Typography.ExtraSmall3, lineHeight: 16, color: Palette.White },
});
