/*
 * Shows the form's error in a strip that slides up, reads it out and hides the keyboard when an
 * error first appears. Whether it is shown follows from the `error` prop and from `closed`, which
 * remembers the props that were closed. The slide and the announcement both depend on that result,
 * while the keyboard depends on the error alone. The owner keeps the error; closing only hides it
 * here and calls `onClose`.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useIntl } from 'react-intl';
import { Animated, Keyboard, Platform, StyleSheet, Text, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { IconButton } from '../buttons/IconButton';
import { icon_close } from '../images/icons';
import { ScreenContainer } from '../screens/ScreenContainer';
import { useAnnouncement } from '../screens/useAnnouncement';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

export interface ValidationError {
  title?: string;
  body?: string;
}

interface ValidationPopupProps {
  error?: ValidationError | null;
  onClose?: () => void;
  /** Replaces the error's texts. */
  body?: ReactNode;
}

/**
 * How far down the strip starts. A strip higher than this would already show its top edge before
 * the slide.
 */
const hiddenBelow = 160;

/** The error message that slides up from the bottom of a form. */
export function ValidationPopup(props: ValidationPopupProps) {
  const { error, onClose, body } = props;
  const { formatMessage } = useIntl();
  // A closed error is shown again when the form is redrawn with new props and still has it.
  const [closed, setClosed] = useState<ValidationPopupProps>();
  // Compares the whole props object, not the error. React keeps that object when only this
  // component's state changes, and makes a new one when the form is redrawn, even with the same
  // error.
  const isShown = Boolean(error) && closed !== props;
  const hasTexts = Boolean(error?.title || error?.body);

  // Begins with the error of the first render, so an error that is there from the start doesn't
  // hide the keyboard. Nor does one that replaces another.
  const hadError = useRef(Boolean(error));
  useEffect(() => {
    if (!hadError.current && hasTexts) {
      Keyboard.dismiss();
    }
    hadError.current = Boolean(error);
  }, [error, hasTexts]);

  useAnnouncement(isShown ? [error?.title, error?.body].filter(Boolean).join(' ') : '');

  // An error present from the start stands in place at once, since the slide then runs from 0 to
  // 0.
  const [offset] = useState(() => new Animated.Value(isShown ? 0 : hiddenBelow));
  useEffect(() => {
    if (isShown) {
      const slide = Animated.timing(offset, {
        toValue: 0,
        duration: 250,
        useNativeDriver: Platform.OS !== 'web',
      });
      slide.start();
      // Runs on hiding and on unmounting, and puts the strip back down for the next slide. A new
      // text in a visible strip doesn't start a slide, as `isShown` stays true.
      return () => {
        slide.stop();
        offset.setValue(hiddenBelow);
      };
    }
  }, [isShown, offset]);

  // Has to come after all hooks, which must run in the same order in each render.
  if (!isShown) {
    return null;
  }
  return (
    <Animated.View style={[styles.strip, { transform: [{ translateY: offset }] }]}>
      <ScreenContainer style={styles.content} forceInset={{ bottom: 'always', top: 'never' }}>
        {body ?? (
          <Text style={styles.body}>
            {error?.title && (
              <>
                <Text style={styles.title}>{error.title}</Text>{' '}
              </>
            )}
            {error?.body}
          </Text>
        )}
      </ScreenContainer>
      {onClose && (
        <View style={styles.close}>
          <IconButton
            src={icon_close}
            imageStyle={styles.closeIcon}
            accessibilityLabel={formatMessage(commonMessages.close)}
            onPress={() => {
              // Hides the strip even if `onClose` changes nothing in the form.
              setClosed(props);
              onClose();
            }}
          />
        </View>
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  strip: {
    position: 'absolute',
    bottom: 0,
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: Palette.White,
    ...(Platform.OS === 'android'
      ? { borderTopWidth: 2, borderTopColor: Palette.MidGrey }
      : { boxShadow: '0px 0px 5px rgba(36, 35, 43, 0.2)' }),
  },
  content: { flex: 1, padding: 16, alignItems: 'flex-start', justifyContent: 'center' },
  title: { ...Typography.Small1, fontSize: 14, color: Palette.AlertRed },
  body: { ...Typography.Small2, fontSize: 14, color: Palette.DarkGrey },
  close: { paddingRight: 10 },
  closeIcon: { width: 16, height: 16 },
});
