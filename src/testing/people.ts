import { Message, type MessageFields } from '../messaging/messages/Message';
import { setStores } from './stores';

export const ME = 'me@chat.example';
export const ANN = 'ann@chat.example';
export const BEN = 'ben@chat.example';

const names = new Map([
  [ME, 'Mia Me'],
  [ANN, 'Ann Berg'],
  [BEN, 'Ben Berg'],
]);

/** Sets up the user, who is the first, and two colleagues. */
export function setPeople(otherStores: object = {}): void {
  const getMember = (jid: string) => {
    const name = names.get(jid);
    return { jid, name: name ?? jid, firstName: name?.split(' ')[0], isUnknown: !name, type: 'USER' };
  };
  setStores({
    userStore: { jid: ME },
    conversationPeopleStore: { getConversationPersonByJid: getMember },
    peopleStore: { getPersonByJid: getMember, people: [] },
    ...otherStores,
  });
}

/** A message with that second as the time in its archive id. */
export function messageAt(second: number, fields: MessageFields = {}): Message {
  const timestampRaw = Date.UTC(2026, 4, 4, 12, 0, second);
  return Message.deserialize({
    messageId: `m${second}`,
    archiveId: `a${String(second).padStart(4, '0')}`,
    timestampRaw,
    from: ANN,
    body: `message ${second}`,
    ...fields,
  });
}
