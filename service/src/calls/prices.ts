import { type CountryCode, getCountries, getCountryCallingCode } from 'libphonenumber-js/max';

/** Per minute, by calling code. All other countries are more expensive. */
const cheap: Record<string, number> = { 1: 0.012, 44: 0.015, 46: 0.014, 47: 0.018, 49: 0.016, 358: 0.021 };
const elsewhere = 0.095;

const callingCodes = new Set(getCountries().map((country) => getCountryCallingCode(country)));

/** `typed`: a number or its beginning, as dialled in the country `home`. */
export function priceOf(typed: string, home: CountryCode | undefined): number {
  const digits = typed.replace(/[^+\d]/g, '').replace(/^00/, '+');
  const isAbroad = digits.startsWith('+');
  const code = isAbroad
    ? [4, 3, 2, 1]
        .map((length) => digits.slice(1, 1 + length))
        .find((start) => callingCodes.has(start as never))
    : home && getCountryCallingCode(home);
  return cheap[code ?? ''] ?? elsewhere;
}
