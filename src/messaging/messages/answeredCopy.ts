import type { Message } from './Message';

/**
 * The id of the copy with which a subtopic begins: the same for everybody, since who answers in the same moment brings
 * one, too. It carries the time of the message that is answered, which the service keeps nowhere else.
 */
export const idOfCopy = ({ messageId, timestampRaw }: Pick<Message, 'messageId' | 'timestampRaw'>) =>
  `copy-of-${messageId}-from-${timestampRaw}`;

/** When the message was written of which this is the copy. */
export function getAnsweredTime({ messageId = '' }: Pick<Message, 'messageId'>): Date | undefined {
  const [, time] = /^copy-of-.+-from-(\d+)$/.exec(messageId) ?? [];
  return time ? new Date(Number(time)) : undefined;
}
