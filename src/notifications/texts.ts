/*
 * Declares the texts of notifications, of their list and of the details of special notices as
 * react-intl descriptors. Nothing is formatted here: the code that shows a text passes its
 * descriptor to react-intl, which looks up a translation by id and falls back to defaultMessage.
 * Names in braces are placeholders filled at that moment. Where defineMessage has a type argument,
 * it lists the same names as the braces, so the two have to change together.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * The id, not the key, ties a text to its translations, and the two differ in places:
 * suggestedToYou has an id ending in toYou. A key can be renamed along with its uses, but a
 * changed id loses its translations. For group messages and mentions the InApp variant includes
 * the message and the OutOfApp variant leaves it out: with Ana, Sales and Hi, newGroupMentionInApp
 * gives "Ana mentioned you in Sales: Hi", while newGroupMentionOutOfApp stops after the group.
 */
export const notificationsMessages = defineMessages({
  guestSessionExpired: {
    id: 'notifications.guestSessionExpired',
    defaultMessage: 'Your session has expired. Open your invitation again to go on.',
  },
  chatChannel: {
    id: 'notifications.new.conversation.suggested.chatChannel',
    defaultMessage: 'sent a message',
  },
  callChannel: {
    id: 'notifications.new.conversation.suggested.callChannel',
    defaultMessage: 'is calling you',
  },
  suggestedToYou: {
    id: 'notifications.new.conversation.suggested.toYou',
    defaultMessage: 'A conversation is suggested to you',
  },
  optionChatPreview: {
    id: 'notifications.new.conversation.suggested.optionChatPreview',
    defaultMessage: 'Preview',
  },
  optionChatDecline: {
    id: 'notifications.new.conversation.suggested.optionChatDecline',
    defaultMessage: 'Decline',
  },
  optionCallAnswer: {
    id: 'notifications.new.conversation.suggested.optionCallAnswer',
    defaultMessage: 'Answer',
  },
  optionCallDecline: {
    id: 'notifications.new.conversation.suggested.optionCallDecline',
    defaultMessage: 'Decline',
  },
  newGroupMessageInApp: defineMessage<{ firstName: string; group: string; message: string }>({
    id: 'notifications.new.message.newGroupMessageInApp',
    defaultMessage: '{firstName} in {group}: {message}',
  }),
  newGroupMessageOutOfApp: defineMessage<{ user: string; group: string }>({
    id: 'notifications.new.message.newGroupMessageOutOfApp',
    defaultMessage: '{user} in {group}',
  }),
  newGroupMentionInApp: defineMessage<{ firstName: string; group: string; message: string }>({
    id: 'notifications.new.message.newGroupMentionInApp',
    defaultMessage: '{firstName} mentioned you in {group}: {message}',
  }),
  newGroupMentionOutOfApp: defineMessage<{ user: string; group: string }>({
    id: 'notifications.new.message.newGroupMentionOutOfApp',
    defaultMessage: '{user} mentioned you in {group}',
  }),
  newInternalNoteMessageInApp: defineMessage<{ firstName: string }>({
    id: 'notifications.new.message.newInternalNoteMessageInApp',
    defaultMessage: 'Internal note by {firstName}',
  }),
  newInternalNoteMessageOutOfApp: defineMessage<{ user: string; participant: string }>({
    id: 'notifications.new.message.newInternalNoteMessageOutOfApp',
    defaultMessage: '{user} posted a message in Internal note related with {participant}',
  }),
  newSubTopicMessageInApp: defineMessage<{ firstName: string; group: string }>({
    id: 'notifications.new.message.newSubTopicMessageInApp',
    defaultMessage: '{firstName} in {group}',
  }),
  newSubTopicMessageOutOfApp: defineMessage<{ user: string; group: string }>({
    id: 'notifications.new.message.newSubTopicMessageOutOfApp',
    defaultMessage: '{user} posted a message in Subtopic of {group}',
  }),
  callTransferredTitle: {
    id: 'notifications.call.transfer.title',
    defaultMessage: 'Call has been transferred',
  },
  callTransferredBody: defineMessage<{ destination: string }>({
    id: 'notifications.call.transfer.body',
    defaultMessage: 'to {destination}',
  }),
  notificationsChannelName: {
    id: 'notifications.channel.notificationsChannelName',
    defaultMessage: 'Notifications',
  },
});

/**
 * Has the same default text as notificationsChannelName but its own id, so the two can be
 * translated differently.
 */
export const notificationsListMessages = defineMessages({
  title: { id: 'notifications.list.title', defaultMessage: 'Notifications' },
});

/**
 * None of these texts has a placeholder, so they can be formatted without values. The product name
 * is written out in tellFriendTitle, so each translation has to contain it as well.
 */
export const notificationDetailsMessages = defineMessages({
  tellFriendTitle: {
    id: 'notifications.customDetails.tellFriendTitle',
    defaultMessage: 'Tell others about Kalvora',
  },
  tellFriendSubtitle: {
    id: 'notifications.customDetails.tellFriendSubtitle',
    defaultMessage: 'You get free credit. They get a bonus.',
  },
  tellFriendButton: {
    id: 'notifications.customDetails.tellFriendButton',
    defaultMessage: 'Tell your friends',
  },
  tellFriendOptionsEmail: {
    id: 'notifications.customDetails.tellFriendOptionsEmail',
    defaultMessage: 'Invite by Email',
  },
  tellFriendOptionsContacts: {
    id: 'notifications.customDetails.tellFriendOptionsContacts',
    defaultMessage: 'Select among mobile contacts',
  },
  keepTestNumberButton: {
    id: 'notifications.customDetails.keepTestNumberButton',
    defaultMessage: 'Keep number',
  },
});
