import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import type { ConferenceMember } from '../call/Conference';

export interface ConferenceMemberRow {
  id: string;
  muted: boolean;
  /** A colleague or a customer. */
  person?: ConversationPerson;
  number?: string;
}

/** The members of a group call as the screen lists them. Customers are left out until their names are loaded. */
export function getMappedConferenceMembers(members: readonly ConferenceMember[]): ConferenceMemberRow[] {
  const { conversationPeopleStore } = StoreAwareModel.stores;
  return members.flatMap(({ id, muted, number, participantJid }): ConferenceMemberRow[] => {
    if (number) {
      return [{ id, muted, number }];
    }
    const person = conversationPeopleStore.getConversationPersonByJid(id);
    return participantJid && person.isUnknown ? [] : [{ id, muted, person }];
  });
}
