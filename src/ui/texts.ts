/*
 * Declares messages for `react-intl`, which looks up a translation by `id` and falls back to
 * `defaultMessage` when it finds none. A renamed `id` therefore shows the default until the
 * translations have the new one, too.
 */
import { defineMessages } from 'react-intl';

/** What the kit's icons mean, for screen readers. */
export const texts = defineMessages({
  back: { id: 'header.back', defaultMessage: 'Back' },
  clear: { id: 'csg.filters.clear', defaultMessage: 'Clear' },
  invalid: { id: 'password.form.invalidPassword', defaultMessage: 'Invalid' },
  video: { id: 'call.optionVideo', defaultMessage: 'Video' },
  mute: { id: 'call.optionMute', defaultMessage: 'Mute' },
  available: { id: 'settings.optionStatusAvailable', defaultMessage: 'Available' },
  away: { id: 'settings.optionStatusAway', defaultMessage: 'Away' },
  options: { id: 'common.options', defaultMessage: 'Options' },
  call: { id: 'actionsheet.actionSheetNewCallOption', defaultMessage: 'New call' },
});

/**
 * `text` is the sentence that tells of the error, `button` the label of the way back.
 */
export const errorViewTexts = defineMessages({
  text: {
    id: 'components.conversationError.text',
    defaultMessage: 'Something went wrong, its not you its us..',
  },
  button: { id: 'components.conversationError.button', defaultMessage: 'Go back' },
});
