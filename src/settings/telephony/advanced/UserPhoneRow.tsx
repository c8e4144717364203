/*
 * Draws a phone, or a mere text, as a row with a phone icon. What is passed decides how it
 * behaves: a phone makes it touchable, `selectable` makes it a radio button, and with neither it
 * is plain content that can't be pressed.
 */
import { observer } from 'mobx-react-lite';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import type { UserPhone } from '../../../people/phones/UserPhone';
import { IconAvatar } from '../../../ui/avatars/IconAvatar';
import { PlatformTouchable } from '../../../ui/buttons/PlatformTouchable';
import { icon_check, icon_phone } from '../../../ui/images/icons';
import { PictureView } from '../../../ui/images/Picture';
import { Palette } from '../../../ui/tokens/Palette';
import { Typography } from '../../../ui/tokens/Typography';

interface UserPhoneRowProps {
  phone?: UserPhone;
  /** Shown when there is no phone. */
  text?: string;
  /** With a mark, the row is one of several choices. */
  selectable?: 'none' | 'single-marked';
  /**
   * Counts only together with 'single-marked'; otherwise no check is shown.
   */
  checked?: boolean;
  elementStyle?: StyleProp<ViewStyle>;
  /**
   * Receives undefined when a marked row without a phone is pressed.
   */
  onPress?: (phone: UserPhone | undefined) => void;
}

export const UserPhoneRow = observer(
  ({
    phone,
    text = '',
    selectable = 'none',
    checked = false,
    elementStyle,
    onPress = () => {},
  }: UserPhoneRowProps) => {
    // An IP phone goes by its `useragent`, and `||` passes over an empty one to reach the label.
    // Other phones show their number, and `text` steps in only when that is null or undefined.
    const name = phone?.isIpPhone ? phone.sipDetails?.useragent || phone.label : (phone?.number ?? text);
    const isMarked = selectable === 'single-marked';
    const row = (
      <View style={[styles.row, elementStyle]}>
        <IconAvatar
          src={icon_phone}
          size="small"
          randomColor={false}
          style={styles.disc}
          imageStyle={styles.phone}
        />
        <Text style={styles.text} numberOfLines={1}>
          {name}
        </Text>
        {isMarked && checked && <PictureView src={icon_check} style={styles.check} />}
      </View>
    );
    // A row with just a text, such as the user name on the advanced page, is returned bare and its
    // `onPress` is never called.
    return phone || isMarked ? (
      <PlatformTouchable
        onPress={() => onPress(phone)}
        {...(isMarked && { accessibilityRole: 'radio', 'aria-checked': checked })}
      >
        {row}
      </PlatformTouchable>
    ) : (
      row
    );
  },
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 64, paddingRight: 20 },
  disc: { backgroundColor: Palette.Madang },
  phone: { width: 24, height: 24, tintColor: Palette.White },
  text: { ...Typography.Regular1, color: Palette.DarkBlue, flex: 1, marginLeft: 16 },
  check: { width: 24, height: 24, marginLeft: 8, tintColor: Palette.Accent },
});
