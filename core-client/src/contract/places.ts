import type { Id, OrOther } from './values.ts';

export interface Country {
  countryId: Id;
  countryName: string;
  isocntryCode3Digit: string;
  isocntryCode2Digit: string;
  /** Calling code without "+". */
  telCountryCode: string;
}

export interface Language {
  langId: Id;
  langName: string;
  isolangCode2Digit: string;
  isolangCode3Digit: string;
  langFamily: string;
}

export interface Timezone {
  /** Begins with whole hours. */
  gmt_offset: string;
  /** Digits. */
  zone_id: string;
  zone_name: string;
  daylight_saving_time: { gmt_offset: string };
}

export interface NumberLocation {
  /** 3 letters. */
  country_code: string;
  valid: boolean;
  formats?: { e164?: string; international: string };
}

/** Names come in the language asked for (3 letters); without one each country's or language's own name. */
export interface LocationService {
  getCountries(language?: OrOther<'unknown'>): Promise<Country[]>;
  getLanguages(language?: OrOther<'unknown'>): Promise<Language[]>;
  getTimezones(): Promise<Timezone[]>;
  /** `country_code`: 2 letters. */
  getUserLocation(): Promise<{ country_id: Id; country_code: string; ip_address: string }>;
  /** By position. `country`: the user's, 3 letters. */
  getPhoneNumbersLocation(numbers: string[], country: string): Promise<NumberLocation[]>;
}

export interface LanguageService {
  /** Codes have 2 letters. */
  getSupportedTranslationLanguages(): Promise<{ languages: { code: string }[] }>;
}
