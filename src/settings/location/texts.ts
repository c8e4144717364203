/*
 * Texts for the location and language settings. Each id is the key for a translation, and
 * react-intl falls back to the default message when the locale has none.
 */
import { defineMessages } from 'react-intl';

export const locationMessages = defineMessages({
  title: { id: 'settings.location_and_language.title', defaultMessage: 'Location and language' },
  subtitle: {
    id: 'settings.location_and_language.subtitle',
    defaultMessage: 'Manage your time zone and preferred language.',
  },
  country: { id: 'settings.location_and_language.country', defaultMessage: 'Country' },
  language: { id: 'settings.location_and_language.language', defaultMessage: 'Language' },
  timezone: { id: 'settings.location_and_language.timezone', defaultMessage: 'Timezone' },
});
