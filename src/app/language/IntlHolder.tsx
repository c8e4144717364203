import type { ReactNode } from 'react';
import { useIntl } from 'react-intl';
import { intl } from './intl';

/** Lets code outside screens format its texts in the same language as they do. */
export function IntlHolder({ children }: { children: ReactNode }) {
  // Before the children are drawn, since what they call may format texts at once.
  Object.assign(intl, useIntl());
  return children;
}
