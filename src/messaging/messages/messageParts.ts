import { makeLocalId } from '../../app/localId';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { MessageReference } from './MessageReference';

export interface MessagePart {
  id: string;
  type: 'text' | 'mention';
  value: string;
}

/** A message's text, cut where it names members. */
export function getMessageParts(body: string, references: readonly MessageReference[] = []): MessagePart[] {
  const parts: MessagePart[] = [];
  const add = (type: MessagePart['type'], value: string) => parts.push({ id: makeLocalId(), type, value });
  if (!references.length) {
    add('text', body);
    return parts;
  }
  let end = 0;
  for (const reference of [...references].sort((one, other) => one.begin - other.begin)) {
    if (reference.begin !== 0) {
      add('text', body.substring(end, reference.begin));
    }
    const name = mentionedName(reference);
    if (name) {
      add('mention', name);
    } else {
      add('text', body.substring(reference.begin, reference.end));
    }
    end = reference.end;
  }
  if (end < body.length) {
    add('text', body.substring(end));
  }
  return parts;
}

/** Nothing for files, and for members whom nobody knows. */
function mentionedName({ type, text, uri }: MessageReference): string | undefined {
  if (type !== 'mention') {
    return undefined;
  }
  if (text) {
    return text;
  }
  const member = StoreAwareModel.stores.conversationPeopleStore.getConversationPersonByJid(uri);
  return member.isUnknown ? undefined : member.name;
}
