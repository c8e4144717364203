import { defineMessages } from 'react-intl';

/** What the buttons without a text do, for those who can't see them. */
export const dialPadButtonNames = defineMessages({
  call: { id: 'createcall.callNumber', defaultMessage: 'Call' },
  delete: { id: 'common.delete', defaultMessage: 'Delete' },
  keypad: { id: 'dialPad.button.keypad', defaultMessage: 'Keypad' },
  settings: { id: 'settings.title', defaultMessage: 'Settings' },
});
