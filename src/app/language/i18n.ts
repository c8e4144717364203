import { catalogues, type TextCatalogue } from '../../translations/catalogues';
import { getDeviceLocale, getLanguageCode } from './deviceLocale';
import './pluralRules';

/** Two-letter language codes, which devices use, and the three-letter ones of the service. */
export const languageCodeMap: Readonly<Record<string, string>> = {
  en: 'eng',
  pl: 'pol',
  sv: 'swe',
  pt: 'por',
  ru: 'rus',
  it: 'ita',
  el: 'ell',
  es: 'spa',
  de: 'deu',
  fr: 'fra',
  zh: 'zho',
};

/** Chooses the language in which the app speaks. */
export class I18n {
  private readonly catalogues: typeof catalogues;

  constructor(languages: typeof catalogues) {
    this.catalogues = languages;
  }

  get appLocale(): string | undefined {
    return getLanguageCode();
  }

  get appTranslations(): TextCatalogue | undefined {
    return this.catalogueOf(this.appLocale)?.();
  }

  /** By whose rules numbers, prices and dates are written: the device's, whatever language its user has chosen. */
  get locale(): string {
    return (this.catalogueOf(this.appLocale) && this.appLocale) ?? 'en';
  }

  /** The language, as two letters, in which to speak to a user who has chosen one, or none: then the device's own. */
  textLanguage(rememberedLanguage?: string | null): string {
    const chosen = Object.keys(languageCodeMap).find((code) => languageCodeMap[code] === rememberedLanguage);
    const device = getDeviceLocale()?.split(/[-_]/)[0];
    return [chosen, device].find((code) => this.catalogueOf(code)) ?? 'en';
  }

  translations(rememberedLanguage?: string | null): TextCatalogue {
    return this.catalogueOf(this.textLanguage(rememberedLanguage))?.() ?? {};
  }

  private catalogueOf(languageCode: string | undefined): (() => TextCatalogue) | undefined {
    return this.catalogues[languageCodeMap[languageCode ?? ''] ?? ''];
  }
}

export const i18n = new I18n(catalogues);
