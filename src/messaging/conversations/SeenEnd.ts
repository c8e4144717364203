import type { Id, ItemMessage } from 'core-client';
import { getUserJidFromFullJid } from '../../app/addresses/jidUtils';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

/** How much whoever puts a conversation away has seen of it, or of what is said beside it. */
export interface SeenEnd {
  /** The last message that the service has. */
  lastId: Id | undefined;
  isLastMine: boolean;
  unread: number;
}

/** Of a conversation, and of all that is read with it. */
export type SeenEnds = ReadonlyMap<Id, SeenEnd>;

interface ToldEnd {
  id: Id;
  message?: ItemMessage;
  unread_count: number;
}

export function endsOf(parts: readonly { id: Id; end: SeenEnd }[]): SeenEnds {
  return new Map(parts.map(({ id, end }) => [id, end]));
}

/** The same as the service tells it. */
export function endsIn(records: readonly ToldEnd[]): SeenEnds {
  const userJid = StoreAwareModel.stores.userStore.jid;
  return new Map(
    records.map(({ id, message, unread_count: unread }) => {
      const author = message && getUserJidFromFullJid(message.from.full);
      return [id, { lastId: message?.id, isLastMine: author === userJid, unread }];
    }),
  );
}

/** Whether others have written since. */
export function hasNews(now: SeenEnds, seen: SeenEnds): boolean {
  return [...now].some(([id, end]) => goesOn(end, seen.get(id)));
}

/** Race: the user's own last words may have reached the service after what others have written. */
function goesOn(now: SeenEnd, seen: SeenEnd | undefined): boolean {
  return !seen || now.isLastMine
    ? now.unread > (seen?.unread ?? 0)
    : !!seen.lastId && now.lastId !== seen.lastId;
}
