/*
 * Draws the translated guest label on a small grey background. It doesn't check who is a guest, so
 * callers draw it only for those who are.
 */
import { useIntl } from 'react-intl';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

/** Marks a member who is a guest of the team. */
export function GuestBadge({ style }: { style?: StyleProp<ViewStyle> }) {
  const { formatMessage } = useIntl();
  // The caller's style comes last and wins over the badge's own.
  return (
    <View style={[styles.badge, style]}>
      <Text style={styles.text}>{formatMessage(commonMessages.guestBadge)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  badge: { padding: 4, borderRadius: 3, backgroundColor: Palette.LightGrey },
  text: { ...Typography.UPPERCASE, fontSize: 10, color: Palette.DarkGrey },
});
