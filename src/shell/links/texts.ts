/*
 * Holds the translatable wording for a link that can't be opened.
 */
import { defineMessages } from 'react-intl';

export const linkMessages = defineMessages({
  cantBeOpened: { id: 'links.cantBeOpened', defaultMessage: "This link can't be opened" },
  refresh: { id: 'links.refresh', defaultMessage: 'Refresh' },
});
