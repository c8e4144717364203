import type { TextInputProps } from 'react-native';

/** For text fields in which people go on typing after the return key. The browser's form knows only the older name. */
export const keepsFocusOnSubmit = { submitBehavior: 'submit', blurOnSubmit: false } as Pick<
  TextInputProps,
  'submitBehavior'
>;
