import type { TextInputProps } from 'react-native';

/** For text fields that keep the focus after the return key. The browser's field only knows `blurOnSubmit`. */
export const keepsFocusOnSubmit = { submitBehavior: 'submit', blurOnSubmit: false } as Pick<
  TextInputProps,
  'submitBehavior'
>;
