/*
 * Puts the app's chat object together from operations of the service, called over the connection,
 * and members handled here. Sending and resending go through the outbox, which also hears of
 * acknowledgements, so that a message can be repeated until then.
 */
import type { ChatConnection } from './chatConnection.ts';
import type { ChatClient, ChatEvents, Jingle } from './contract/index.ts';
import type { Emitter } from './emitter.ts';
import { PHONE_NUMBER_HOST } from './hosts.ts';
import type { Outbox } from './outbox.ts';
import { remoteService } from './remote.ts';

export function createChatClient(
  connection: Pick<ChatConnection, 'request' | 'isUp'>,
  outbox: Outbox,
  events: Pick<Emitter<ChatEvents>, 'on'>,
  jingle: Jingle,
): ChatClient {
  const ask = connection.request.bind(connection);
  events.on('kv:message:ack', ({ id }) => outbox.onAcknowledged(id));

  /** Offline the request is dropped: typing from before a lost connection doesn't matter after it. */
  const askIfUp =
    (operation: 'chat.setComposing' | 'chat.setInactive'): ChatClient['setComposing'] =>
    (conversation, kind) => {
      if (connection.isUp) {
        ask(operation, [conversation, kind]).catch(() => {});
      }
    };

  // The later members replace those of the same name from the spread, so the order matters.
  return {
    ...remoteService('chat', ask),
    CSG: remoteService('chatCSG', ask),
    on: (event, handler) => events.on(event, handler),

    generateMessageId,
    sendMessage: (message) => outbox.send(message),
    sendSMSMessage: (message) => outbox.send(message),
    resendMessage: (_conversationId, messageId) => outbox.resend(messageId),
    reloadMessagesToResend: async (messages) => outbox.keep(messages),
    setComposing: askIfUp('chat.setComposing'),
    setInactive: askIfUp('chat.setInactive'),

    getPhoneNumberJid: (number) => `${number}@${PHONE_NUMBER_HOST}`,
    getJingle: () => jingle,
  };
}

/**
 * Joins the time in base 36 with two random parts of at most ten characters; 0.5 becomes "0.i" and
 * gives just "i".
 */
function generateMessageId(): string {
  const random = () => Math.random().toString(36).slice(2, 12);
  return `${Date.now().toString(36)}-${random()}${random()}`;
}
