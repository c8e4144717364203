import { makeLocalId } from '../../app/localId';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { MessageReference } from './MessageReference';

export interface MessagePart {
  id: string;
  type: 'text' | 'mention';
  value: string;
}

/**
 * References that lie over each other repeat the text. Thousands of them in a long message would stop every reader's
 * phone, so the text comes this many times at most.
 */
const MOST_REPEATS = 10;

/** A message's text, cut where it names members. */
export function getMessageParts(body: string, references: readonly MessageReference[] = []): MessagePart[] {
  const parts: MessagePart[] = [];
  let room = body.length * MOST_REPEATS;
  const add = (type: MessagePart['type'], value: string) => {
    room -= type === 'text' ? value.length : 0;
    if (room >= 0) {
      parts.push({ id: makeLocalId(), type, value });
    }
  };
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
