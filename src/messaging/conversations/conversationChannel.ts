/** How a message travels. */
export const ConversationChannel = {
  CHAT: 'chat',
  SMS: 'sms',
  FACEBOOK: 'fb',
  TWITTER: 'twitter',
  EMAIL: 'email',
  VOICE: 'voice',
  /** Lines that tell of calls, and the conversations that customers' calls are. */
  CALL: 'call',
} as const;
export type ConversationChannel = (typeof ConversationChannel)[keyof typeof ConversationChannel];

export const SUPPORTED_CHANNELS: readonly ConversationChannel[] = Object.values(ConversationChannel);
