import { createCustomError, handleApiError } from '../../app/errors/apiErrors';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import type { Contact } from '../../people/contacts/Contact';
import { MEMBER_TYPES } from '../../people/members/memberTypes';
import type { Conversation } from './Conversation';

type Invitee = ConversationPerson | Contact;

/** The chat with a person, who is invited first when nothing would reach them. */
export async function createNewOneToOneConversationWithInvite({
  person,
}: {
  person: Invitee;
}): Promise<Conversation> {
  const { conversationPeopleStore, conversationsStore } = StoreAwareModel.stores;
  if (!isUser(person) && !(await hasChat(person))) {
    await invite(person);
  }
  if (isContact(person) && person.jid && !person.conversationPerson) {
    await conversationPeopleStore.getConversationPeopleDetailsByJid([person.jid]);
  }
  const member = isContact(person) ? person.conversationPerson : person;
  if (!member?.jid) {
    throw createCustomError({ cancelled: true });
  }
  return conversationsStore.initOutgoingConversation([member]);
}

function isContact(person: Invitee): person is Contact {
  return person.type === MEMBER_TYPES.CONTACT;
}

function isUser(person: Invitee): boolean {
  return isContact(person)
    ? !!person.userJid
    : person.type === MEMBER_TYPES.USER || person.type === MEMBER_TYPES.LIMITED_USER;
}

async function hasChat(person: Invitee): Promise<boolean> {
  const { conversationsStore } = StoreAwareModel.stores;
  const jid = isContact(person) ? person.participantJid : person.jid;
  if (!jid) {
    return false;
  }
  const held = conversationsStore.getConversationByJid(jid);
  if (held && !held.isNew) {
    return true;
  }
  return conversationsStore.downloadChatConversationByMemberJid(jid).then(Boolean, () => false);
}

async function invite(person: Invitee): Promise<void> {
  try {
    await StoreAwareModel.stores.inviteStore.inviteToConversation({ people: [person] });
  } catch (error) {
    handleApiError({ error });
    throw error;
  }
}
