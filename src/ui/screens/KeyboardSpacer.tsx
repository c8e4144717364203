import { useEffect, useState } from 'react';
import { Keyboard, type KeyboardEvent, Platform, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

interface KeyboardSpacerProps {
  /** Not below a list that keeps its end in sight: it is told its height at once, and its view would get there later. */
  movesAlong?: boolean;
}

/**
 * Takes the room that the on-screen keyboard covers, so that what stands above it stays in sight. That keeps clear of
 * the home indicator or the system's buttons by itself, with and without the keyboard.
 */
export function KeyboardSpacer({ movesAlong = true }: KeyboardSpacerProps) {
  // A screen that opens while the user types isn't told of the keyboard that stays. The browser doesn't know its height.
  const [keyboardHeight, setKeyboardHeight] = useState(() => Keyboard.metrics?.()?.height ?? 0);
  const { bottom } = useSafeAreaInsets();
  // Android leaves the room of its buttons out.
  const height = Platform.OS === 'ios' ? Math.max(0, keyboardHeight - bottom) : keyboardHeight;

  useEffect(() => {
    const listeners = [
      Keyboard.addListener('keyboardDidShow', ({ endCoordinates }) =>
        setKeyboardHeight(endCoordinates.height),
      ),
      // Also of one that was on its way out already when this began.
      Keyboard.addListener('keyboardDidHide', () => setKeyboardHeight(0)),
    ];
    if (Platform.OS === 'ios') {
      // Only the iPhone tells beforehand, which lets the spacer move along with the keyboard.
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
