import type { IntlShape } from 'react-intl';

const RIGHT_TO_LEFT = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC]/;

/** A name, or whatever else somebody has written, within a line of the app: Hebrew or Arabic would turn it all round. */
export const isolated = (text: string): string =>
  RIGHT_TO_LEFT.test(text) ? `\u200E\u2068${text}\u2069` : text;

/** Does so with all that fills in the app's texts. */
export function isolateNames(intl: IntlShape): IntlShape {
  const format = intl.formatMessage as (text: object, values?: Record<string, unknown>) => string;
  const isolateValue = ([name, value]: [string, unknown]) => [
    name,
    typeof value === 'string' ? isolated(value) : value,
  ];
  const formatMessage: typeof format = (text, values) =>
    format(text, values && Object.fromEntries(Object.entries(values).map(isolateValue)));
  return { ...intl, formatMessage: formatMessage as IntlShape['formatMessage'] };
}
