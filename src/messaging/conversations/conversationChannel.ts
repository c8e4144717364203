import type { Channel } from 'core-client';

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
} as const satisfies Record<string, Channel>;
export type ConversationChannel = Channel;

export const SUPPORTED_CHANNELS: readonly ConversationChannel[] = Object.values(ConversationChannel);
