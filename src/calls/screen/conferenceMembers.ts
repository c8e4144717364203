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

/** Those in a group call as the screen lists them: a customer only once it is known who it is. */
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
