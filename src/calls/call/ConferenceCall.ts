import type { Addr, ConferenceMember as ConferenceMemberRecord, SipToken } from 'core-client';
import { action, runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { untilDone } from '../../app/connection/untilDone';
import { getCoreClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { CallParty } from './CallParty';

/** One of those who are in a group call. Which of the three last fields is set tells who it is. */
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

/** Who is in a group call, and who is muted there. The user's own microphone is muted by the service, too. */
export abstract class ConferenceCall extends CallParty {
  @observed accessor conferenceMembers: readonly ConferenceMember[] = [];
  @observed accessor conferenceMembersLoadState: 'NOT_LOADED' | 'LOADED' = LOAD_STATES.NOT_LOADED;
  /** The microphone is on. */
  @observed accessor useAudio = true;
  sipToken: SipToken | undefined;
  /** How often something was told of the members: a list that was asked for before is older. */
  private changes = 0;

  get conferenceMembersLoaded(): boolean {
    return this.conferenceMembersLoadState === LOAD_STATES.LOADED;
  }

  /** Asks until the members are there, since nobody else does. */
  async followConference(): Promise<void> {
    const load = async () => {
      if (!this.hasEnded) {
        await this.loadConferenceParticipants();
      }
    };
    await untilDone(load).catch(() => {});
  }

  async loadConferenceParticipants(): Promise<void> {
    const { userIsGuest, jid: own } = this.stores.userStore;
    const { changes } = this;
    const { Call: service } = await getCoreClient();
    const { participants = [], sip_token } = await service.getGroupCallInfo(this.groupConversationId!);
    if (changes !== this.changes) {
      return this.loadConferenceParticipants();
    }
    const members = participants.map(memberOfRecord);
    runInAction(() => {
      this.sipToken = sip_token;
      // Who is in the call by phone stands there with the number.
      const isMissing = this.activeSession && !members.some(({ id }) => id === own);
      this.conferenceMembers = isMissing
        ? [...members, memberOf(own, userIsGuest ? CUSTOMER : '', false)]
        : members;
      this.useAudio = !this.conferenceMembers.find(({ id }) => id === own)?.muted;
      this.conferenceMembersLoadState = LOAD_STATES.LOADED;
    });
    await this.loadPeople(members);
  }

  async addConferenceParticipant(id: string, type: string): Promise<void> {
    this.changes++;
    if (this.conferenceMembers.some((member) => member.id === id)) {
      return;
    }
    const member = memberOf(id, type, false);
    this.conferenceMembers = [...this.conferenceMembers, member];
    await this.loadPeople([member]);
  }

  onConferenceParticipantRemoved(id: string): void {
    this.changes++;
    this.conferenceMembers = this.conferenceMembers.filter((member) => member.id !== id);
  }

  onConferenceParticipantMuted(id: string): void {
    this.markMuted(id, true);
  }

  onConferenceParticipantUnmuted(id: string): void {
    this.markMuted(id, false);
  }

  async toggleMuteConferenceParticipant(id: string): Promise<void> {
    if (!this.conferenceMembersLoaded) {
      await this.loadConferenceParticipants();
    }
    const member = this.conferenceMembers.find((one) => one.id === id);
    if (!member) {
      return;
    }
    const { Call: service } = await getCoreClient();
    const request = {
      sipToken: this.sipToken!,
      conversationId: this.groupConversationId!,
      confParticipantId: id,
    };
    await (member.muted
      ? service.unmuteGroupCallParticipant(request)
      : service.muteGroupCallParticipant(request));
    this.markMuted(id, !member.muted);
  }

  /** After they stand in the list, so that nobody's coming and going is missed; the screens leave them out till then. */
  private async loadPeople(members: readonly ConferenceMember[]): Promise<void> {
    const jids = members.flatMap(({ participantJid, userJid }) => participantJid ?? userJid ?? []);
    await this.stores.conversationPeopleStore.getConversationPeopleDetailsByJid(jids).catch(() => {});
  }

  @action private markMuted(id: string, muted: boolean): void {
    this.changes++;
    const isThere = this.conferenceMembers.some((member) => member.id === id);
    this.conferenceMembers = this.conferenceMembers.map((member) =>
      member.id === id ? { ...member, muted } : member,
    );
    if (isThere && id === this.stores.userStore.jid) {
      this.useAudio = !muted;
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
