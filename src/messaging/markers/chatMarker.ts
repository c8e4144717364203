import type { Address, ArchiveId, DisplayedMarker, Id } from 'core-client';
import { getUserJidFromFullJid } from '../../app/addresses/jidUtils';
import { convertArchiveIdToRawTimestamp } from '../messages/archiveTime';

/** Tells that a member has seen a conversation up to one of its messages. */
export interface ChatMarker {
  messageId: Id;
  archiveId: ArchiveId;
  markedMessageId: Id;
  type: 'displayed';
  /** The reader's bare address. */
  from: string;
  timestampRaw: number | undefined;
}

interface MarkerItem {
  id: Id;
  from: Pick<Address, 'full'>;
  marker: DisplayedMarker;
  /** Of an item of the archive. */
  archiveId?: ArchiveId;
  /** Of a live one. */
  stanza_id?: { id: ArchiveId };
}

/** Nothing for markers that tell of something else, and for those that the service has not archived. */
export function deserializeChatMarker(item: MarkerItem, live = false): ChatMarker | undefined {
  const [kind] = Object.entries<{ id: Id } | undefined>({ ...item.marker });
  const archiveId = live ? item.stanza_id?.id : item.archiveId;
  if (kind?.[0] !== 'displayed' || !kind[1]?.id || !archiveId || !item.from?.full) {
    return undefined;
  }
  return {
    messageId: item.id,
    archiveId,
    markedMessageId: kind[1].id,
    type: 'displayed',
    from: getUserJidFromFullJid(item.from.full),
    timestampRaw: convertArchiveIdToRawTimestamp(archiveId),
  };
}
