import { observer } from 'mobx-react-lite';
import { type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { Animated, Easing, Modal, Platform, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useKeptPlace } from '../focus/useKeptPlace';
import { CoveredScreenContext } from '../screens/CoveredScreenContext';
import { KeyboardSpacer } from '../screens/KeyboardSpacer';
import { Appearing } from '../taps/Appearing';
import { useTap } from '../taps/useTap';
import { Palette } from '../tokens/Palette';
import { useDialogTurn } from './dialogTurns';
import { useShownDialog } from './shownDialogs';

interface PresentationProps {
  visible: boolean;
  /** A centred dialog fades in, a sheet slides up from the bottom edge. */
  entry: 'fade' | 'slide';
  /** The dialog's label for screen readers. */
  name?: string;
  isSystem: boolean;
  children: ReactNode;
  /** Called for "back", Escape, and a press beside the content. */
  onClose: () => void;
  onShow: () => void;
  onHide: () => void;
}

/**
 * Shows its content over the dimmed screen, until it has moved out again. The dialog of a covered screen is removed at
 * once: covered screens aren't redrawn, so the phone would keep the dialog above the next screen.
 */
export const Presentation = observer((props: PresentationProps) => {
  const { visible, entry, name, children, onClose } = props;
  const { height } = useWindowDimensions();
  const isCovered = useContext(CoveredScreenContext);
  const [isThere, setIsThere] = useState(false);
  const [progress] = useState(() => new Animated.Value(0));
  const latest = useRef(props);
  latest.current = props;

  const mayCome = useDialogTurn(!isCovered && (visible || isThere), props.isSystem);
  if (isThere ? isCovered : visible && mayCome) {
    setIsThere(!isThere);
  }
  useShownDialog(visible, onClose);
  useKeptPlace(isThere);

  const isShown = visible && isThere;
  const wasShown = useRef(false);
  useEffect(() => {
    if (isShown === wasShown.current) {
      return;
    }
    wasShown.current = isShown;
    const move = Animated.timing(progress, {
      toValue: isShown ? 1 : 0,
      duration: isShown ? 250 : 200,
      // Begins to move at once, so that a tap is seen to have been taken.
      easing: Easing.out(Easing.cubic),
      useNativeDriver: Platform.OS !== 'web',
    });
    move.start(({ finished }) => {
      if (isShown) {
        finished && latest.current.onShow();
      } else if (!wasShown.current) {
        // Also when the animation was interrupted, for example by another screen.
        setIsThere(false);
      }
    });
  }, [isShown, progress]);

  // Only after this dialog is unmounted, since the next one can't be shown before.
  const isOpen = visible || isThere;
  const wasOpen = useRef(isOpen);
  useEffect(() => {
    if (wasOpen.current && !isOpen) {
      latest.current.onHide();
    }
    wasOpen.current = isOpen;
  }, [isOpen]);

  if (!isThere) {
    return null;
  }
  const translateY = progress.interpolate({ inputRange: [0, 1], outputRange: [height, 0] });
  return (
    <Modal
      transparent
      visible
      onRequestClose={onClose}
      statusBarTranslucent
      navigationBarTranslucent
      aria-label={name}
    >
      <Appearing style={styles.whole}>
        <Backdrop opacity={progress} onPress={onClose} />
        <Animated.View
          style={[styles.whole, entry === 'fade' ? { opacity: progress } : { transform: [{ translateY }] }]}
          // Duplicate: ignores a second tap while the dialog moves out.
          pointerEvents={visible ? 'box-none' : 'none'}
          accessibilityViewIsModal
          onAccessibilityEscape={onClose}
        >
          <View style={styles.whole} pointerEvents="box-none">
            {children}
          </View>
          <KeyboardSpacer />
        </Animated.View>
      </Appearing>
    </Modal>
  );
});

/** The dimmed screen. It is no button for screen readers, which have the dialog's own. */
function Backdrop({ opacity, onPress }: { opacity: Animated.Value; onPress: () => void }) {
  return (
    <Animated.View
      style={[styles.backdrop, { opacity }]}
      onStartShouldSetResponder={() => true}
      onResponderRelease={useTap({ onPress }).onPress}
    />
  );
}

const styles = StyleSheet.create({
  whole: { flex: 1 },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: `${Palette.Black}80` },
});
