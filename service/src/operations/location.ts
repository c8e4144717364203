/*
 * Answers questions about places and languages: lists of countries, languages and time zones, the
 * caller's location, and the countries of phone numbers. Most of it needs no session; only the
 * list of translation languages does.
 */
import { parsePhoneNumberFromString } from 'libphonenumber-js/max';
import { longCountryCode, shortCountryCode } from '../places/codes.ts';
import { countryList, languageList, timezoneList } from '../places/places.ts';
import { translationLanguages } from '../places/translation.ts';
import { list, optional, text } from './arguments.ts';
import { forAnyone, forSession, type Handlers } from './operation.ts';

export const location: Handlers<'LocationService'> = {
  getCountries: forAnyone([optional(text)], (_request, language) => countryList(language)),

  getLanguages: forAnyone([optional(text)], (_request, language) => languageList(language)),

  getTimezones: forAnyone([], ({ site }) => timezoneList(site.now())),

  /** All clients are in the country of the service's settings. */
  getUserLocation: forAnyone([], ({ site, connection }) => ({
    country_id: site.settings.userCountry,
    country_code: site.settings.userCountry,
    ip_address: connection.ipAddress,
  })),

  getPhoneNumbersLocation: forAnyone([list(text), optional(text)], (_request, numbers, country) => {
    // The default country is used for numbers written without a country code. A missing country is
    // looked up as an empty string.
    const home = shortCountryCode(country ?? '');
    return numbers.map((number) => {
      // The cast only satisfies the library's type; the value can be another country's code.
      const parsed = parsePhoneNumberFromString(number, { defaultCountry: home as 'SE' | undefined });
      // An unreadable number still gets an entry, so that the answers stay in step with the
      // numbers given.
      if (!parsed) {
        return { country_code: '', valid: false };
      }
      // A number can be parsed and yet be invalid, so formats may come with valid set to false. An
      // undetermined country gives an empty code.
      return {
        country_code: longCountryCode(parsed.country ?? '') ?? '',
        valid: parsed.isValid(),
        formats: { e164: parsed.number, international: parsed.formatInternational() },
      };
    });
  }),
};

export const language: Handlers<'Language'> = {
  getSupportedTranslationLanguages: forSession([], () => ({
    languages: translationLanguages.map((code) => ({ code })),
  })),
};
