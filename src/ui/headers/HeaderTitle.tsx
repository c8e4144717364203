/*
 * Draws the title in one of two forms: plain heading text or, on the iPhone with an `onPress`, a
 * pressable row with an optional unread dot and a caret. Both use the ref from `useScreenTitle`,
 * the style list `look` and the margins in `clearance`, which are worked out first. In the heading
 * these margins go on the text itself, in the row on the View around text, dot and caret.
 */
import { Platform, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { useScreenTitle } from '../focus/useScreenTitle';
import { icon_caret } from '../images/icons';
import { PictureView } from '../images/Picture';
import { Palette } from '../tokens/Palette';
import { TOUCH_SIZE } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';
import { headerSideWidth } from './headerSideWidth';

interface HeaderTitleProps {
  text?: string;
  /** On the iPhone the title can lead to details. */
  onPress?: () => void;
  hasUnreadDot?: boolean;
  hasHeaderLeft?: boolean;
  alwaysCenterText?: boolean;
  inScrollableContainer?: boolean;
  /**
   * The full width of what stands at that side. Up to `headerSideWidth()` it changes nothing.
   */
  headerLeftWidth?: number;
  headerRightWidth?: number;
}

/** The header's height is fixed, so the title grows only this much with the user's font size. */
const LARGEST_SCALE = 1.5;

/** The one-line title of a header, with room for the buttons at its sides. */
export function HeaderTitle({
  text = '',
  onPress,
  hasUnreadDot = false,
  hasHeaderLeft = false,
  alwaysCenterText = false,
  inScrollableContainer = false,
  headerLeftWidth = 0,
  headerRightWidth = 0,
}: HeaderTitleProps) {
  const isIOS = Platform.OS === 'ios';
  const title = useScreenTitle(text);
  const sideWidth = headerSideWidth();
  // A side that fits gets no key at all, not a 0: `clearance` comes after `look` in the heading's
  // style, and a 0 would wipe out its margin of 16 or 4. A wider side replaces that margin: 100 at
  // the left on Android gives 100 - 56 = 44, not 48.
  const clearance = {
    ...(headerLeftWidth > sideWidth && { marginLeft: headerLeftWidth - sideWidth }),
    ...(headerRightWidth > sideWidth && { marginRight: headerRightWidth - sideWidth }),
  };
  // The order matters, since later styles win: `inRow` brings the left margin back to 16 even
  // beside a button, where `besideButton` has just set 4.
  const look = [
    styles.title,
    isIOS ? styles.centred : styles.atLeft,
    hasHeaderLeft && !isIOS && styles.besideButton,
    alwaysCenterText && styles.centredText,
    inScrollableContainer && styles.inRow,
  ];

  // Elsewhere than on the iPhone, `onPress` and `hasUnreadDot` have no effect.
  if (!isIOS || !onPress) {
    const heading = (
      <Text
        ref={title}
        accessibilityRole="header"
        numberOfLines={1}
        maxFontSizeMultiplier={LARGEST_SCALE}
        style={[look, clearance]}
      >
        {text}
      </Text>
    );
    // The wrapper takes the free width of the header, so that the text is centred in that space.
    return alwaysCenterText ? <View style={styles.stretched}>{heading}</View> : heading;
  }
  return (
    <PlatformTouchable onPress={onPress} style={styles.touchArea}>
      <View style={[styles.row, clearance]}>
        <Text
          ref={title}
          numberOfLines={1}
          maxFontSizeMultiplier={LARGEST_SCALE}
          style={[look, styles.shrinking]}
        >
          {text}
        </Text>
        {hasUnreadDot && <View style={styles.unreadDot} />}
        <PictureView src={icon_caret} style={styles.caret} />
      </View>
    </PlatformTouchable>
  );
}

const atLeft: TextStyle = { fontWeight: '400', textAlign: 'left', marginLeft: 16 };
const centred: TextStyle = { fontWeight: '500', textAlign: 'center', marginLeft: 0 };

const styles = StyleSheet.create({
  title: { ...Typography.Heading2, marginRight: 0 },
  atLeft,
  centred,
  besideButton: { marginLeft: 4 },
  centredText: { textAlign: 'center', marginLeft: 0 },
  stretched: { flex: 1, alignSelf: 'stretch', justifyContent: 'center' },
  inRow: { marginLeft: 16, flexShrink: 1 },
  touchArea: { minHeight: TOUCH_SIZE, justifyContent: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  shrinking: { flexShrink: 1 },
  unreadDot: { width: 8, height: 8, borderRadius: 4, marginLeft: 4, backgroundColor: Palette.AlertRed },
  caret: { width: 16, height: 16, tintColor: Palette.DarkBlue },
});
