/*
 * Finds the title and the text of a message's notification, and whether the message mentions the
 * user. titleOf goes from the plain case to the special ones: a direct conversation has its own
 * name, then come internal notes, subtopics and groups, each with one wording for the tray and one
 * for the banner. People and parent conversations are looked up in the stores at the time of the
 * call, so the result depends on what is loaded by then.
 */
import { getUserJidFromFullJid } from '../app/addresses/jidUtils';
import { intl } from '../app/language/intl';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { getMessageLine } from '../conversations/list/lastMessageLine';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import type { Conversation } from '../messaging/conversations/Conversation';
import type { CsgConversation } from '../messaging/conversations/CsgConversation';
import type { Message } from '../messaging/messages/Message';
import { getMessageTextDesc } from '../messaging/messages/messageTextDesc';
import { notificationsMessages } from './texts';

/** Whether the message mentions the user. */
export function mentionsUser({ references }: Message): boolean {
  const { jid } = StoreAwareModel.stores.userStore;
  // The whole address has to be equal; other kinds of reference, such as files, don't count.
  return references.some(({ type, uri }) => type === 'mention' && uri === jid);
}

/** Names the author where the title doesn't: a colleague's answer stands below the customer's name, too. */
export function textOf(message: Message, conversation: AnyConversation): string {
  return conversation.isCSG ? getMessageLine(message, conversation) : (getMessageTextDesc(message) ?? '');
}

/**
 * Names the author, and in groups the conversation. In the phone's tray it has to say more than in a banner over the app.
 */
export function titleOf(message: Message, conversation: AnyConversation, isOutOfApp: boolean): string {
  if (!conversation.isGroup && !conversation.isSubConversation) {
    return conversation.name;
  }
  const { conversationPeopleStore } = StoreAwareModel.stores;
  const author = conversationPeopleStore.getConversationPersonByJid(
    getUserJidFromFullJid(message.from ?? ''),
  );
  // Callers have to cope with an empty title.
  if (author.isUnknown) {
    return '';
  }
  // For Ingrid Dahl, user is "Ingrid" if isPeopleOnlyFirstName accepts that name, or else "Ingrid
  // Dahl". The banners take firstName without this check. Someone without a first name has the
  // full name in both.
  const firstName = author.firstName || author.name;
  const isFirstNameEnough = author.firstName && conversation.isPeopleOnlyFirstName(author.firstName);
  const user = isFirstNameEnough ? firstName : author.name;

  if (conversation.isInternalNote) {
    // Empty when the parent isn't loaded; the title is then built without the customer's name.
    const participant = parentOf(conversation)?.participant?.name ?? '';
    return isOutOfApp
      ? intl.formatMessage(notificationsMessages.newInternalNoteMessageOutOfApp, {
          user: author.name,
          participant,
        })
      : intl.formatMessage(notificationsMessages.newInternalNoteMessageInApp, { firstName });
  }
  if (conversation.isSubtopic) {
    const group = parentOf(conversation)?.name ?? '';
    return isOutOfApp
      ? intl.formatMessage(notificationsMessages.newSubTopicMessageOutOfApp, { user, group })
      : intl.formatMessage(notificationsMessages.newSubTopicMessageInApp, { firstName, group });
  }
  const group = conversation.name;
  const isMention = mentionsUser(message);
  if (isOutOfApp) {
    const { newGroupMentionOutOfApp, newGroupMessageOutOfApp } = notificationsMessages;
    return intl.formatMessage(isMention ? newGroupMentionOutOfApp : newGroupMessageOutOfApp, { user, group });
  }
  const { newGroupMentionInApp, newGroupMessageInApp } = notificationsMessages;
  // Only this title holds the text as well: for a file it ends in ": plan B.pdf".
  return intl.formatMessage(isMention ? newGroupMentionInApp : newGroupMessageInApp, {
    firstName,
    group,
    message: textOf(message, conversation),
  });
}

/** The conversation in which a subtopic or an internal note stands, if it is loaded. */
export function parentOf(conversation: Conversation): Conversation | CsgConversation | undefined {
  const { conversationsStore, csgConversationsStore } = StoreAwareModel.stores;
  // Notes belong to customers' conversations, which are in a store of their own.
  return (conversation.isInternalNote ? csgConversationsStore : conversationsStore).getConversationById(
    conversation.parentConversationId,
  );
}
