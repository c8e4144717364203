import type { ChatConnection } from './chatConnection.ts';
import type { ChatClient, ChatEvents, Jingle, OutgoingMessage, OutgoingSms } from './contract/index.ts';
import type { Emitter } from './emitter.ts';
import { CoreFailure } from './failure.ts';
import { PHONE_NUMBER_HOST } from './hosts.ts';
import { remoteService } from './remote.ts';

export function createChatClient(
  connection: Pick<ChatConnection, 'request' | 'isUp'>,
  events: Emitter<ChatEvents>,
): ChatClient {
  const ask = connection.request.bind(connection);
  const unacknowledged = new Map<string, () => Promise<void>>();
  events.on('kv:message:ack', ({ id }) => unacknowledged.delete(id));

  const keepAndSend = (id: string, send: () => Promise<void>) => {
    unacknowledged.set(id, send);
    // The app waits for the acknowledgement, and sends again when none comes.
    send().catch(() => {});
  };

  /** Where somebody typed before the connection was lost is of no interest after it. */
  const askIfUp =
    (operation: 'chat.setComposing' | 'chat.setInactive'): ChatClient['setComposing'] =>
    (conversation, kind) => {
      if (connection.isUp) ask(operation, [conversation, kind]).catch(() => {});
    };

  return {
    ...remoteService('chat', ask),
    CSG: remoteService('chatCSG', ask),
    on: (event, handler) => events.on(event, handler),

    generateMessageId,
    sendMessage: (message: OutgoingMessage) =>
      keepAndSend(message.id, () => ask('chat.sendMessage', [message])),
    sendSMSMessage: (message: OutgoingSms) =>
      keepAndSend(message.id, () => ask('chat.sendSMSMessage', [message])),
    async resendMessage(_conversationId, messageId) {
      const send = unacknowledged.get(messageId);
      if (!send) throw new CoreFailure({ message: `No message ${messageId} waits to be sent again.` });
      await send();
    },
    async reloadMessagesToResend(messages) {
      for (const message of messages) {
        if (!unacknowledged.has(message.id)) {
          unacknowledged.set(message.id, () =>
            'fromNumber' in message
              ? ask('chat.sendSMSMessage', [message])
              : ask('chat.sendMessage', [message]),
          );
        }
      }
    },
    setComposing: askIfUp('chat.setComposing'),
    setInactive: askIfUp('chat.setInactive'),

    getPhoneNumberJid: (number) => `${number}@${PHONE_NUMBER_HOST}`,
    getJingle: () => jingle,
  };
}

function generateMessageId(): string {
  const random = () => Math.random().toString(36).slice(2, 12);
  return `${Date.now().toString(36)}-${random()}${random()}`;
}

const jingle: Jingle = {
  config: {},
  createMediaSession() {
    throw new CoreFailure({ message: 'Calls are not served yet.' });
  },
};
