/*
 * Draws one pressable row for a sheet: an optional image, one or two lines of text, and a caret or
 * check mark at the right end. It keeps no state. The owner passes in what is checked and learns
 * of a press through `onPress`, so a new choice shows only when the owner draws the row again.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { icon_caret_down, icon_check } from '../images/icons';
import { PictureView } from '../images/Picture';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

interface BottomSheetOptionProps {
  text: string;
  subText?: string;
  image?: ReactNode;
  /** The option opens further ones. */
  expandable?: boolean;
  /**
   * Left undefined, the row is no radio button. `false` makes it an unchecked one without an icon,
   * and `true` adds the check mark.
   */
  checked?: boolean;
  onPress?: () => void;
}

const doNothing = () => {};

/** One row of a sheet of options. */
export function BottomSheetOption({
  text,
  subText = '',
  image,
  expandable = false,
  checked,
  onPress = doNothing,
}: BottomSheetOptionProps) {
  return (
    <PlatformTouchable
      onPress={onPress}
      {...(expandable && { 'aria-expanded': false })}
      {...(checked !== undefined && { accessibilityRole: 'radio', 'aria-checked': checked })}
    >
      <View style={styles.row}>
        {image}
        <View style={styles.texts}>
          <Text style={styles.text} numberOfLines={1}>
            {text}
          </Text>
          {subText !== '' && (
            <Text style={styles.subText} numberOfLines={1}>
              {subText}
            </Text>
          )}
        </View>
        {expandable && <PictureView src={icon_caret_down} style={styles.caret} />}
        {checked && <PictureView src={icon_check} style={styles.check} />}
      </View>
    </PlatformTouchable>
  );
}

/**
 * A text line of up to 24 fits the minimum height, as 12 + 24 + 12 = 48. Taller content, such as a
 * second line, makes the row grow.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    minHeight: 48,
    paddingHorizontal: 16,
    paddingVertical: 12,
  },
  texts: { flex: 1 },
  text: { ...Typography.Regular1, textAlign: 'left' },
  subText: { ...Typography.Small2, color: Palette.DarkGrey, textAlign: 'left' },
  caret: { width: 16, height: 16, tintColor: Palette.DarkBlue },
  check: { width: 16, height: 16, tintColor: Palette.Accent },
});
