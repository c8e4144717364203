import type { Id, ItemMessage } from 'core-client';
import { getUserJidFromFullJid } from '../../app/addresses/jidUtils';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

/** What whoever puts a conversation away has seen of it. */
export interface ConversationEnd {
  /** The last message that the service has. */
  lastId: Id | undefined;
  isLastMine: boolean;
  unread: number;
}

interface ToldEnd {
  message?: ItemMessage;
  unread_count: number;
}

export function endOf({ message, unread_count: unread }: ToldEnd): ConversationEnd {
  const author = message && getUserJidFromFullJid(message.from.full);
  return { lastId: message?.id, isLastMine: author === StoreAwareModel.stores.userStore.jid, unread };
}

/** Whether others have written since. Race: the user's own last words may have reached the service after theirs. */
export function hasNews(now: ConversationEnd, seen: ConversationEnd): boolean {
  return now.isLastMine ? now.unread > seen.unread : !!seen.lastId && now.lastId !== seen.lastId;
}
