import { createCustomError, handleApiError } from '../../app/errors/apiErrors';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyPerson } from '../../people/AnyPerson';
import type { Contact } from '../../people/contacts/Contact';
import { isUserOfService } from '../../people/contacts/isUserOfService';
import { MEMBER_TYPES } from '../../people/members/memberTypes';
import type { Conversation } from './Conversation';

const LOOK_UP_PATIENCE_MS = 3000;

/**
 * The chat with a person, who is invited first when nothing would reach them. Shows why that fails, unless the caller
 * deals with it.
 */
export async function createNewOneToOneConversationWithInvite({
  person,
  errorHandled = false,
}: {
  person: AnyPerson;
  errorHandled?: boolean;
}): Promise<Conversation> {
  const { conversationPeopleStore, conversationsStore } = StoreAwareModel.stores;
  if (isContact(person)) {
    await lookUpAgain(person);
  }
  const isUser = isUserOfService(person);
  const chat = isUser ? undefined : await findChat(person);
  if (!isUser && !chat) {
    await invite(person, errorHandled);
  }
  if (isContact(person) && person.jid && !person.conversationPerson) {
    await conversationPeopleStore.getConversationPeopleDetailsByJid([person.jid]);
  }
  const member = isContact(person) ? person.conversationPerson : person;
  if (!member?.jid) {
    throw createCustomError({ cancelled: true });
  }
  // Who was invited as a customer, and uses an account by now, has another address.
  return conversationsStore.initOutgoingConversation([chat?.jid ? { jid: chat.jid.bare } : member]);
}

/** Their number may have passed to somebody else. Timeout: who is known can be written to on a dead line, too. */
async function lookUpAgain(contact: Contact): Promise<void> {
  const isLookedUp = StoreAwareModel.stores.contactsStore.lookUpAgain(contact);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isTooLate = new Promise<void>((resolve) => {
    timer = setTimeout(resolve, LOOK_UP_PATIENCE_MS);
  });
  await (contact.jid ? Promise.race([isLookedUp, isTooLate]) : isLookedUp);
  clearTimeout(timer);
}

function isContact(person: AnyPerson): person is Contact {
  return person.type === MEMBER_TYPES.CONTACT;
}

async function findChat(person: AnyPerson): Promise<Conversation | undefined> {
  const { conversationsStore } = StoreAwareModel.stores;
  const jid = isContact(person) ? person.participantJid : person.jid;
  if (!jid) {
    return undefined;
  }
  const held = conversationsStore.getConversationByJid(jid);
  if (held && !held.isNew) {
    return held;
  }
  return conversationsStore.downloadChatConversationByMemberJid(jid).catch(() => undefined);
}

async function invite(person: AnyPerson, errorHandled: boolean): Promise<void> {
  try {
    await StoreAwareModel.stores.inviteStore.inviteToConversation({ people: [person] });
  } catch (error) {
    handleApiError({ error, errorHandled });
    throw error;
  }
}
