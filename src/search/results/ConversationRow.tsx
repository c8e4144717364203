/*
 * Chooses the list item by the conversation's isCSG flag. The chosen item gets the bare navigate
 * function, not the whole navigation object, and this component adds no press handling of its own.
 */
import { ConversationListItem } from '../../conversations/list/ConversationListItem';
import { CsgConversationListItem } from '../../inbox/inboxes/CsgConversationListItem';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { FoundConversation } from '../SearchResultItem';

interface ConversationRowProps {
  searchData: FoundConversation;
  navigate: ScreenNavigation['navigate'];
}

/** A found conversation, with the same row as in its own list. */
export function ConversationRow({ searchData: { value }, navigate }: ConversationRowProps) {
  return value.isCSG ? (
    <CsgConversationListItem conversation={value} navigate={navigate} />
  ) : (
    <ConversationListItem conversation={value} navigate={navigate} />
  );
}
