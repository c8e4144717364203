/*
 * Titles of the three reference pickers, with the text used when a translation is lacking.
 */
import { defineMessages } from 'react-intl';

export const pickerMessages = defineMessages({
  country: { id: 'common.selectcountry.title', defaultMessage: 'Country' },
  language: { id: 'common.selectlanguage.title', defaultMessage: 'Language' },
  timezone: { id: 'common.selecttimezone.title', defaultMessage: 'Timezone' },
});
