import { Platform, View, type ViewProps } from 'react-native';

/**
 * In the browser a pressed button takes the focus from the text field; on phones it doesn't. Prevented only for text
 * fields: if another button kept the focus, the space bar would press it again.
 */
const leaveCursor =
  Platform.OS === 'web'
    ? {
        onMouseDown: (event: MouseEvent) => {
          if (document.activeElement?.matches('input, textarea, [contenteditable]')) {
            event.preventDefault();
          }
        },
      }
    : undefined;

/** Contains the buttons of a text field, which keeps the focus when one is pressed. */
export function FieldButtons(props: ViewProps) {
  return <View {...props} {...leaveCursor} />;
}
