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
import type { CsgConversation } from '../conversations/CsgConversation';
import { createNewOneToOneConversationWithInvite } from '../conversations/createNewOneToOneConversationWithInvite';
import { changedConversationMessages } from '../conversations/texts';

/**
 * The conversation to which a message goes that is written in this one, made ready for it. `isLate`: it goes out by
 * itself, some time after the user has sent it.
 */
export async function getRecipient<Kind extends AnyConversation>(
  written: Kind,
  { isSms = false, isLate = false } = {},
): Promise<Kind> {
  const conversation: AnyConversation = written;
  if (conversation.isCSG) {
    await (isLate && conversation.type === 'one-to-one'
      ? keepOrTake(conversation)
      : takeIfNobodyHas(conversation));
    return written;
  }
  if (conversation.isSubConversation) {
    return (conversation.isNew ? await beginSubtopic(conversation) : conversation) as Kind;
  }
  await reopenMergeView(conversation);
  // An SMS goes to the number itself, whoever has it.
  return (isSms ? conversation : await getChatWithOwner(conversation)) as Kind;
}

/** Whoever answers a customer takes the conversation. */
async function takeIfNobodyHas(conversation: CsgConversation): Promise<void> {
  const { csgConversationsStore: store } = StoreAwareModel.stores;
  if (!conversation.isAssigned) {
    await store.assignConversation(conversation);
  } else if (conversation.isCloseable && ConnectionStore.connectedOverXMPP && !store.listDownload.isCurrent) {
    // Race: the connection is just back, and a colleague may have got the customer meanwhile. Should it be lost again, the
    // next one asks before it sends anything.
    const isMine = await store.isStillMine(conversation).catch(() => true);
    if (!isMine) {
      throw createConflict(changedConversationMessages.changedHands);
    }
  }
}

/** Fails when a colleague answers the customer by now, or nobody is to answer any more. */
async function keepOrTake(conversation: CsgConversation): Promise<void> {
  const seen = { ...conversation.seen, assigned: undefined, suggested: undefined, isClosed: false };
  await StoreAwareModel.stores.csgConversationsStore.assignConversation(conversation, seen);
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
      // The same for everybody: who answers in the same moment brings one, too.
      id: `copy-of-${parentConversationMsgId}`,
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
