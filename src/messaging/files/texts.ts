/*
 * Defines the translatable notice for a file that could not be sent.
 */
import { defineMessages } from 'react-intl';

export const fileMessages = defineMessages({
  notKept: {
    id: 'conversation.file.notKept',
    defaultMessage:
      "The file can't be sent. There is no such file any more, or your device has run out of storage.",
  },
});
