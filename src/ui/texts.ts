import { defineMessages } from 'react-intl';

/** The labels of the kit's icon buttons, for screen readers. */
export const texts = defineMessages({
  back: { id: 'header.back', defaultMessage: 'Back' },
  clear: { id: 'csg.filters.clear', defaultMessage: 'Clear' },
  invalid: { id: 'password.form.invalidPassword', defaultMessage: 'Invalid' },
  video: { id: 'call.optionVideo', defaultMessage: 'Video' },
  mute: { id: 'call.optionMute', defaultMessage: 'Mute' },
  call: { id: 'actionsheet.actionSheetNewCallOption', defaultMessage: 'New call' },
});

export const errorViewTexts = defineMessages({
  text: {
    id: 'components.conversationError.text',
    defaultMessage: 'Something went wrong, its not you its us..',
  },
  button: { id: 'components.conversationError.button', defaultMessage: 'Go back' },
});
