import type { ComponentRef } from 'react';
import type { TextInput } from 'react-native';

export function getFocusedField(): ComponentRef<typeof TextInput> | undefined {
  const element = document.activeElement;
  // The browser's fields have the methods of the phone's.
  return element?.matches('input, textarea')
    ? (element as unknown as ComponentRef<typeof TextInput>)
    : undefined;
}
