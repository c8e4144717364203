/*
 * Draws one touchable line of a radio-style list: a text cut to a single line and, when selected,
 * a check picture after it. The row keeps no state of its own. The caller passes `selected` and
 * answers `onPress`, so the mark moves only when the caller renders the row again with another
 * value.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_check } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { TOUCH_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';

interface PickerOptionRowProps {
  text: string;
  /**
   * Left out, it counts as false: the row is then announced as an unchecked radio button and shows
   * no picture.
   */
  selected?: boolean;
  onPress: () => void;
}

/** One of several values, of which one is chosen. */
export const PickerOptionRow = observer(({ text, selected = false, onPress }: PickerOptionRowProps) => (
  <PlatformTouchable accessibilityRole="radio" aria-checked={selected} onPress={onPress}>
    <View style={styles.row}>
      <Text style={styles.text} numberOfLines={1}>
        {text}
      </Text>
      {selected && <PictureView src={icon_check} style={styles.check} />}
    </View>
  </PlatformTouchable>
));

const styles = StyleSheet.create({
  row: { minHeight: TOUCH_SIZE + 4, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
  text: { ...Typography.Regular1, flex: 1, textAlign: 'left' },
  check: { width: 24, height: 24, marginLeft: 8, tintColor: Palette.Accent },
});
