import { createIntl, type IntlShape, ReactIntlErrorCode } from 'react-intl';
import { Text } from 'react-native';
import { i18n, languageCodeMap } from './i18n';
import { isolateNames } from './isolated';

/**
 * Formats the texts of a language, as two letters, by that language's plural rules, and numbers, prices and dates by
 * the rules of the device.
 */
export function createAppIntl(language: string): IntlShape {
  const intl = createIntl({
    locale: i18n.locale,
    messages: i18n.translations(languageCodeMap[language]),
    textComponent: Text,
    onError: reportTextError,
  });
  const { getPluralRules } = intl.formatters;
  intl.formatters.getPluralRules = (_device, options) => getPluralRules(language, options);
  return isolateNames(intl);
}

function reportTextError(error: { code: string }): void {
  // Texts that a language doesn't have yet are shown in English.
  if (error.code !== ReactIntlErrorCode.MISSING_TRANSLATION) {
    console.error(error);
  }
}
