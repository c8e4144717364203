import type { ComponentRef } from 'react';
import { TextInput } from 'react-native';

/** The field in which the user is writing, if there is one. */
export function getFocusedField(): ComponentRef<typeof TextInput> | undefined {
  return (TextInput.State.currentlyFocusedInput() as ComponentRef<typeof TextInput> | null) ?? undefined;
}
