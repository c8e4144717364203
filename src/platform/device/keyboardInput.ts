import type { ComponentRef } from 'react';
import { findNodeHandle, type TextInput } from 'react-native';
import { kalvoraNative } from '../../../modules/kalvora-native';

/**
 * To be called after the app itself has changed a field's text: Android's keyboard would otherwise go on with the
 * word that the user was typing before.
 */
export function resetKeyboardInput(field: ComponentRef<typeof TextInput> | null): void {
  const handle = kalvoraNative && findNodeHandle(field);
  if (handle) {
    kalvoraNative?.resetKeyboardInput(handle).catch(console.error);
  }
}
