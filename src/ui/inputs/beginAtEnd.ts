import { Platform } from 'react-native';

/**
 * Moves the cursor to the end of a multiline field that gets the focus, as phones do; the browser starts before the
 * text. After a click the cursor is where the user has clicked, since that happens a moment later.
 */
export function beginAtEnd({ target }: { target: unknown }): void {
  if (Platform.OS === 'web') {
    const area = target as HTMLTextAreaElement;
    if (area.selectionEnd === 0) {
      area.setSelectionRange(area.value.length, area.value.length);
    }
  }
}
