/*
 * Draws a settings row from its props alone: texts and an image on the left, a control on the
 * right, and a subtext below. The row holds no state, so a press only calls `onPress`, and the new
 * value has to come back as `checked` or `rightText`. `Control` and `meaningOf` read the same
 * props, one for the eye and one for screen readers, and have to be changed together. A caption
 * from the context becomes the accessibility hint.
 */
import { createContext, memo, type ReactNode, useContext } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { icon_caret, icon_check } from '../images/icons';
import { PictureView } from '../images/Picture';
import { ProgressView } from '../images/ProgressView';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';
import { CheckMark } from './CheckMark';
import { SwitchMark } from './SwitchMark';

interface ListRowProps {
  text?: string;
  /** Shown when there is no `text`. */
  placeholderText?: string;
  subtext?: string;
  image?: ReactNode;
  /**
   * The row's current value, cut off after one line.
   */
  rightText?: string;
  /** Also called by the switch. */
  onPress?: () => void;
  /**
   * What a press does: open something (`single`), select this row alone (`check`), or in addition to others (`many`).
   */
  selectable?: 'none' | 'single' | 'check' | 'many';
  /**
   * Goes before `selectable`, both in what is drawn and in what screen readers say.
   */
  switchable?: boolean;
  /**
   * Has no effect with `none` and `single`, unless the row is `switchable`.
   */
  checked?: boolean;
  unreadDot?: boolean;
  /**
   * A spinner replaces the right text and the control. The touchable is told only of `disabled`,
   * so a loading row can still be pressed.
   */
  loading?: boolean;
  disabled?: boolean;
  underline?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** What stands above the row, which may show only its value. */
export const CaptionContext = createContext('');

/** A row for settings, options and selections. */
export const ListRow = memo((props: ListRowProps) => {
  // The defaults matter for the checks below: an undefined `rightText` would pass `!== ''` and
  // draw an empty text.
  const { text = '', placeholderText = '', subtext = '', rightText = '', image, onPress, style } = props;
  const { unreadDot = false, loading = false, disabled = false, underline = true } = props;
  const caption = useContext(CaptionContext);
  // Later styles win, so the colour of a disabled row replaces that of a placeholder.
  const textLook = [
    styles.text,
    rightText ? styles.beforeRightText : styles.alone,
    placeholderText !== '' && styles.placeholder,
    disabled && styles.disabled,
  ];

  const row = (
    <View style={[styles.row, underline && styles.underline, style]}>
      {unreadDot && <View style={styles.unreadDot} />}
      <View style={styles.line}>
        {image}
        {text ? (
          <Text style={textLook} numberOfLines={1}>
            {text}
          </Text>
        ) : (
          <Text style={textLook}>{placeholderText}</Text>
        )}
        {loading ? (
          <ProgressView style={styles.progress} />
        ) : (
          <>
            {rightText !== '' && (
              <Text style={styles.rightText} numberOfLines={1}>
                {rightText}
              </Text>
            )}
            <Control {...props} />
          </>
        )}
      </View>
      {subtext !== '' && <Text style={styles.subtext}>{subtext}</Text>}
    </View>
  );

  // A row without `onPress` is a plain view, with neither a role nor a hint.
  return onPress ? (
    <PlatformTouchable
      onPress={onPress}
      disabled={disabled}
      accessibilityHint={caption || undefined}
      {...meaningOf(props)}
    >
      {row}
    </PlatformTouchable>
  ) : (
    row
  );
});

/** The icon at the row's right end, which shows what a press does. */
function Control({
  onPress,
  selectable = 'single',
  switchable = false,
  checked = false,
  disabled = false,
}: ListRowProps) {
  if (switchable) {
    return <SwitchMark checked={checked} disabled={disabled} />;
  }
  // `single` is the default, so the handler decides here: a row that can't be pressed shows no
  // caret.
  if (selectable === 'single' && onPress) {
    return <PictureView src={icon_caret} style={[styles.caret, disabled && styles.disabledPicture]} />;
  }
  if (selectable === 'check' && checked) {
    return <PictureView src={icon_check} style={[styles.check, disabled && styles.disabledPicture]} />;
  }
  // An unchecked `check` row also ends here and shows nothing, while `many` shows its empty
  // circle.
  return selectable === 'many' ? <CheckMark checked={checked} /> : null;
}

/** The same for screen readers. */
function meaningOf({ selectable, switchable, checked = false }: ListRowProps) {
  // Each role matches the control: one of several is a radio button, any number of them are
  // checkboxes.
  if (switchable) {
    return { accessibilityRole: 'switch', 'aria-checked': checked } as const;
  }
  if (selectable === 'check') {
    return { accessibilityRole: 'radio', 'aria-checked': checked } as const;
  }
  // Rows that open something get no role or state from here.
  return selectable === 'many' ? ({ accessibilityRole: 'checkbox', 'aria-checked': checked } as const) : {};
}

/**
 * The unread dot reaches from 12 to 4 points left of the row (-12 + 8 = -4). It takes no room from
 * the text, but the surroundings have to leave that margin free.
 */
const styles = StyleSheet.create({
  row: { minHeight: 64, paddingRight: 20, paddingVertical: 12, justifyContent: 'center' },
  underline: { borderBottomWidth: 1, borderBottomColor: Palette.MidGrey },
  unreadDot: {
    position: 'absolute',
    left: -12,
    width: 8,
    height: 8,
    borderRadius: 4,
    backgroundColor: Palette.AlertRed,
  },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  text: { ...Typography.Regular1, fontSize: 16, paddingRight: 8, textAlign: 'left' },
  alone: { flex: 1 },
  // The value may be cut off, but not the setting's name.
  beforeRightText: { flexShrink: 0, maxWidth: '65%' },
  placeholder: { color: Palette.DarkGrey },
  disabled: { color: Palette.VeryLightGrey },
  rightText: {
    ...Typography.Small1,
    color: Palette.DarkGrey,
    flexShrink: 1,
    marginLeft: 'auto',
    marginRight: 18,
  },
  subtext: { ...Typography.Small1, color: Palette.DarkGrey, marginTop: 12 },
  progress: { width: 24, height: 24, marginHorizontal: 12 },
  caret: { width: 16, height: 16, tintColor: Palette.DarkGrey },
  check: { width: 24, height: 24, tintColor: Palette.Accent },
  disabledPicture: { tintColor: Palette.VeryLightGrey },
});
