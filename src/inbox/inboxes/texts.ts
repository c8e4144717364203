/*
 * Defines the texts of the inbox menu and of a single inbox with its rows, as react-intl messages
 * with English defaults. They are formatted where they are shown, so they follow the language in
 * use there.
 */
import { defineMessage, defineMessages } from 'react-intl';

export const inboxesMessages = defineMessages({
  title: { id: 'csg.inboxes.title', defaultMessage: 'Inboxes' },
  optionMyInbox: { id: 'csg.inboxes.optionMyInbox', defaultMessage: 'My Inbox' },
  optionUnassigned: { id: 'csg.inboxes.optionUnassigned', defaultMessage: 'Unassigned' },
});

/**
 * The type argument of itemCsgChannelDescription names its two placeholders. With "chat" and
 * "Sales" it gives "chat to Sales". A translation may change their order but has to keep the names
 * channel and csg, under which getChannelLine passes the values.
 */
export const csgInboxMessages = defineMessages({
  titleMy: { id: 'csg.inbox.titleMy', defaultMessage: 'My Inbox' },
  titleUnassigned: { id: 'csg.inbox.titleUnassigned', defaultMessage: 'Unassigned' },
  emptyViewHeaderText: { id: 'csg.inboxes.emptyViewHeaderText', defaultMessage: 'No Conversations' },
  emptyViewBodyText: {
    id: 'csg.inboxes.emptyViewBodyText',
    defaultMessage: 'Your inbox looks empty. Go grab yourself a coffee.',
  },
  itemChannelChat: { id: 'csg.inboxes.itemChannelChat', defaultMessage: 'chat' },
  itemCsgChannelDescription: defineMessage<{ channel: string; csg: string }>({
    id: 'csg.inboxes.itemCsgChannelDescription',
    defaultMessage: '{channel} to {csg}',
  }),
  itemOpen: { id: 'csg.inboxes.itemCsgOpen', defaultMessage: 'open' },
  itemClosed: { id: 'csg.inboxes.itemCsgClosed', defaultMessage: 'closed' },
  actionPin: { id: 'csg.conversation.actionPin', defaultMessage: 'Pin' },
  actionUnpin: { id: 'csg.conversation.actionUnpin', defaultMessage: 'Unpin' },
});
