import { defineMessages } from 'react-intl';

export const fileMessages = defineMessages({
  notKept: {
    id: 'conversation.file.notKept',
    defaultMessage: "The file can't be sent. Please check whether your device has run out of storage.",
  },
});
