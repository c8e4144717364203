import { type ReactNode, useMemo, useState } from 'react';
import { Animated, PanResponder, Platform } from 'react-native';
import { useSafeAreaFrame } from 'react-native-safe-area-context';

/** A shorter movement is taken for a press. */
const SWIPE_BEGINS = 8;
/** Of the width; a quick flick needs less. */
const SWIPED_OUT = 0.35;
const FLICK_SPEED = 0.5;

interface SwipeableViewProps {
  /** `isSwiping`: to ignore the press that a browser reports at the end of a swipe. */
  children: (isSwiping: boolean) => ReactNode;
  onSwipedOut: () => void;
}

/** Can be pushed out of the screen, to the left or to the right. */
export function SwipeableView({ children, onSwipedOut }: SwipeableViewProps) {
  const { width } = useSafeAreaFrame();
  const [isSwiping, setIsSwiping] = useState(false);
  const [shift] = useState(() => new Animated.Value(0));

  const { panHandlers } = useMemo(() => {
    const useNativeDriver = Platform.OS !== 'web';
    const moveTo = (toValue: number) => Animated.timing(shift, { toValue, duration: 150, useNativeDriver });
    const comeBack = () => moveTo(0).start(() => setIsSwiping(false));
    return PanResponder.create({
      onMoveShouldSetPanResponderCapture: (_event, { dx, dy }) =>
        Math.abs(dx) > SWIPE_BEGINS && Math.abs(dx) > Math.abs(dy),
      onPanResponderGrant: () => setIsSwiping(true),
      onPanResponderMove: (_event, { dx }) => shift.setValue(dx),
      onPanResponderRelease: (_event, { dx, vx }) => {
        if (Math.abs(dx) > width * SWIPED_OUT || Math.abs(vx) > FLICK_SPEED) {
          moveTo(Math.sign(dx) * width).start(onSwipedOut);
        } else {
          comeBack();
        }
      },
      onPanResponderTerminate: comeBack,
    });
  }, [onSwipedOut, shift, width]);

  return (
    // What lies in its margins can be pressed.
    <Animated.View pointerEvents="box-none" style={{ transform: [{ translateX: shift }] }} {...panHandlers}>
      {children(isSwiping)}
    </Animated.View>
  );
}
