import { createIntl, type IntlShape } from 'react-intl';
import { isolateNames } from './isolated';

/**
 * Formats texts where no screen is at hand: in stores, services, alerts and notifications. It has the app's
 * language from the first draw on; until then it speaks English.
 */
export const intl: IntlShape = isolateNames(createIntl({ locale: 'en' }));
