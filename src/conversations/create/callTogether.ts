/*
 * Starts a group call in a fresh group. `memberOf` decides who can join the group, and `inviteeOf`
 * builds on it to decide how each person is rung, so a person can be called by number without
 * being a member.
 */
import type { CallInvitee } from 'core-client';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Call } from '../../calls/call/Call';
import {
  enterConference,
  GROUP_CALL_PARTICIPANT_TYPES,
  startGroupCall,
} from '../../calls/options/groupCalls';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { Contact } from '../../people/contacts/Contact';
import { Participant } from '../../people/customers/Participant';
import type { Candidate } from '../peopleSelector/Candidate';
import { dissolveGroup } from './dissolveGroup';

const { USER, PARTICIPANT, NUMBER } = GROUP_CALL_PARTICIPANT_TYPES;

/** Creates a group of the people and calls all of them, unless the user has called it off before anybody's phone rings. */
export async function callTogether(
  people: readonly Candidate[],
  isCalledOff = () => false,
): Promise<Call | undefined> {
  const { conversationsStore } = StoreAwareModel.stores;
  const members = people.flatMap((person) => memberOf(person) ?? []);
  const group = await conversationsStore.initOutgoingGroupConversation(members);
  // Asked before and again after the token request, because the user can leave during either wait.
  // Past the second check the call goes ahead.
  const token = isCalledOff() ? undefined : await startGroupCall(group.id);
  if (!token || isCalledOff()) {
    await dissolveGroup(
      group,
      members.flatMap(({ jid }) => jid ?? []),
    );
    return undefined;
  }
  return enterConference(token, group.id, people.flatMap(inviteeOf));
}

/**
 * Somebody picked directly is taken as is; the person behind a contact must also have
 * `canBeCalled`.
 */
function memberOf(person: Candidate): ConversationPerson | undefined {
  const member = person instanceof Contact ? person.conversationPerson : person;
  return member && (member === person || member.canBeCalled) ? member : undefined;
}

/**
 * A chat address wins over a phone number. The empty array makes `flatMap` skip people who have
 * neither.
 */
function inviteeOf(person: Candidate): CallInvitee | [] {
  const member = memberOf(person);
  if (member?.jid) {
    const participant_type = member instanceof Participant ? PARTICIPANT : USER;
    return { participant_type, participantid: member.jid };
  }
  const number = person instanceof Contact && person.dataToConversationInvite.phoneNumber;
  return number ? { participant_type: NUMBER, participantid: number } : [];
}
