import type { Addr, Hit, Id } from 'core-client';
import { getUserJidFromFullJid } from '../app/addresses/jidUtils';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import { getChatClient } from '../app/session/coreClient';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import { ConversationKind } from '../messaging/conversations/conversationKind';

const { CSG, INTERNAL_NOTE, SUB_CONVERSATION } = ConversationKind;

/** The conversation that contains a hit. */
export type Place = Pick<Hit, 'conversation_id' | 'conv_host' | 'conversation_type'>;

const addressOf = ({ conversation_id, conv_host }: Place): Addr => `${conversation_id}@${conv_host}`;

/** The conversation, if it is loaded. */
export function conversationOf(place: Place): AnyConversation | undefined {
  const { conversationsStore, csgConversationsStore } = StoreAwareModel.stores;
  return place.conversation_type === CSG
    ? csgConversationsStore.getConversationByJid(addressOf(place))
    : conversationsStore.getConversationById(place.conversation_id);
}

/**
 * Loads the missing conversations. One that can't be loaded doesn't affect the others. Fails only when the connection is
 * lost: the next one repeats the search.
 */
export async function downloadConversationsOf(places: readonly Place[]): Promise<void> {
  const missing = new Map<Id, Place>();
  for (const place of places) {
    if (!conversationOf(place)) {
      missing.set(place.conversation_id, place);
    }
  }
  const loads = await Promise.allSettled(Array.from(missing.values(), download));
  const failed = loads.find((load) => load.status === 'rejected');
  if (failed && !ConnectionStore.connectedOverXMPP) {
    throw failed.reason;
  }
}

async function download(place: Place): Promise<unknown> {
  const { conversationsStore, csgConversationsStore } = StoreAwareModel.stores;
  if (place.conversation_type === CSG) {
    return csgConversationsStore.downloadConversationByJid(addressOf(place));
  }
  if (place.conversation_type !== INTERNAL_NOTE && place.conversation_type !== SUB_CONVERSATION) {
    return conversationsStore.downloadConversationById(place.conversation_id);
  }
  // It is loaded with its parent conversation.
  const chat = await getChatClient();
  const { parent_conv_id = '', parent_conv_host } = (await chat.getRoomInfo(addressOf(place))).configuration;
  return place.conversation_type === INTERNAL_NOTE
    ? csgConversationsStore.downloadConversationByJid(`${parent_conv_id}@${parent_conv_host}`)
    : conversationsStore.downloadConversationById(parent_conv_id);
}

/** The author's address. */
export function senderJidOf({ remote, from }: Hit): Addr | undefined {
  const address = remote || from?.full;
  return address && getUserJidFromFullJid(address);
}

/** In the background: the names are shown once they are loaded. */
export function loadSendersOf(hits: readonly Hit[]): void {
  const { conversationPeopleStore } = StoreAwareModel.stores;
  conversationPeopleStore.loadAuthors(hits.map((hit) => ({ from: senderJidOf(hit) })));
}
