import { crc32 } from 'node:zlib';
import type { Country, Language, Timezone } from 'core-client';
import { type CountryCode, getCountryCallingCode, isSupportedCountry } from 'libphonenumber-js/max';
import { countries, languages, shortCountryCode } from './codes.ts';

/** The locale of a three-letter language code, or undefined. */
function localeOf(language: string | undefined): string | undefined {
  const short = languages.find(([, long]) => long === language?.toLowerCase())?.[0];
  return short && Intl.DisplayNames.supportedLocalesOf([short])[0];
}

const regionNames = (locale: string) => new Intl.DisplayNames([locale], { type: 'region' });
const languageNames = (locale: string) => new Intl.DisplayNames([locale], { type: 'language' });

/** The language that most people of a country speak. */
function ownLocale(country: string): string {
  return new Intl.Locale(`und-${country}`).maximize().language;
}

const byName = (locale: string | undefined) => new Intl.Collator(locale).compare;

/** Names are in `language` (3 letters), or each in the country's own. */
export function countryList(language: string | undefined): Country[] {
  const locale = localeOf(language);
  const names = locale && regionNames(locale);
  return countries
    .filter(([short]) => isSupportedCountry(short))
    .map(([short, long]) => ({
      countryId: short,
      countryName: (names || regionNames(ownLocale(short))).of(short) ?? short,
      isocntryCode3Digit: long,
      isocntryCode2Digit: short,
      telCountryCode: getCountryCallingCode(short as CountryCode),
    }))
    .sort((one, other) => byName(locale)(one.countryName, other.countryName));
}

/** Names are in `language` (3 letters), or each in the language itself. */
export function languageList(language: string | undefined): Language[] {
  const locale = localeOf(language);
  const names = locale && languageNames(locale);
  return languages
    .map(([short, long]) => ({
      langId: short,
      langName: (names || languageNames(short)).of(short) ?? short,
      isolangCode2Digit: short,
      isolangCode3Digit: long,
      langFamily: '',
    }))
    .sort((one, other) => byName(locale)(one.langName, other.langName));
}

/** Minutes east of Greenwich. */
function offsetAt(zone: Intl.DateTimeFormat, time: Date): number {
  const name = zone.formatToParts(time).find(({ type }) => type === 'timeZoneName')!.value;
  const [, sign = '+', hours = '0', minutes = '0'] = /GMT(?:([+-])(\d+):(\d+))?/.exec(name)!;
  return (sign === '-' ? -1 : 1) * (Number(hours) * 60 + Number(minutes));
}

function offsetText(minutes: number): string {
  const size = Math.abs(minutes);
  return `${minutes < 0 ? '-' : '+'}${Math.floor(size / 60)}:${String(size % 60).padStart(2, '0')}`;
}

/** Made from the name, so that a zone's id doesn't change with the list. */
export const timezoneId = (zone: string): number => crc32(zone);

function timezone(zone: string, now: number): Timezone {
  const year = new Date(now).getUTCFullYear();
  const clock = new Intl.DateTimeFormat('en', { timeZone: zone, timeZoneName: 'longOffset' });
  // One of the two months is in summer time, in both hemispheres.
  const offsets = [0, 6].map((month) => offsetAt(clock, new Date(Date.UTC(year, month, 15))));
  return {
    gmt_offset: offsetText(Math.min(...offsets)),
    zone_id: String(timezoneId(zone)),
    zone_name: zone.replaceAll('_', ' '),
    daylight_saving_time: { gmt_offset: offsetText(Math.max(...offsets)) },
  };
}

export const timezoneList = (now: number): Timezone[] =>
  Intl.supportedValuesOf('timeZone').map((zone) => timezone(zone, now));

/** Of a country with several zones it is the service's own, as its developers are mostly there, or else the first. */
export function timezoneOf(country: string, now: number): Timezone | undefined {
  // Node 20 has no `getTimeZones` yet.
  const locale = new Intl.Locale(`und-${shortCountryCode(country) ?? 'ZZ'}`) as { timeZones?: string[] };
  const { timeZone: own } = new Intl.DateTimeFormat().resolvedOptions();
  const zones = locale.timeZones ?? [];
  const zone = zones.includes(own) ? own : zones[0];
  return zone ? timezone(zone, now) : undefined;
}
