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

/** Contains what can be pressed while somebody writes, such as the field's buttons: the field keeps the focus. */
export function BesideField(props: ViewProps) {
  return <View {...props} {...leaveCursor} />;
}
