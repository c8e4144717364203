import { getDeviceLocale, getLanguageCode } from './deviceLocale';
import './pluralRules';

/** The UI texts of one language, by their ids. A text without an entry keeps its English default. */
export type TextCatalogue = Readonly<Record<string, string>>;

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
  private readonly catalogues: Readonly<Record<string, TextCatalogue>>;

  constructor(catalogues: Readonly<Record<string, TextCatalogue>>) {
    this.catalogues = catalogues;
  }

  get appLocale(): string | undefined {
    return getLanguageCode();
  }

  get appTranslations(): TextCatalogue | undefined {
    return this.catalogueOf(this.appLocale);
  }

  /** By whose rules numbers, dates and plurals are written: the device's, whatever language its user has chosen. */
  get locale(): string {
    return (this.appTranslations && this.appLocale) ?? 'en';
  }

  /** The texts to show to a user who has chosen a language, or none: then the device's own. */
  translations(rememberedLanguage?: string | null): TextCatalogue {
    return (
      this.catalogues[rememberedLanguage ?? ''] ??
      this.catalogueOf(getDeviceLocale()?.split(/[-_]/)[0]) ??
      this.catalogues.eng ??
      {}
    );
  }

  private catalogueOf(languageCode: string | undefined): TextCatalogue | undefined {
    return this.catalogues[languageCodeMap[languageCode ?? ''] ?? ''];
  }
}

/** A language that the app speaks has its catalogue here. English stands in the code, beside what shows it. */
export const i18n = new I18n({ eng: {} });
