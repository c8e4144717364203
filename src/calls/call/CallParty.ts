import type { Addr, Id } from 'core-client';
import { action } from 'mobx';
import { ChatHosts } from '../../app/addresses/chatHosts';
import { isPhoneNumberJid } from '../../app/addresses/jidUtils';
import { splitJid } from '../../app/addresses/persistedJid';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { Participant } from '../../people/customers/Participant';
import { PhoneNumberPerson } from '../../people/members/PhoneNumberPerson';
import { Person } from '../../people/team/Person';
import { CALL_RECIPIENT_TYPES, type CallRecipientType } from '../callConstants';
import type { CallOptions } from './Call';
import { CallPart } from './CallPart';
import { readCallerId } from './callerId';

const { PERSON, PARTICIPANT, NUMBER, CONFERENCE, UNKNOWN } = CALL_RECIPIENT_TYPES;

/** Before the room's address in the address of a group that calls. */
const GROUP_PREFIX = 'team.';
const CONFERENCE_PREFIX = 'cr';

/** Finds out who is on the other side of a call. */
export class CallParty extends CallPart {
  get person(): ConversationPerson | undefined {
    const { jid, type } = this.call;
    return type === CONFERENCE
      ? undefined
      : this.stores.conversationPeopleStore.getConversationPersonByJid(jid);
  }

  get name(): string {
    const { callerId, groupConversationId, jid, type } = this.call;
    if (callerId) {
      return callerId;
    }
    if (type === NUMBER) {
      const { local } = splitJid(jid);
      return local.startsWith('+') ? local : `+${local}`;
    }
    const group = this.stores.conversationsStore.getConversationById(groupConversationId);
    if (type === CONFERENCE && group) {
      return group.name;
    }
    const { person } = this;
    return person && !person.isUnknown ? person.name : '';
  }

  /** Takes the name and the picture from a call's caller-id text. */
  @action setCallerId(text?: string): void {
    const { call } = this;
    const { name, avatarUrl } = readCallerId(text);
    call.callerId = name ?? call.callerId;
    call.tempAvatarUrl = avatarUrl ?? call.tempAvatarUrl;
  }

  /** The other side may have transferred the call to somebody else. */
  @action setPartner({ jid = '', type = UNKNOWN }: CallOptions, callerId?: string): void {
    const { call } = this;
    if (!jid || jid === call.jid || call.type === CONFERENCE || type === CONFERENCE) {
      return;
    }
    call.jid = jid;
    call.callerId = '';
    call.tempAvatarUrl = undefined;
    this.setCallerId(callerId);
    call.type = type === UNKNOWN ? this.typeOfAddress() : type;
    this.load();
  }

  typeOfAddress(): CallRecipientType {
    const { jid } = this.call;
    // A colleague may be called Craig.
    const isPerson = splitJid(jid).domain === ChatHosts.ONE_TO_ONE_HOST;
    if (jid.startsWith(GROUP_PREFIX) || (jid.startsWith(CONFERENCE_PREFIX) && !isPerson)) {
      return CONFERENCE;
    }
    if (isPhoneNumberJid(jid)) {
      return NUMBER;
    }
    const person = this.stores.conversationPeopleStore.getConversationPersonByJid(jid);
    return person.isUnknown ? UNKNOWN : typeOfPerson(person);
  }

  /** Loads whose name the call shows. Never fails: the call then goes on without a name. */
  async load(): Promise<void> {
    const { call, stores } = this;
    const { groupConversationId, jid, type } = call;
    try {
      if (type === UNKNOWN) {
        await stores.conversationPeopleStore.getConversationPeopleDetailsByJid([jid]);
        call.type = typeOfPerson(stores.conversationPeopleStore.getConversationPersonByJid(call.jid));
      } else if (groupConversationId && !stores.conversationsStore.getConversationById(groupConversationId)) {
        await stores.conversationsStore.downloadConversationById(groupConversationId);
      }
    } catch {}
  }
}

export function typeOfPerson(person: unknown): CallRecipientType {
  if (person instanceof Person) {
    return PERSON;
  }
  if (person instanceof Participant) {
    return PARTICIPANT;
  }
  return person instanceof PhoneNumberPerson ? NUMBER : UNKNOWN;
}

/** The id of the group that calls from this address. */
export function groupOfAddress(jid: Addr): Id | undefined {
  return jid.startsWith(GROUP_PREFIX) ? splitJid(jid.slice(GROUP_PREFIX.length)).local : undefined;
}
