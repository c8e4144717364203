import type { Addr } from 'core-client';
import { handleApiError } from '../../app/errors/apiErrors';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';

/**
 * Removes a member from the group and closes the screen. When it was the user, the group's other screens are closed as
 * well.
 */
export async function removeFromGroup(
  group: Conversation,
  jid: Addr | null,
  navigation: ScreenNavigation,
): Promise<void> {
  const { navigationStore, userStore } = StoreAwareModel.stores;
  const isUserItself = jid === userStore.jid;
  if (!group.usersInGroup.some((member) => member.jid === jid)) {
    // Duplicate: the removal is already waiting for a connection.
    return;
  }
  try {
    await group.removePerson({ jid });
  } catch (error) {
    handleApiError({ error });
    return;
  }
  if (!navigation.isOnTop) {
    return;
  }
  if (isUserItself) {
    navigationStore.goBackOrNavigateTo('Conversations');
  } else {
    navigation.goBack();
  }
}
