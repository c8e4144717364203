/*
 * Holds the translatable texts of the conversation filters and the names of the message channels.
 * Each entry pairs a message id with the English text that react-intl falls back on when a
 * translation is missing. Nothing is formatted here: a component hands an entry to formatMessage,
 * as the inbox header does to label its filter button.
 */
import { defineMessages } from 'react-intl';

/**
 * Translations are looked up by id, so changing an id loses its translation, while a property can
 * be renamed together with its uses.
 */
export const filtersMessages = defineMessages({
  title: { id: 'csg.filters.title', defaultMessage: 'Filter' },
  clear: { id: 'csg.filters.clear', defaultMessage: 'Clear' },
  state: { id: 'csg.filters.state', defaultMessage: 'State' },
  stateOpen: { id: 'csg.filters.stateOpen', defaultMessage: 'Open' },
  stateClosed: { id: 'csg.filters.stateClosed', defaultMessage: 'Closed' },
  channels: { id: 'csg.filters.channels', defaultMessage: 'Channels' },
  csgs: { id: 'csg.filters.csgs', defaultMessage: 'Customer service teams' },
  showResults: { id: 'csg.filters.showResults', defaultMessage: 'Show results' },
});

/** Keyed by the channel's name. */
export const messageChannels = defineMessages({
  chat: { id: 'consts.messageChannels.chat', defaultMessage: 'Chat' },
  voice: { id: 'consts.messageChannels.voice', defaultMessage: 'Calls' },
  sms: { id: 'consts.messageChannels.sms', defaultMessage: 'SMS' },
  email: { id: 'consts.messageChannels.email', defaultMessage: 'Email' },
  fb: { id: 'consts.messageChannels.facebook', defaultMessage: 'Facebook' },
  twitter: { id: 'consts.messageChannels.twitter', defaultMessage: 'Twitter' },
});
