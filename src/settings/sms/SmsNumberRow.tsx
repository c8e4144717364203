/*
 * Draws one phone number as a radio-style row: a phone icon, a label above the number, and a check
 * picture when the row is chosen. Label and number are each cut to one line. The row holds no
 * state, so the parent decides through `checked` which row carries the mark.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_check, icon_phone } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

interface SmsNumberRowProps {
  /**
   * When left out it becomes an empty text, so `trim` has a string to work on.
   */
  label?: string;
  number?: string;
  checked?: boolean;
  onPress: () => void;
}

/**
 * `memo` skips a render only while each prop is identical to the last one; a parent that creates
 * `onPress` inline causes the row to be drawn again.
 */
export const SmsNumberRow = memo(
  ({ label = '', number = '', checked = false, onPress }: SmsNumberRowProps) => (
    <PlatformTouchable accessibilityRole="radio" aria-checked={checked} onPress={onPress}>
      <View style={styles.row}>
        <IconAvatar
          src={icon_phone}
          size="small"
          randomColor={false}
          style={styles.disc}
          imageStyle={styles.phone}
        />
        <View style={styles.texts}>
          <Text style={styles.label} numberOfLines={1}>
            {label.trim()}
          </Text>
          <Text style={styles.number} numberOfLines={1}>
            {number}
          </Text>
        </View>
        {checked && <PictureView src={icon_check} style={styles.check} />}
      </View>
    </PlatformTouchable>
  ),
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 64, paddingHorizontal: 16 },
  disc: { backgroundColor: Palette.Pink },
  phone: { width: 20, height: 20, tintColor: Palette.White },
  texts: { flex: 1, marginHorizontal: 16 },
  label: { ...Typography.Regular1, color: Palette.DarkBlue },
  number: { ...Typography.Small2, color: Palette.DarkGrey },
  check: { width: 24, height: 24, tintColor: Palette.DarkBlue },
});
