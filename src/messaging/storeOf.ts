import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { AnyConversation } from './conversations/AnyConversation';
import type { ConversationsStoreBase } from './stores/ConversationsStoreBase';

/** The store that holds conversations of this kind. */
export function storeOf<Kind extends AnyConversation>({ isCSG }: Kind): ConversationsStoreBase<Kind> {
  const { conversationsStore, csgConversationsStore } = StoreAwareModel.stores;
  const store: unknown = isCSG ? csgConversationsStore : conversationsStore;
  return store as ConversationsStoreBase<Kind>;
}
