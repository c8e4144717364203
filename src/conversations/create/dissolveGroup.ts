import type { Addr } from 'core-client';
import { getChatClient } from '../../app/session/coreClient';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';

/** Takes back a group that was just created, so that it stands in nobody's list. */
export async function dissolveGroup(group: Conversation, members: readonly Addr[]): Promise<void> {
  const { conversationsStore, userStore } = StoreAwareModel.stores;
  if (members.length > 0) {
    const chat = await getChatClient();
    await chat.changeOccupants(
      members.map((jid) => ({ jid, affiliation: 'none' })),
      { to: group.jid!.bare, from: userStore.jid },
    );
  }
  await conversationsStore.archiveConversation(group);
}
