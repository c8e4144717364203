import type { Addr, ConferenceMember as ConferenceMemberRecord } from 'core-client';
import { action, runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { untilDone } from '../../app/connection/untilDone';
import { getCoreClient } from '../../app/session/coreClient';
import { CallPart } from './CallPart';

/** Somebody in a group call. One of the last three fields is set. */
export interface ConferenceMember {
  /** Address or number. */
  readonly id: string;
  readonly muted: boolean;
  /** Of the team. */
  readonly userJid?: Addr;
  /** A customer. */
  readonly participantJid?: Addr;
  readonly number?: string;
}

/** How the service names the kind of a customer, or guest. */
const CUSTOMER = 'participant';

/** The members of a group call, and who of them is muted. The user's own microphone is muted by the service, too. */
export class Conference extends CallPart {
  /** Counts the events about the members. Stale response: a list that was asked for before the last one. */
  private changes = 0;

  /** Loads the members, and retries until they are there. */
  async follow(): Promise<void> {
    const load = async () => {
      if (!this.call.hasEnded) {
        await this.load();
      }
    };
    await untilDone(load).catch(() => {});
  }

  async load(): Promise<void> {
    const { call } = this;
    const { userIsGuest, jid: own } = this.stores.userStore;
    const { changes } = this;
    const { Call: service } = await getCoreClient();
    const { participants = [], sip_token } = await service.getGroupCallInfo(call.groupConversationId!);
    if (changes !== this.changes) {
      return this.load();
    }
    const members = participants.map(memberOfRecord);
    runInAction(() => {
      call.sipToken = sip_token;
      // The service lists the user by number when they are in the call by phone.
      const isMissing = call.activeSession && !members.some(({ id }) => id === own);
      call.conferenceMembers = isMissing
        ? [...members, memberOf(own, userIsGuest ? CUSTOMER : '', false)]
        : members;
      call.useAudio = !call.conferenceMembers.find(({ id }) => id === own)?.muted;
      call.conferenceMembersLoadState = LOAD_STATES.LOADED;
    });
    await this.loadPeople(members);
  }

  async add(id: string, type: string): Promise<void> {
    const { call } = this;
    this.changes++;
    if (call.conferenceMembers.some((member) => member.id === id)) {
      return;
    }
    const member = memberOf(id, type, false);
    call.conferenceMembers = [...call.conferenceMembers, member];
    await this.loadPeople([member]);
  }

  remove(id: string): void {
    this.changes++;
    this.call.conferenceMembers = this.call.conferenceMembers.filter((member) => member.id !== id);
  }

  async toggleMute(id: string): Promise<void> {
    const { call } = this;
    if (!call.conferenceMembersLoaded) {
      await this.load();
    }
    const member = call.conferenceMembers.find((one) => one.id === id);
    if (!member) {
      return;
    }
    const { Call: service } = await getCoreClient();
    const request = {
      sipToken: call.sipToken!,
      conversationId: call.groupConversationId!,
      confParticipantId: id,
    };
    this.markMuted(id, !member.muted);
    try {
      await (member.muted
        ? service.unmuteGroupCallParticipant(request)
        : service.muteGroupCallParticipant(request));
    } catch (error) {
      this.markMuted(id, member.muted);
      throw error;
    }
  }

  /** Race: only when they are in the list, so that nobody who leaves meanwhile is missed. Screens hide them till then. */
  private async loadPeople(members: readonly ConferenceMember[]): Promise<void> {
    const jids = members.flatMap(({ participantJid, userJid }) => participantJid ?? userJid ?? []);
    await this.stores.conversationPeopleStore.getConversationPeopleDetailsByJid(jids).catch(() => {});
  }

  @action markMuted(id: string, muted: boolean): void {
    const { call } = this;
    this.changes++;
    const isThere = call.conferenceMembers.some((member) => member.id === id);
    call.conferenceMembers = call.conferenceMembers.map((member) =>
      member.id === id ? { ...member, muted } : member,
    );
    if (isThere && id === this.stores.userStore.jid) {
      call.useAudio = !muted;
    }
  }
}

function memberOfRecord(record: ConferenceMemberRecord): ConferenceMember {
  const { conf_participant_id, conf_participant_type, admin_mute, participant_mute } = record;
  return memberOf(
    conf_participant_id,
    conf_participant_type,
    admin_mute === 'yes' || participant_mute === 'yes',
  );
}

function memberOf(id: string, type: string, muted: boolean): ConferenceMember {
  switch (type) {
    case 'phonenumber':
      return { id, muted, number: id };
    case CUSTOMER:
      return { id, muted, participantJid: id };
    default:
      return { id, muted, userJid: id };
  }
}
