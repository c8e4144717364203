import type { Conversation } from './Conversation';

/** Keeps the first conversation of each merge view, and all that are in none. */
export function reduceConversationsByMergeViews(conversations: readonly Conversation[]): Conversation[] {
  const seen = new Set<string>();
  return conversations.filter(
    ({ mergeViewId }) => !mergeViewId || (!seen.has(mergeViewId) && seen.add(mergeViewId)),
  );
}
