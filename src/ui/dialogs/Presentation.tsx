import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Animated, Easing, Modal, Platform, StyleSheet, useWindowDimensions, View } from 'react-native';
import { KeyboardSpacer } from '../screens/KeyboardSpacer';
import { Palette } from '../tokens/Palette';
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

/** Shows its content over the dimmed screen, and keeps it there until it has left again. */
export function Presentation({ visible, entry, name, children, onClose, onShow, onHide }: PresentationProps) {
  const { height } = useWindowDimensions();
  const [isThere, setIsThere] = useState(visible);
  const [progress] = useState(() => new Animated.Value(0));
  const calls = useRef({ onShow, onHide });
  calls.current = { onShow, onHide };

  if (visible && !isThere) {
    setIsThere(true);
  }
  useShownDialog(visible, onClose);

  const wasVisible = useRef(false);
  useEffect(() => {
    if (visible === wasVisible.current) {
      return;
    }
    wasVisible.current = visible;
    const move = Animated.timing(progress, {
      toValue: visible ? 1 : 0,
      duration: visible ? 250 : 200,
      easing: visible ? Easing.out(Easing.cubic) : Easing.in(Easing.cubic),
      useNativeDriver: Platform.OS !== 'web',
    });
    move.start(({ finished }) => {
      if (visible) {
        finished && calls.current.onShow();
      } else if (!wasVisible.current) {
        // Also when the movement was broken off, as by a screen that has come over this one.
        setIsThere(false);
      }
    });
  }, [visible, progress]);

  // Told only after this dialog was taken away: the iPhone shows no other before.
  const wasThere = useRef(isThere);
  useEffect(() => {
    if (wasThere.current && !isThere) {
      calls.current.onHide();
    }
    wasThere.current = isThere;
  }, [isThere]);

  if (!isThere) {
    return null;
  }
  const translateY = progress.interpolate({ inputRange: [0, 1], outputRange: [height, 0] });
  return (
    <Modal
      transparent
      visible={isThere}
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
}

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: `${Palette.Black}80` },
  content: { flex: 1 },
});
