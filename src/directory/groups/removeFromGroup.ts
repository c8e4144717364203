import type { Addr } from 'core-client';
import { handleApiError } from '../../app/errors/apiErrors';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';

/** Takes a member out of the group, and then leaves the screen: when it was the user, the group's others too. */
export async function removeFromGroup(
  group: Conversation,
  jid: Addr | null,
  navigation: ScreenNavigation,
): Promise<void> {
  const { navigationStore, userStore } = StoreAwareModel.stores;
  const isUserItself = jid === userStore.jid;
  if (!group.usersInGroup.some((member) => member.jid === jid)) {
    // On the way out already: without a connection that takes a while.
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
