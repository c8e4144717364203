/*
 * Draws an icon, with an optional badge and unread dot, as a plain view or, when there is an
 * `onPress`, as a button. The merged style is split into shape and place, because a raised button
 * on Android needs an outer view that carries the shadow and takes over the place. Where the rest
 * of the style goes depends on `ripples()`: to a view inside the touchable, or to the touchable
 * itself.
 */
import { memo } from 'react';
import {
  type ImageStyle,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableNativeFeedback,
  View,
  type ViewStyle,
} from 'react-native';
import { icon_progress, icon_progress_color } from '../images/icons';
import { type Picture, PictureView } from '../images/Picture';
import { ProgressView } from '../images/ProgressView';
import { Palette } from '../tokens/Palette';
import { EXTRA_LARGE_SIZE, LARGE_SIZE, SEMI_LARGE_SIZE, TOUCH_SIZE } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';
import { addTestId } from './addTestId';
import { PlatformTouchable, type PlatformTouchableProps, ripples } from './PlatformTouchable';
import { raised } from './raised';
import { UnreadDot } from './UnreadDot';

interface IconLook {
  src: Picture;
  disabled?: boolean;
  /** A spinner replaces the icon, and presses are ignored. */
  loading?: boolean;
  loadingInColor?: boolean;
  rounded?: boolean;
  roundedSize?: keyof typeof diameters;
  /** Gives a round button a shadow on Android. */
  elevated?: boolean;
  badgeNumber?: number;
  badgeStyle?: StyleProp<TextStyle>;
  hasUnreadDot?: boolean;
  unreadDotContainerStyle?: StyleProp<ViewStyle>;
  style?: StyleProp<ViewStyle>;
  imageStyle?: StyleProp<ImageStyle>;
  testIdentifier?: string;
}

/** An icon with `onPress` needs a label; without it, it is decorative. */
type IconAction =
  | { onPress: (() => void) | undefined; accessibilityLabel: string }
  | { onPress?: undefined; accessibilityLabel?: string };

/**
 * The component sets `children` and `background` itself, so callers can't pass them.
 */
type IconButtonProps = IconLook &
  IconAction &
  Omit<PlatformTouchableProps, keyof IconLook | keyof IconAction | 'children' | 'background'>;

/**
 * React Native counts padding as part of the width, so with the default padding of 10 a small
 * button leaves 40 - 20 = 20 for its icon.
 */
const diameters = {
  small: 40,
  medium: 64,
  semiLarge: SEMI_LARGE_SIZE,
  large: LARGE_SIZE,
  extraLarge: EXTRA_LARGE_SIZE,
};

export const IconButton = memo(
  ({
    src,
    onPress,
    disabled = false,
    loading = false,
    loadingInColor = false,
    rounded = false,
    roundedSize = 'medium',
    elevated = true,
    badgeNumber = 0,
    badgeStyle,
    hasUnreadDot = false,
    unreadDotContainerStyle,
    style,
    imageStyle,
    testIdentifier,
    ...touchable
  }: IconButtonProps) => {
    const diameter = diameters[roundedSize];
    const round = { width: diameter, height: diameter, borderRadius: diameter / 2 };
    const isRaised = ripples() && rounded && elevated;
    // `style` comes last, so a caller's width, height and radius replace those of `roundedSize`.
    // The minimum touch size is for pressable icons that aren't round; a decorative one stays as
    // small as its content.
    const looks: StyleProp<ViewStyle> = [
      styles.holder,
      onPress && !rounded && styles.touchArea,
      rounded && styles.rounded,
      rounded && round,
      style,
    ];
    // The place must be applied once. If a raised button kept it, `top: 10` would move the outer
    // view and then the button within it again.
    const { position, top, right, bottom, left, ...shape } = StyleSheet.flatten(looks) ?? {};
    const place = { position, top, right, bottom, left };
    const look = isRaised ? shape : [shape, place];
    // The spinner replaces only the icon; badge and dot stay. The comparison yields false for a
    // zero badge, where a bare 0 would be drawn as text outside a Text.
    const content = (
      <>
        {loading ? (
          <ProgressView src={loadingInColor ? icon_progress_color : icon_progress} />
        ) : (
          <PictureView src={src} style={disabled ? [imageStyle, styles.disabledImage] : imageStyle} />
        )}
        {badgeNumber > 0 && <Text style={[Typography.ExtraSmall3, badgeStyle]}>{badgeNumber}</Text>}
        {hasUnreadDot && <UnreadDot style={unreadDotContainerStyle} />}
      </>
    );
    const holder = <View style={look}>{content}</View>;

    // A rippling touchable adds no view, so its child has to carry the look; a fading one takes
    // the look itself and gets the bare content. The order of the spreads matters: callers can
    // replace `hitSlop` and `aria-busy`, a test id replaces the label, and nothing replaces
    // `disabled`, which also covers loading.
    const button = onPress ? (
      <PlatformTouchable
        background={TouchableNativeFeedback.Ripple?.(Palette.AndroidRipple, true)}
        hitSlop={rounded && diameter < TOUCH_SIZE ? slop((TOUCH_SIZE - diameter) / 2) : undefined}
        aria-busy={loading}
        {...touchable}
        {...(testIdentifier && addTestId(testIdentifier))}
        disabled={disabled || loading}
        onPress={onPress}
        style={look}
      >
        {ripples() ? holder : content}
      </PlatformTouchable>
    ) : (
      holder
    );

    if (!isRaised) {
      return button;
    }
    // Android only draws a shadow for a view with a background.
    const { backgroundColor, borderRadius } = shape;
    // The radius is copied along with the background, so that the shadow has the button's outline.
    return <View style={[styles.raisedHolder, place, { backgroundColor, borderRadius }]}>{button}</View>;
  },
);

const slop = (width: number) => ({ top: width, bottom: width, left: width, right: width });

const styles = StyleSheet.create({
  holder: { padding: 10 },
  touchArea: { minWidth: TOUCH_SIZE, minHeight: TOUCH_SIZE, alignItems: 'center', justifyContent: 'center' },
  rounded: { alignItems: 'center', justifyContent: 'center', ...raised },
  raisedHolder: { elevation: 6 },
  disabledImage: { tintColor: Palette.DarkGrey },
});
