import { Platform } from 'react-native';

/**
 * Puts the cursor behind the text of a field of several lines that gets the focus, where phones have it. The browser
 * would begin before the text. A click puts it where the user has pointed to, a moment later.
 */
export function beginAtEnd({ target }: { target: unknown }): void {
  if (Platform.OS === 'web') {
    const area = target as HTMLTextAreaElement;
    if (area.selectionEnd === 0) {
      area.setSelectionRange(area.value.length, area.value.length);
    }
  }
}
