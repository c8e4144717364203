import type { AccessNumber } from 'core-client';

const number = (
  country: string,
  display_number: string,
  city: string,
  country_name: string,
): AccessNumber => ({
  country,
  display_number,
  number: display_number.replace(/[^+\d]/g, ''),
  default: country === 'SWE',
  city,
  country_name,
});

/** The service's access numbers, which phones dial for call-through. They are reserved for fiction. */
export const accessNumbers = [
  number('SWE', '+46 8 465 004 20', 'Stockholm', 'Sweden'),
  number('FIN', '+358 20 123 4567', 'Helsinki', 'Finland'),
  number('GBR', '+44 20 7946 0120', 'London', 'United Kingdom'),
  number('USA', '+1 202 555 0120', 'Washington', 'United States'),
];

/** The service records a user's greeting by a call from this number. */
export const voicemailNumber = '+46846500421';
