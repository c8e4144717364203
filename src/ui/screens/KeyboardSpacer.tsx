import { useEffect, useState } from 'react';
import { Keyboard, type KeyboardEvent, Platform, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/**
 * Takes the room that the on-screen keyboard covers, so that what stands above it stays in sight. That keeps clear of
 * the home indicator or the system's buttons by itself, with and without the keyboard.
 */
export function KeyboardSpacer() {
  const [keyboardHeight, setKeyboardHeight] = useState(0);
  const { bottom } = useSafeAreaInsets();
  // Android leaves the room of its buttons out.
  const height = Platform.OS === 'ios' ? Math.max(0, keyboardHeight - bottom) : keyboardHeight;

  useEffect(() => {
    const follow = (event: KeyboardEvent, covered: number) => {
      Keyboard.scheduleLayoutAnimation(event);
      setKeyboardHeight(covered);
    };
    // Only the iPhone tells beforehand, which lets the spacer move along with the keyboard.
    const [show, hide] =
      Platform.OS === 'ios'
        ? (['keyboardWillShow', 'keyboardWillHide'] as const)
        : (['keyboardDidShow', 'keyboardDidHide'] as const);
    const listeners = [
      Keyboard.addListener(show, (event) => follow(event, event.endCoordinates.height)),
      Keyboard.addListener(hide, (event) => follow(event, 0)),
    ];
    return () => {
      for (const listener of listeners) {
        listener.remove();
      }
    };
  }, []);

  return <View style={{ height }} />;
}
