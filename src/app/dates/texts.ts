import { defineMessages } from 'react-intl';

export const dateMessages = defineMessages({
  dateToday: { id: 'date.today', defaultMessage: 'Today' },
  dateYesterday: { id: 'date.yesterday', defaultMessage: 'Yesterday' },
});
