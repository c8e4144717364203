import { observer } from 'mobx-react-lite';
import { type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { Animated, Easing, Modal, Platform, StyleSheet, useWindowDimensions, View } from 'react-native';
import { CoveredScreenContext } from '../screens/CoveredScreenContext';
import { KeyboardSpacer } from '../screens/KeyboardSpacer';
import { Palette } from '../tokens/Palette';
import { useDialogTurn } from './dialogTurns';
import { useShownDialog } from './shownDialogs';

interface PresentationProps {
  visible: boolean;
  /** A centred dialog fades in, a sheet slides up from the bottom edge. */
  entry: 'fade' | 'slide';
  /** What the dialog is about, for those who can't see it. */
  name?: string;
  children: ReactNode;
  /** Back, Escape, or a press beside the content. */
  onClose: () => void;
  onShow: () => void;
  onHide: () => void;
}

/**
 * Shows its content over the dimmed screen, and keeps it there until it has left again. A screen that is covered takes
 * its dialog along at once, since it isn't redrawn any more, and the phone would keep the dialog over the next screen.
 */
export const Presentation = observer((props: PresentationProps) => {
  const { visible, entry, name, children, onClose } = props;
  const { height } = useWindowDimensions();
  const isCovered = useContext(CoveredScreenContext);
  const [isThere, setIsThere] = useState(false);
  const [progress] = useState(() => new Animated.Value(0));
  const latest = useRef(props);
  latest.current = props;

  const mayCome = useDialogTurn(!isCovered && (visible || isThere));
  if (isThere ? isCovered : visible && mayCome) {
    setIsThere(!isThere);
  }
  useShownDialog(visible, onClose);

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
      easing: isShown ? Easing.out(Easing.cubic) : Easing.in(Easing.cubic),
      useNativeDriver: Platform.OS !== 'web',
    });
    move.start(({ finished }) => {
      if (isShown) {
        finished && latest.current.onShow();
      } else if (!wasShown.current) {
        // Also when the movement was broken off, as by a screen that has come over this one.
        setIsThere(false);
      }
    });
  }, [isShown, progress]);

  // Told only after this dialog was taken away: the next one may come only then.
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
      <Animated.View
        style={[styles.backdrop, { opacity: progress }]}
        onStartShouldSetResponder={() => true}
        onResponderRelease={onClose}
      />
      <Animated.View
        style={[styles.content, entry === 'fade' ? { opacity: progress } : { transform: [{ translateY }] }]}
        // The second tap of an eager finger comes while the dialog leaves.
        pointerEvents={visible ? 'box-none' : 'none'}
        accessibilityViewIsModal
        onAccessibilityEscape={onClose}
      >
        <View style={styles.content} pointerEvents="box-none">
          {children}
        </View>
        <KeyboardSpacer />
      </Animated.View>
    </Modal>
  );
});

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: `${Palette.Black}80` },
  content: { flex: 1 },
});
