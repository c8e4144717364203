import { defineMessage, defineMessages } from 'react-intl';

/** Texts around a message and in its menu. */
export const messageBoxMessages = defineMessages({
  conversationItemInternalNoteHeader: {
    id: 'conversation.item.message.conversationItemInternalNoteHeader',
    defaultMessage: 'Note',
  },
  conversationItemThreadHeader: {
    id: 'conversation.item.message.conversationItemThreadHeader',
    defaultMessage: 'Subtopic',
  },
  conversationItemChannelChat: {
    id: 'conversation.item.message.conversationItemChannelChat',
    defaultMessage: 'Web chat',
  },
  actionSuggested: defineMessage<{ name: string }>({
    id: 'conversation.item.message.actionSuggested',
    defaultMessage: '{name} was suggested to this conversation',
  }),
  actionAssigned: defineMessage<{ name: string }>({
    id: 'conversation.item.message.actionAssigned',
    defaultMessage: '{name} was assigned to this conversation',
  }),
  actionClosed: defineMessage<{ name: string }>({
    id: 'conversation.item.message.actionClosed',
    defaultMessage: '{name} resolved this conversation',
  }),
  actionVisitorLeftEmail: {
    id: 'conversation.item.message.actionVisitorLeftEmail',
    defaultMessage: 'Visitor left their email address',
  },
  actionVisitorLeftPhone: {
    id: 'conversation.item.message.actionVisitorLeftPhone',
    defaultMessage: 'Visitor left their mobile number',
  },
  translate: { id: 'conversation.item.message.translate', defaultMessage: 'Translate' },
  showOriginalMessage: {
    id: 'conversation.item.message.showOriginalMessage',
    defaultMessage: 'Show original message',
  },
  createSubThread: { id: 'conversation.item.message.createSubThread', defaultMessage: 'Reply' },
  labelsOption: { id: 'conversation.item.message.labelsOption', defaultMessage: 'Labels' },
  ackFailTop: {
    id: 'conversation.item.message.undelivered_message.top',
    defaultMessage: "Couldn't send the message",
  },
  ackFailBottom: {
    id: 'conversation.item.message.undelivered_message.bottom',
    defaultMessage: 'Click here to try again',
  },
  smsSentFrom: defineMessage<{ number: string }>({
    id: 'conversation.item.message.sms.smsSentFrom',
    defaultMessage: 'Sent from {number}',
  }),
  smsSentTo: defineMessage<{ number: string }>({
    id: 'conversation.item.message.sms.smsSentTo',
    defaultMessage: 'Sent to {number}',
  }),
});

/** The buttons' labels for screen readers. */
export const audioPlayerMessages = defineMessages({
  play: { id: 'conversation.item.message.play', defaultMessage: 'Play' },
  pause: { id: 'conversation.item.message.pause', defaultMessage: 'Pause' },
});
