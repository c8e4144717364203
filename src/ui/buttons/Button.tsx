/*
 * Draws a text button by merging three layers of looks: its own, the caller's and the disabled
 * one. The merged style goes on a view inside PlatformTouchable, which handles presses and
 * feedback, and that view holds either a spinner or the title with an optional icon. A floating
 * button gets one more view around it for the shadow.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { icon_progress, icon_progress_color } from '../images/icons';
import type { Picture } from '../images/Picture';
import { ProgressView } from '../images/ProgressView';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';
import { IconButton } from './IconButton';
import { PlatformTouchable } from './PlatformTouchable';
import { raised } from './raised';

interface ButtonProps {
  title?: string;
  /** Plain, filled for the screen's main action, or red for a destructive one. */
  componentStyle?: '' | 'success' | 'error';
  disabled?: boolean;
  /** The caller draws the disabled state itself. */
  handledDisabledStyle?: boolean;
  /** A spinner replaces the content, and presses are ignored. */
  loading?: boolean;
  loadingInColor?: boolean;
  onPress?: () => void;
  extendedHitSlop?: boolean;
  floating?: boolean;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  iconWithText?: boolean;
  iconSrc?: Picture;
  truncateText?: boolean;
  /** Where there is no room for the largest texts. */
  maxFontSizeMultiplier?: number;
  /** Makes it a tab, for screen readers: whether it is the one that is shown. */
  selected?: boolean;
}

const doNothing = () => {};
/**
 * With the default height of 56, this makes 72 to touch.
 */
const widerTouchArea = { top: 8, bottom: 8, left: 8, right: 8 };

export const Button = memo(
  ({
    title = '',
    componentStyle = '',
    disabled = false,
    handledDisabledStyle = false,
    loading = false,
    loadingInColor = false,
    onPress = doNothing,
    extendedHitSlop = false,
    floating = false,
    style,
    textStyle,
    iconWithText = false,
    iconSrc,
    truncateText = false,
    maxFontSizeMultiplier,
    selected,
  }: ButtonProps) => {
    // Concerns the looks only. The touchable is disabled either way, so a caller that draws this
    // state itself still gets no presses.
    const looksDisabled = disabled && !handledDisabledStyle;
    // Later entries win, so the disabled fill covers even a background from the caller's `style`.
    // A plain button has no fill of its own and keeps the caller's when disabled; only its label
    // changes.
    const looks: StyleProp<ViewStyle> = [
      styles.button,
      componentStyle && fills[componentStyle],
      floating && styles.floating,
      style,
      looksDisabled && componentStyle !== '' && styles.disabledFill,
    ];
    // A minimum height, since the user's font may be large.
    const { height: minHeight, ...look } = StyleSheet.flatten(looks) ?? {};
    // The disabled colour comes last, to win over `textStyle`. The icon takes its tint from this
    // merged result, so it follows the label in each state.
    const labelLooks: StyleProp<TextStyle> = [
      styles.label,
      textStyle,
      looksDisabled && (componentStyle ? styles.filledLabel : styles.disabledLabel),
    ];

    // The label is given explicitly because the spinner replaces the title, and the button would
    // otherwise lose its name while loading. The tab role is passed only when `selected` is
    // defined, since false also means a tab, one that isn't shown. It overrides the touchable's
    // default role of button.
    const button = (
      <PlatformTouchable
        disabled={disabled || loading}
        onPress={onPress}
        hitSlop={extendedHitSlop ? widerTouchArea : undefined}
        accessibilityLabel={title}
        aria-busy={loading}
        {...(selected !== undefined && { accessibilityRole: 'tab', 'aria-selected': selected })}
      >
        <View style={[look, { minHeight }]}>
          {loading ? (
            <ProgressView src={loadingInColor ? icon_progress_color : icon_progress} />
          ) : (
            <>
              {iconWithText && iconSrc && (
                <IconButton
                  src={iconSrc}
                  style={styles.iconHolder}
                  imageStyle={[styles.icon, { tintColor: StyleSheet.flatten(labelLooks)?.color }]}
                />
              )}
              <Text
                style={labelLooks}
                numberOfLines={truncateText ? 1 : undefined}
                maxFontSizeMultiplier={maxFontSizeMultiplier}
              >
                {title}
              </Text>
            </>
          )}
        </View>
      </PlatformTouchable>
    );
    // The holder has the same radius of 24 as the floating button, so the shadow follows its
    // outline. `style` applies to the view inside, not to the holder.
    return floating ? <View style={styles.floatingHolder}>{button}</View> : button;
  },
);

/**
 * The keys must match the non-empty values of `componentStyle`, which is used to look them up.
 */
const fills = {
  success: { backgroundColor: Palette.Accent },
  error: { backgroundColor: Palette.AlertRed },
};

const styles = StyleSheet.create({
  button: {
    height: 56,
    borderRadius: 3,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  floating: { borderRadius: 24 },
  floatingHolder: { borderRadius: 24, backgroundColor: Palette.White, elevation: 1, ...raised },
  disabledFill: { backgroundColor: Palette.DarkGreyPlaceholder },
  label: {
    ...Typography.Heading3,
    color: Palette.White,
    flexShrink: 1,
    minWidth: 0,
    paddingHorizontal: 8,
    paddingVertical: 8,
    textAlign: 'center',
  },
  filledLabel: { color: Palette.White },
  disabledLabel: { color: Palette.DarkGrey },
  iconHolder: { padding: 0 },
  icon: { width: 16, height: 16 },
});
