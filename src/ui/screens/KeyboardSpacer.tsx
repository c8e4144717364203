import { useEffect, useState } from 'react';
import { Keyboard, type KeyboardEvent, Platform, View } from 'react-native';

/** Takes the room that the on-screen keyboard covers, so that what stands above it stays in sight. */
export function KeyboardSpacer() {
  const [height, setHeight] = useState(0);

  useEffect(() => {
    const follow = (event: KeyboardEvent, covered: number) => {
      Keyboard.scheduleLayoutAnimation(event);
      setHeight(covered);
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
