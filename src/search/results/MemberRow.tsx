/*
 * Shows a colleague and leads to the chat with them. A press records the search entry, looks for
 * the chat in the store and downloads it if it isn't there. Depending on the outcome it opens that
 * chat or the screen for a new one.
 */
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { CONVERSATION_MODE } from '../../conversations/list/conversationMode';
import type { Person } from '../../people/team/Person';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { GlobalSearchService } from '../GlobalSearchService';
import type { FoundMember } from '../SearchResultItem';

interface MemberRowProps {
  searchData: FoundMember;
  navigation: ScreenNavigation;
}

export function MemberRow({ searchData, navigation }: MemberRowProps) {
  const { displayName, value } = searchData;
  return (
    <PersonListRow
      person={value}
      optionalPersonName={displayName}
      showLetter={false}
      useLetterPadding={false}
      onPress={() => navigateToConversationWithMember(value, navigation)}
    />
  );
}

/** Opens the chat with a colleague, or starts one. */
async function navigateToConversationWithMember(person: Person, navigation: ScreenNavigation): Promise<void> {
  const { conversationsStore } = StoreAwareModel.stores;
  const jid = person.jid ?? '';
  // Not awaited, so the chat doesn't have to wait until the entry is stored.
  GlobalSearchService.setRecentSearchEntry('MEMBER', person.id);
  // With a chat in the store the right side of `??` isn't evaluated, so nothing is awaited and the
  // chat opens even without a connection.
  const conversation =
    conversationsStore.getConversationByJid(jid) ??
    (await conversationsStore.downloadChatConversationByMemberJid(jid));
  // The user may have left the search during the download, and opening a chat now would pull them
  // away from where they went.
  if (!navigation.isOnTop) {
    return;
  }
  if (conversation) {
    navigation.navigate('Conversation', { conversation });
  } else {
    const { NEW_CHAT } = CONVERSATION_MODE;
    navigation.navigate('CreateConversation', {
      conversationMode: NEW_CHAT,
      transition: 'modal',
      user: person,
    });
  }
}
