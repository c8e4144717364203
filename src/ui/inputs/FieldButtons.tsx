import { Platform, View, type ViewProps } from 'react-native';

/**
 * In the browser a pressed button takes the cursor out of the field; phones leave it there. Only a field may keep it:
 * a button elsewhere would be pressed again by the space bar.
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

/** Holds the buttons that belong to a text field: whoever presses one can go on writing. */
export function FieldButtons(props: ViewProps) {
  return <View {...props} {...leaveCursor} />;
}
