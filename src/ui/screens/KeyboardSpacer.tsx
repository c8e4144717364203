import { useEffect, useState } from 'react';
import { Keyboard, type KeyboardEvent, Platform, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

interface KeyboardSpacerProps {
  /**
   * Not below a list that sticks to its end: the list would know its new height at once, but its view reach it later.
   */
  movesAlong?: boolean;
}

/**
 * Has the height of the on-screen keyboard, so that the content above it stays visible. The content itself adds the
 * padding for the home indicator or the system's buttons, with and without the keyboard.
 */
export function KeyboardSpacer({ movesAlong = true }: KeyboardSpacerProps) {
  // A screen that opens while the keyboard is shown gets no event for it. The browser doesn't know the keyboard's
  // height.
  const [keyboardHeight, setKeyboardHeight] = useState(() => Keyboard.metrics?.()?.height ?? 0);
  const { bottom } = useSafeAreaInsets();
  // On Android the height doesn't include the system's buttons.
  const height = Platform.OS === 'ios' ? Math.max(0, keyboardHeight - bottom) : keyboardHeight;

  useEffect(() => {
    const listeners = [
      Keyboard.addListener('keyboardDidShow', ({ endCoordinates }) =>
        setKeyboardHeight(endCoordinates.height),
      ),
      // Also for a keyboard that was already closing when this was mounted.
      Keyboard.addListener('keyboardDidHide', () => setKeyboardHeight(0)),
    ];
    if (Platform.OS === 'ios') {
      // Only the iPhone has an event before the keyboard moves, so that the spacer can move with it.
      const follow = (event: KeyboardEvent, covered: number) => {
        if (movesAlong) {
          Keyboard.scheduleLayoutAnimation(event);
        }
        setKeyboardHeight(covered);
      };
      listeners.push(
        Keyboard.addListener('keyboardWillShow', (event) => follow(event, event.endCoordinates.height)),
        Keyboard.addListener('keyboardWillHide', (event) => follow(event, 0)),
      );
    }
    return () => {
      for (const listener of listeners) {
        listener.remove();
      }
    };
  }, [movesAlong]);

  return <View style={{ height }} />;
}
