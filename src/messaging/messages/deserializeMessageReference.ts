import type { Reference } from 'core-client';
import { FileReference } from '../files/FileReference';
import { MessageReference } from './MessageReference';

/** What a received reference points to. For a file this starts to ask where it can be had. */
export function deserializeMessageReference(
  record: Partial<Reference>,
  conversationId?: string,
  csgId?: string,
): MessageReference {
  return record.type === 'file'
    ? FileReference.deserialize(record, conversationId, csgId)
    : new MessageReference(record);
}
