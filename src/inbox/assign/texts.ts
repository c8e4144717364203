import { defineMessages } from 'react-intl';

export const assignMessages = defineMessages({
  title: { id: 'csg.assign.title', defaultMessage: 'Assign to' },
  searchPlaceholder: { id: 'csg.assign.searchPlaceholder', defaultMessage: 'Search teammates' },
  assignToMePersonMyself: { id: 'csg.assign.assignToMePersonMyself', defaultMessage: 'Me' },
});
