/*
 * Builds two forms of one outgoing message from the same input: the record to send and the message
 * to show meanwhile. Both carry the same id, text, references and filtered custom data, so the
 * shown one can be matched with what was sent. Nothing is sent or added to the conversation here;
 * that is left to the caller.
 */
import type { Id, OutgoingMessage } from 'core-client';
import { getChatClient } from '../../app/session/coreClient';
import { AckStatus } from '../messages/ackStatus';
import { Message } from '../messages/Message';
import type { MessageReference } from '../messages/MessageReference';
import type { AnyConversation } from './AnyConversation';
import type { ConversationChannel } from './conversationChannel';

/** What an outgoing message may carry beside its text. */
export const supportedCustomMessageDataParams = ['parent_message_from'] as const;

type CustomData = NonNullable<OutgoingMessage['data']>;

export interface MessageInput {
  /** Without one it gets a new one. */
  id?: Id;
  /** The user's address. */
  from: string;
  body: string;
  channel?: ConversationChannel;
  references?: readonly MessageReference[];
  data?: CustomData;
}

/** The record that goes to the service, and the message that stands for it in the conversation meanwhile. */
export async function getMessageToSend(
  conversation: AnyConversation,
  input: MessageInput,
): Promise<{ messageData: OutgoingMessage; newMessage: Message }> {
  const chat = await getChatClient();
  // A new id is generated only when the input has none, so a caller that passes the earlier id
  // again keeps the message's identity.
  const { id = chat.generateMessageId(), from, body, channel } = input;
  const references = (input.references ?? []).map((reference) => reference.serializeToXMPP());
  const data = customDataOf(input);
  const to = conversation.jid?.bare ?? '';
  // `conv_id` and `data` are spread in so that their keys are absent, not undefined, when there is
  // nothing to send.
  const messageData: OutgoingMessage = {
    id,
    ...(!conversation.isNew && { conv_id: conversation.id }),
    to,
    body,
    type: conversation.XMPPMessageType,
    references,
    acknowledgedStatus: AckStatus.SENT,
    ...(data && { data }),
  };
  // Unlike the record, this carries the conversation's id even when that is still the placeholder
  // of a new one. Its time is the device's own.
  const newMessage = Message.deserialize({
    convId: conversation.id,
    convJid: to,
    convType: conversation.type,
    csgId: conversation.csgId,
    messageId: id,
    timestampRaw: Date.now(),
    from,
    body,
    channel,
    references,
    acknowledgedStatus: AckStatus.SENT,
    data,
  });
  return { messageData, newMessage };
}

/**
 * Drops every key that isn't listed as supported: `{ parent_message_from: 'x', secret: 1 }`
 * becomes `{ parent_message_from: 'x' }`, and `{ secret: 1 }` yields undefined, so the record gets
 * no `data` at all.
 */
function customDataOf({ data = {} }: MessageInput): CustomData | undefined {
  const supported = supportedCustomMessageDataParams.filter((key) => data[key] !== undefined);
  return supported.length ? Object.fromEntries(supported.map((key) => [key, data[key]])) : undefined;
}
