/*
 * Holds the texts for transferring a call as react-intl messages, grouped by where they are shown.
 * The id finds the translation, and defaultMessage is used when there is none.
 */
import { defineMessages } from 'react-intl';

export const callTransferMessages = defineMessages({
  headerText: { id: 'callTransfer.headerText', defaultMessage: 'Transfer call to' },
  tabTeam: { id: 'callTransfer.tabTeam', defaultMessage: 'Team' },
  tabServiceGroups: { id: 'callTransfer.tabServiceGroups', defaultMessage: 'Teams' },
  tabContacts: { id: 'callTransfer.tabContacts', defaultMessage: 'Contacts' },
  tabDevices: { id: 'callTransfer.tabDevices', defaultMessage: 'Devices' },
  completeNumberToTransfer: {
    id: 'callTransfer.completeNumberToTransfer',
    defaultMessage: 'Complete number to transfer',
  },
});

/**
 * Users read 'Team' here for what the code calls a CSG. The ids begin with a capital, unlike the
 * others, and a translation is found only by the exact id.
 */
export const csgListForTransferMessages = defineMessages({
  searchPlaceholderText: {
    id: 'CsgListForTransfer.searchPlaceholderText',
    defaultMessage: 'Search Team',
  },
  noCsgText: { id: 'CsgListForTransfer.noCsgText', defaultMessage: 'No Team found.' },
});

export const contactsListForTransferMessages = defineMessages({
  searchPlaceholderText: {
    id: 'contactsListForTransfer.searchPlaceholderText',
    defaultMessage: 'Search contact',
  },
});

/**
 * TargetList shows noElementText when no phone is left to list, unless the typed text passes as a
 * phone number.
 */
export const devicesListForTransferMessages = defineMessages({
  searchPlaceholderText: {
    id: 'devicesListForTransfer.searchPlaceholderText',
    defaultMessage: 'Search device',
  },
  noElementText: { id: 'devicesListForTransfer.noElementText', defaultMessage: 'No devices found.' },
});
