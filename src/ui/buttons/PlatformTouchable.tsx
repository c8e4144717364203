import { cloneElement, memo, type ReactElement } from 'react';
import {
  type Insets,
  Platform,
  type StyleProp,
  StyleSheet,
  TouchableNativeFeedback,
  type TouchableNativeFeedbackProps,
  TouchableOpacity,
  type TouchableOpacityProps,
  View,
  type ViewStyle,
} from 'react-native';
import { intl } from '../../app/language/intl';
import { useTap } from '../taps/useTap';
import { texts } from '../texts';
import { useWork } from '../work/useWork';

export interface PlatformTouchableProps
  extends Omit<TouchableOpacityProps, 'hitSlop' | 'style'>,
    Pick<TouchableNativeFeedbackProps, 'background'> {
  /** A single view, which shows the feedback. */
  children: ReactElement<{ style?: StyleProp<ViewStyle> }>;
  hitSlop?: Insets;
  style?: StyleProp<ViewStyle>;
}

/** Whether a press shows a ripple. On other platforms the view fades. */
export function ripples(): boolean {
  return Platform.OS === 'android' && Number(Platform.Version) >= 21;
}

/**
 * Makes a view pressable, with the platform's own feedback. With a ripple no view is added, so the child needs the
 * style; a fading touchable takes a `style`.
 *
 * When `onPress` yields a promise, the view is dimmed until that settles, and takes no further press. What opens a
 * dialog or a picker, or shows its result at once, therefore yields nothing.
 */
export const PlatformTouchable = memo(({ background, children, ...given }: PlatformTouchableProps) => {
  const { isAtWork, press } = useWork(given.onPress);
  const taps = useTap({ onPress: press, onLongPress: given.onLongPress });
  const props = {
    ...given,
    ...taps,
    ...(taps.onLongPress && offerLongPress(taps.onLongPress)),
    ...(isAtWork && { 'aria-busy': true }),
  };
  // Whoever disables it meanwhile shows the work in another way.
  const dimmed = isAtWork && !given.disabled && styles.atWork;
  if (ripples()) {
    return (
      <TouchableNativeFeedback accessibilityRole="button" background={background} {...props}>
        {dimmed ? cloneElement(children, { style: [children.props.style, dimmed] }) : children}
      </TouchableNativeFeedback>
    );
  }
  return (
    <TouchableOpacity
      accessibilityRole="button"
      activeOpacity={0.5}
      {...(Platform.OS === 'web' && tabStop(props))}
      {...props}
      style={[props.style, dimmed]}
      {...keysOf(props)}
    >
      {props.hitSlop && Platform.OS === 'web' && <WiderTouchArea {...props.hitSlop} />}
      {children}
    </TouchableOpacity>
  );
});

/** A screen reader names it among the actions, and needs no long press. */
const offerLongPress = (onLongPress: unknown) => ({
  accessibilityActions: [{ name: 'longpress', label: intl.formatMessage(texts.options) }],
  onAccessibilityAction: onLongPress as () => void,
});

/** Without it, a closed dialog that gives the focus back would take the button out of the browser's tab order. */
const tabStop = ({ disabled }: TouchableOpacityProps) => ({
  tabIndex: disabled ? (-1 as const) : (0 as const),
});

/**
 * In the browser the touchable supports the space bar only for buttons, and has no key for a long press, for which the
 * menu key is used here.
 */
function keysOf({ accessibilityRole = 'button', disabled, onLongPress, onPress }: TouchableOpacityProps) {
  const needsSpaceBar = accessibilityRole !== 'button';
  if (Platform.OS !== 'web' || !(needsSpaceBar || onLongPress)) {
    return undefined;
  }
  return {
    onKeyDownCapture: (event: KeyboardEvent) => {
      const opensMenu = event.key === 'ContextMenu' || (event.key === 'F10' && event.shiftKey);
      const press = opensMenu ? onLongPress : needsSpaceBar && event.key === ' ' ? onPress : undefined;
      if (press && event.target === event.currentTarget) {
        event.preventDefault();
        if (!event.repeat && !disabled) {
          press(event as never);
        }
      }
    },
  };
}

/** The browser ignores `hitSlop`, but a child that exceeds the element counts as part of it. */
function WiderTouchArea({ top = 0, bottom = 0, left = 0, right = 0 }: Insets) {
  return <View style={{ position: 'absolute', top: -top, bottom: -bottom, left: -left, right: -right }} />;
}

/** The browser would take another quarter of a second for it. */
const atOnce = (Platform.OS === 'web' ? { transitionProperty: 'none' } : {}) as ViewStyle;

const styles = StyleSheet.create({ atWork: { opacity: 0.4, ...atOnce } });
