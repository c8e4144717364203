/*
 * Draws a header's back or close button in one of two forms. On iOS a text, if there is one,
 * becomes a touchable label; in the other cases an IconButton shows an arrow or a cross with a
 * translated accessibility label. Further touchable props are passed on to either form.
 */
import { useIntl } from 'react-intl';
import { Platform, type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { IconButton } from '../buttons/IconButton';
import { PlatformTouchable, type PlatformTouchableProps } from '../buttons/PlatformTouchable';
import { icon_arrow, icon_close } from '../images/icons';
import { texts } from '../texts';
import { Palette } from '../tokens/Palette';
import { TOUCH_SIZE } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';

/**
 * Three props of the touchable are held back: children and style are set here, and onPress is
 * declared anew as optional and without arguments.
 */
interface HeaderButtonProps extends Omit<PlatformTouchableProps, 'children' | 'onPress' | 'style'> {
  icon?: 'back' | 'close';
  /** Replaces the icon on the iPhone. */
  text?: string;
  /** Gives the text the style of the system's own headers. */
  nativeLook?: boolean;
  onPress?: () => void;
  shouldDisplayUnreadDot?: boolean;
  unreadDotContainerStyle?: StyleProp<ViewStyle>;
}

const doNothing = () => {};

/** The back or close button of a header. */
export function HeaderButton({
  icon = 'back',
  text = '',
  nativeLook = false,
  onPress = doNothing,
  shouldDisplayUnreadDot = false,
  unreadDotContainerStyle,
  ...touchable
}: HeaderButtonProps) {
  const { formatMessage } = useIntl();

  // An empty text, the default, leads to the icon on iOS too. With the text "Cancel", iOS shows
  // that word and Android shows the back arrow. The icon and unread dot props play no part in this
  // branch.
  if (text && Platform.OS === 'ios') {
    return (
      <PlatformTouchable {...touchable} onPress={onPress} style={styles.textHolder}>
        <Text style={nativeLook ? styles.nativeText : styles.text} numberOfLines={1}>
          {text}
        </Text>
      </PlatformTouchable>
    );
  }
  // The order of the props matters: the label stands before the spread, so an accessibilityLabel
  // from the caller replaces it, while those after the spread can't be replaced that way.
  return (
    <IconButton
      accessibilityLabel={formatMessage(icon === 'back' ? texts.back : commonMessages.close)}
      {...touchable}
      src={icon === 'back' ? icon_arrow : icon_close}
      onPress={onPress}
      style={styles.iconHolder}
      imageStyle={styles.icon}
      hasUnreadDot={shouldDisplayUnreadDot}
      unreadDotContainerStyle={unreadDotContainerStyle}
    />
  );
}

const nativeText: TextStyle = {
  fontFamily: 'System',
  fontSize: 17,
  fontWeight: '600',
  color: Palette.AzureRadiance,
  paddingHorizontal: 16,
};

/**
 * The text form has no icon to give it height, so minHeight keeps its press target at TOUCH_SIZE
 * or more.
 */
const styles = StyleSheet.create({
  iconHolder: { marginLeft: 6, marginTop: 3 },
  icon: { width: 24, height: 24, tintColor: Palette.DarkBlue },
  textHolder: { minHeight: TOUCH_SIZE, justifyContent: 'center' },
  text: { ...Typography.Regular1, color: Palette.Accent, paddingHorizontal: 8 },
  nativeText,
});
