import { runInAction } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { createConflict } from '../../app/errors/conflict';
import { makeLocalId } from '../../app/localId';
import { getChatClient } from '../../app/session/coreClient';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { MEMBER_TYPES } from '../../people/members/memberTypes';
import type { AnyConversation } from '../conversations/AnyConversation';
import type { Conversation } from '../conversations/Conversation';
import type { CsgConversation, SeenCase } from '../conversations/CsgConversation';
import { createNewOneToOneConversationWithInvite } from '../conversations/createNewOneToOneConversationWithInvite';
import { changedConversationMessages } from '../conversations/texts';
import { idOfCopy } from '../messages/answeredCopy';

/**
 * The conversation to which a message goes that is written in this one, made ready for it. `seen`: whose customer it was
 * when the user has sent it, if that was some time ago.
 */
export async function getRecipient<Kind extends AnyConversation>(
  written: Kind,
  { isSms = false, seen }: { isSms?: boolean; seen?: SeenCase | undefined } = {},
): Promise<Kind> {
  const conversation: AnyConversation = written;
  if (conversation.isCSG) {
    await takeIfNobodyHas(conversation, seen);
    return written;
  }
  if (conversation.isSubConversation) {
    return (conversation.isNew ? await beginSubtopic(conversation) : conversation) as Kind;
  }
  await reopenMergeView(conversation);
  // An SMS goes to the number itself, whoever has it.
  return (isSms ? conversation : await getChatWithOwner(conversation)) as Kind;
}

/** Whoever answers a customer takes the conversation. Fails when a colleague has got it since. */
async function takeIfNobodyHas(conversation: CsgConversation, seen = conversation.seen): Promise<void> {
  const { csgConversationsStore: store } = StoreAwareModel.stores;
  if (!seen.assigned) {
    await store.assignConversation(conversation, seen);
    return;
  }
  // Race: the connection is just back, and the app has yet to hear what has happened meanwhile. Without one, the next
  // connection asks before it sends anything.
  const isUnsure = ConnectionStore.connectedOverXMPP && !store.isUpToDate(conversation);
  const isAsSeen =
    conversation.assignedPerson?.jid === seen.assigned &&
    (!isUnsure || (await store.isStillMine(conversation).catch(() => true)));
  if (!isAsSeen) {
    throw createConflict(changedConversationMessages.changedHands);
  }
}

/**
 * Race: a colleague may get the customer while the user chooses a file, or while it is uploaded. `seen`: whose customer it
 * was when the user has sent it.
 */
export function throwIfTaken(conversation: AnyConversation, seen?: SeenCase): void {
  if (!conversation.isCSG || !conversation.canTakeOver) {
    return;
  }
  if (!seen?.assigned || conversation.assignedPerson?.jid !== seen.assigned) {
    throw createConflict(changedConversationMessages.changedHands);
  }
}

/** It begins with a copy of the message to which it belongs, as the new one here shows it already. */
async function beginSubtopic(begun: Conversation): Promise<Conversation> {
  const { conversationsStore, userStore } = StoreAwareModel.stores;
  const { messages, parentConversationId, parentConversationMsgId } = begun;
  const group = conversationsStore.getConversationById(parentConversationId);
  const [opening] = messages;
  if (!group || !opening) {
    throw new Error('The message to answer is not there');
  }
  // An earlier try may have got as far as this, or somebody else was quicker.
  const known = conversationsStore
    .getSubConversationsOf(group.id)
    .find((one) => one.parentConversationMsgId === parentConversationMsgId);
  const subtopic =
    known ??
    (await conversationsStore.createSubConversation(group, parentConversationMsgId)).subConversation!;
  if (subtopic.isEmpty) {
    const { body = '', from, references } = opening;
    await conversationsStore.createMessage(subtopic, {
      id: idOfCopy(opening),
      from: userStore.jid,
      body,
      references,
      data: { parent_message_from: from },
    });
    // Race: somebody else may have begun it already, with answers that this device has missed.
    conversationsStore.getMessagesForConversation({ conversation: subtopic });
    // Only the group's record tells how many they are.
    conversationsStore.downloads.renew(group.id);
  }
  return subtopic;
}

/** What the service has not joined comes back by itself with what is written in it. */
async function reopenMergeView(conversation: Conversation): Promise<void> {
  const { closed, conversationsInMergeView, isTempMergeView, mergeViewId } = conversation;
  if (!closed || !mergeViewId || isTempMergeView) {
    return;
  }
  const reopen = async () => {
    const chat = await getChatClient();
    await chat.reopenMergeView(mergeViewId);
    runInAction(() => {
      for (const conversation of conversationsInMergeView) {
        conversation.closed = false;
      }
    });
  };
  if (ConnectionStore.connectedOverXMPP) {
    await reopen();
  } else {
    // Until then the text would be nowhere to be seen.
    untilAnswered(reopen);
  }
}

/** What is written to a phone number goes to whoever has it, and both conversations are shown as one. */
async function getChatWithOwner(conversation: Conversation): Promise<Conversation> {
  const { conversationWithPhone, isConversationWithPhone, joinedChat } = conversation;
  if (!isConversationWithPhone || !conversationWithPhone) {
    return conversation;
  }
  // The service may know the owner before the app does.
  if (joinedChat) {
    return joinedChat;
  }
  const owner = conversationWithPhone.type === MEMBER_TYPES.PHONE_NUMBER && conversationWithPhone.owner;
  const chat = await createNewOneToOneConversationWithInvite({ person: owner || conversationWithPhone });
  if (chat !== conversation) {
    runInAction(() => {
      if (!conversation.mergeViewId) {
        conversation.setTempMergeViewId(makeLocalId());
      }
      chat.setTempMergeViewId(conversation.mergeViewId!);
    });
  }
  return chat;
}
