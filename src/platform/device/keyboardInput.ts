import type { ComponentRef } from 'react';
import { findNodeHandle, type TextInput } from 'react-native';
import { kalvoraNative } from '../../../modules/kalvora-native';

/**
 * Call it after the app has changed a field's text itself: Android's keyboard would otherwise go on composing the word
 * that the user was typing.
 */
export function resetKeyboardInput(field: ComponentRef<typeof TextInput> | null): void {
  const handle = kalvoraNative && findNodeHandle(field);
  if (handle) {
    kalvoraNative?.resetKeyboardInput(handle).catch(console.error);
  }
}
