import type { Addr, Id, MediaSession } from 'core-client';
import { action } from 'mobx';
import { ChatHosts } from '../../app/addresses/chatHosts';
import { isPhoneNumberJid } from '../../app/addresses/jidUtils';
import { splitJid } from '../../app/addresses/persistedJid';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { Participant } from '../../people/customers/Participant';
import { PhoneNumberPerson } from '../../people/members/PhoneNumberPerson';
import { Person } from '../../people/team/Person';
import { randomUUID } from '../../platform/device/randomUUID';
import { CALL_RECIPIENT_TYPES, CALL_STATES, type CallRecipientType, type CallState } from '../callConstants';
import { readCallerId } from './callerId';

const { PERSON, PARTICIPANT, NUMBER, CONFERENCE, UNKNOWN } = CALL_RECIPIENT_TYPES;

/** Before the room's address in the address of a group that calls. */
const GROUP_PREFIX = 'team.';
const CONFERENCE_PREFIX = 'cr';

export interface CallOptions {
  id?: Id;
  jid?: Addr;
  type?: CallRecipientType;
  groupConversationId?: Id;
  callerId?: string;
}

export interface EndOptions {
  error?: boolean;
  /** The other side has closed the media session already, or has never taken it. */
  terminatedByPeer?: boolean;
  /** The service has ended the call already. */
  terminatedFromEvent?: boolean;
}

/** With whom a call is, and how far it has come. */
export abstract class CallParty extends StoreAwareModel {
  /** Of its session, by which the service and the user's other devices know it, too. */
  readonly id: Id;
  /** The bare chat address of whom the user talks to: somebody else once the call has been handed on. */
  @observed accessor jid: Addr;
  readonly groupConversationId: Id | undefined;
  @observed accessor type: CallRecipientType;
  @observed accessor callerId: string;
  /** A picture that came with the call. */
  @observed accessor tempAvatarUrl: string | undefined;
  @observed accessor state: CallState | undefined;
  /** The other one's phone rings. */
  @observed accessor isRinging = false;
  /** Called from this device. */
  isInitiator = false;
  /** Made here to call somebody. */
  outSession: MediaSession | undefined;
  /** Carries the call. */
  activeSession: MediaSession | undefined;

  constructor({ id = randomUUID(), jid = '', type, groupConversationId, callerId = '' }: CallOptions = {}) {
    super();
    this.id = id;
    this.jid = jid;
    this.callerId = callerId;
    this.type = type && type !== UNKNOWN ? type : this.typeOfAddress();
    if (this.type === CONFERENCE) {
      const group = jid.startsWith(GROUP_PREFIX) ? splitJid(jid.slice(GROUP_PREFIX.length)).local : undefined;
      this.groupConversationId = groupConversationId ?? group;
      this.downloadConversation();
    } else if (this.type === UNKNOWN) {
      this.findOut();
    }
  }

  abstract end(options?: EndOptions): void;

  get hasEnded(): boolean {
    return this.hasEndedGracefully || this.hasEndedWithError || this.hasNoAnswer;
  }

  get hasEndedGracefully(): boolean {
    return this.state === CALL_STATES.ENDED;
  }

  get hasEndedWithError(): boolean {
    return this.state === CALL_STATES.ENDED_ERROR;
  }

  get hasNoAnswer(): boolean {
    return this.state === CALL_STATES.NO_ANSWER;
  }

  get isCallingIncoming(): boolean {
    return this.state === CALL_STATES.CALLING_INCOMING;
  }

  get isCallingOutgoing(): boolean {
    return this.state === CALL_STATES.CALLING_OUTGOING;
  }

  get isActive(): boolean {
    return this.state === CALL_STATES.ACTIVE;
  }

  get isOnHold(): boolean {
    return this.state === CALL_STATES.ON_HOLD;
  }

  get waitsForAnswer(): boolean {
    return this.isCallingOutgoing && this.isInitiator;
  }

  /** Lists show calls that go on, and no others. */
  get shouldRenderOnLists(): boolean {
    return this.isActive || this.isOnHold;
  }

  get activeParticipant(): ConversationPerson | undefined {
    return this.type === CONFERENCE
      ? undefined
      : this.stores.conversationPeopleStore.getConversationPersonByJid(this.jid);
  }

  /** What to call the other side; empty when nothing is known. */
  get activeParticipantName(): string {
    if (this.callerId) {
      return this.callerId;
    }
    if (this.type === NUMBER) {
      const { local } = splitJid(this.jid);
      return local.startsWith('+') ? local : `+${local}`;
    }
    const group = this.stores.conversationsStore.getConversationById(this.groupConversationId);
    if (this.type === CONFERENCE && group) {
      return group.name;
    }
    const { activeParticipant } = this;
    return activeParticipant && !activeParticipant.isUnknown ? activeParticipant.name : '';
  }

  /** Takes the name and the picture from a call's caller-id text. */
  @action setCallerId(text?: string): void {
    const { name, avatarUrl } = readCallerId(text);
    this.callerId = name ?? this.callerId;
    this.tempAvatarUrl = avatarUrl ?? this.tempAvatarUrl;
  }

  /** The other one may have handed the user on to somebody else. */
  @action setPartner({ jid = '', type = UNKNOWN }: CallOptions, callerId?: string): void {
    if (!jid || jid === this.jid || this.type === CONFERENCE || type === CONFERENCE) {
      return;
    }
    this.jid = jid;
    this.callerId = '';
    this.tempAvatarUrl = undefined;
    this.setCallerId(callerId);
    this.type = type === UNKNOWN ? this.typeOfAddress() : type;
    if (this.type === UNKNOWN) {
      this.findOut();
    }
  }

  mapConversationPersonToCallType(person: ConversationPerson): void {
    this.type = CallParty.getCallTypeBasedOnConversationPerson(person);
  }

  static getCallTypeBasedOnConversationPerson(person: unknown): CallRecipientType {
    if (person instanceof Person) {
      return PERSON;
    }
    if (person instanceof Participant) {
      return PARTICIPANT;
    }
    return person instanceof PhoneNumberPerson ? NUMBER : UNKNOWN;
  }

  private typeOfAddress(): CallRecipientType {
    const { jid } = this;
    // A colleague may be called Craig.
    const isPerson = splitJid(jid).domain === ChatHosts.ONE_TO_ONE_HOST;
    if (jid.startsWith(GROUP_PREFIX) || (jid.startsWith(CONFERENCE_PREFIX) && !isPerson)) {
      return CONFERENCE;
    }
    if (isPhoneNumberJid(jid)) {
      return NUMBER;
    }
    const person = this.stores.conversationPeopleStore.getConversationPersonByJid(jid);
    return person.isUnknown ? UNKNOWN : CallParty.getCallTypeBasedOnConversationPerson(person);
  }

  private async findOut(): Promise<void> {
    const { conversationPeopleStore } = this.stores;
    try {
      await conversationPeopleStore.getConversationPeopleDetailsByJid([this.jid]);
      this.mapConversationPersonToCallType(conversationPeopleStore.getConversationPersonByJid(this.jid));
    } catch {
      // The call goes on without a name.
    }
  }

  /** Loads the group's conversation, whose name the call shows. */
  private downloadConversation(): void {
    const { conversationsStore } = this.stores;
    const id = this.groupConversationId;
    if (id && !conversationsStore.getConversationById(id)) {
      conversationsStore.downloadConversationById(id).catch(() => {});
    }
  }
}
