import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import type { ConferenceMember } from '../call/ConferenceCall';

export interface ConferenceMemberRow {
  id: string;
  muted: boolean;
  /** A colleague or a customer. */
  person?: ConversationPerson;
  number?: string;
}

/** Those in a group call as the screen lists them: a customer only once it is known who it is. */
export function getMappedConferenceMembers(members: readonly ConferenceMember[]): ConferenceMemberRow[] {
  const { participantsStore, peopleStore } = StoreAwareModel.stores;
  return members.flatMap(({ id, muted, number, participantJid, userJid }): ConferenceMemberRow[] => {
    if (participantJid) {
      const person = participantsStore.getParticipantByJid(participantJid);
      return person ? [{ id, muted, person }] : [];
    }
    return userJid
      ? [{ id, muted, person: peopleStore.getPersonByJid(userJid) }]
      : number
        ? [{ id, muted, number }]
        : [];
  });
}
