/*
 * Rebuilds a conversation around one found message. The message's record is looked up first,
 * because its archive id is the point from which a page is loaded on each side. The three parts
 * then go in together, and suggested answers and a sync of newer messages follow.
 */
import { runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import type { ConversationBase } from '../conversations/ConversationBase';
import { getMessageDetailsByArchiveId } from '../messages/getMessageDetailsByArchiveId';
import type { Message } from '../messages/Message';
import { loadSuggestedAnswers, type MessageLoader, readPage } from './MessageLoader';

const NEIGHBOURS = 20;

/** Shows a message that a search has found, with its neighbours. Never fails. */
export async function showFoundMessage<Kind extends ConversationBase>(
  loader: MessageLoader<Kind>,
  conversation: Kind | undefined,
  message: Message,
): Promise<void> {
  try {
    if (!conversation) {
      throw new Error(`The conversation ${message.convId} of a searched message isn't there`);
    }
    const record = await getMessageDetailsByArchiveId(message);
    // Without a record there is no archive id to load around, so the conversation stays as it was.
    if (!record) {
      return;
    }
    const { archiveId } = record;
    const older = await loader.loadPage({ conversation, limit: NEIGHBOURS, before: archiveId });
    const newer = await loader.loadPage({ conversation, limit: NEIGHBOURS, after: archiveId });
    const found = readPage({ messages: [record] }, conversation);
    runInAction(() => {
      // Only a missing flag becomes true here; an explicit false is kept.
      conversation.isExploited = older.resultsExploited ?? true;
      conversation.isExploitedToEnd = newer.resultsExploited ?? true;
      conversation.loadingStatus = LOAD_STATES.LOADING;
      conversation.appendMessages(
        [...older.messages, ...found.messages, ...newer.messages],
        [...older.markers, ...newer.markers],
        true,
      );
    });
    await loadSuggestedAnswers(conversation);
    conversation.loadingStatus = LOAD_STATES.LOADED;
    // Read after the append, so the sync starts from the rebuilt list.
    await loader.syncNewerMessages(conversation, conversation.lastLoadedXmppMessage?.archiveId);
  } catch (error) {
    console.error("The searched message can't be shown in its place", error);
  }
}
