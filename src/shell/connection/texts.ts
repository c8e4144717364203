/*
 * Holds the texts of the connection banner: headers, and bodies that are either whole or in three
 * parts. The middle part becomes the link that reconnects, with the others before and after it.
 */
import { defineMessages } from 'react-intl';

/**
 * The parts are joined in the order 0, 1, 2 with single spaces that the banner adds, so they carry
 * none at their ends. A translation has to fit this order, with its link in the middle. The
 * headers for disconnected, reconnecting and error read alike in English but have their own ids,
 * so they can be translated apart.
 */
export const connectionBannerMessages = defineMessages({
  disconnectedHeader: {
    id: 'components.connection_error_box.disconnected_header',
    defaultMessage: 'Your connection has been lost.',
  },
  disconnectedBodyPart0: {
    id: 'components.connection_error_box.disconnected_body_part_0',
    defaultMessage: 'Please',
  },
  disconnectedBodyPart1: {
    id: 'components.connection_error_box.disconnected_body_part_1',
    defaultMessage: 'tap here',
  },
  disconnectedBodyPart2: {
    id: 'components.connection_error_box.disconnected_body_part_2',
    defaultMessage: 'to reconnect.',
  },
  reconnectingHeader: {
    id: 'components.connection_error_box.reconnecting_header',
    defaultMessage: 'Your connection has been lost.',
  },
  reconnectingBody: {
    id: 'components.connection_error_box.reconnecting_body',
    defaultMessage: 'We are trying to reconnect. Please wait.',
  },
  reconnectedHeader: {
    id: 'components.connection_error_box.reconnected_header',
    defaultMessage: 'Your connection has been successfully restored.',
  },
  errorHeader: {
    id: 'components.connection_error_box.error_header',
    defaultMessage: 'Your connection has been lost.',
  },
  offlineHeader: {
    id: 'components.connection_error_box.offline_header',
    defaultMessage: 'You are offline.',
  },
  offlineBodyPart0: {
    id: 'components.connection_error_box.offline_body_part_0',
    defaultMessage: 'Please get back online or',
  },
  offlineBodyPart1: {
    id: 'components.connection_error_box.offline_body_part_1',
    defaultMessage: 'try to reconnect using by clicking here',
  },
  offlineBodyPart2: {
    id: 'components.connection_error_box.offline_body_part_2',
    defaultMessage: 'in order to continue using this application',
  },
});
