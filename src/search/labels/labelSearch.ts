/*
 * Collects the regular and the CSG conversations and messages that carry labels of one type. The
 * type is first resolved to label ids, then the requests run side by side, and their answers are
 * brought into common shapes: places for conversations, hits for messages. The conversations
 * behind both are downloaded before the result is built, because the lookups at the end don't wait
 * for anything.
 */
import type { Id } from 'core-client';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ConversationKind } from '../../messaging/conversations/conversationKind';
import { conversationOf, downloadConversationsOf, loadSendersOf, type Place } from '../conversationsOfHits';
import { type FoundConversation, type FoundMessage, foundMessage, foundNamed } from '../SearchResultItem';

/**
 * The answer when a request for conversations fails. The requests for messages have no such
 * fallback, so a failure there rejects the whole search.
 */
const NOTHING = { items: [] };

export interface LabelledResults {
  conversations: readonly FoundConversation[];
  messages: readonly FoundMessage[];
}

/** The conversations and messages with a label of that type, those with colleagues first. */
export async function getLabelsSearchResults(labelTypeId: Id): Promise<LabelledResults> {
  const { accountStore, userStore } = StoreAwareModel.stores;
  // Noted before the first wait and compared after the last one, so a result isn't delivered after
  // the user has changed in between.
  const session = userStore.uniqueLocalId;
  const [{ LabelService }, chat] = await Promise.all([getCoreClient(), getChatClient()]);
  const labelIds = (await LabelService.getLabelsByLabelTypeId(labelTypeId)).map(({ id }) => id);
  const team_jid = accountStore.teamJid ?? '';
  const [regular, csg, ofRegular, ofCsg] = await Promise.all([
    chat.getConversationsWithLabels(labelIds).catch(() => NOTHING),
    chat.CSG.conversationsInTeam({ team_jid, filters: { labelIds } }).catch(() => NOTHING),
    chat.getMessagesByLabelIds(labelIds),
    chat.CSG.getMessages({ labelIds }),
  ]);
  const places: Place[] = [
    ...(regular.items ?? []).map(({ id, jid, type }) => ({
      conversation_id: id,
      conv_host: jid.domain,
      conversation_type: type === 'group' ? ConversationKind.GROUP : ConversationKind.ONE_2_ONE,
    })),
    ...csg.items.map(({ id, host }) => ({
      conversation_id: id,
      conv_host: host,
      conversation_type: ConversationKind.CSG,
    })),
  ];
  const hits = [...(ofRegular.messages ?? []), ...(ofCsg.messages ?? [])];
  loadSendersOf(hits);
  await downloadConversationsOf([...places, ...hits]);
  userStore.throwIfOtherUser(session);
  // A place whose conversation isn't found is left out, while a hit without one stays, with an
  // undefined conversation.
  return {
    conversations: foundNamed(
      'conversation',
      places.flatMap((place) => conversationOf(place) ?? []),
    ),
    messages: hits.map((hit) => foundMessage(hit, conversationOf(hit))),
  };
}
