/*
 * Picks one of two conversation stores by the `isCSG` flag alone, so callers can stay generic over
 * the kind.
 */
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { AnyConversation } from './conversations/AnyConversation';
import type { ConversationsStoreBase } from './stores/ConversationsStoreBase';

/** The store that holds conversations of this kind. */
export function storeOf<Kind extends AnyConversation>({ isCSG }: Kind): ConversationsStoreBase<Kind> {
  const { stores } = StoreAwareModel;
  // Typed `unknown` so that the cast below compiles: nothing but this choice ties the flag to
  // `Kind`.
  const store: unknown = isCSG ? stores.csgConversationsStore : stores.conversationsStore;
  return store as ConversationsStoreBase<Kind>;
}
