import type { Addr, ConferenceMember as ConferenceMemberRecord, SipToken } from 'core-client';
import { action, runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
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

/** Who is in a group call, and who is muted there. The user's own microphone is muted by the service, too. */
export abstract class ConferenceCall extends CallParty {
  @observed accessor conferenceMembers: readonly ConferenceMember[] = [];
  @observed accessor conferenceMembersLoadState: 'NOT_LOADED' | 'LOADED' = LOAD_STATES.NOT_LOADED;
  /** The microphone is on. */
  @observed accessor useAudio = true;
  sipToken: SipToken | undefined;

  get conferenceMembersLoaded(): boolean {
    return this.conferenceMembersLoadState === LOAD_STATES.LOADED;
  }

  async loadConferenceParticipants(): Promise<void> {
    const { userStore } = this.stores;
    const { Call: service } = await getCoreClient();
    const { participants = [], sip_token } = await service.getGroupCallInfo(this.groupConversationId!);
    const members = participants.map(memberOfRecord);
    const own = userStore.jid;
    runInAction(() => {
      this.sipToken = sip_token;
      this.conferenceMembers = members.some(({ userJid }) => userJid === own)
        ? members
        : [...members, { id: own, userJid: own, muted: false }];
      this.useAudio = !this.conferenceMembers.find(({ userJid }) => userJid === own)!.muted;
      this.conferenceMembersLoadState = LOAD_STATES.LOADED;
    });
    await this.loadCustomers(members);
  }

  async addConferenceParticipant(id: string, type: string): Promise<void> {
    if (this.conferenceMembers.some((member) => member.id === id)) {
      return;
    }
    const member = memberOf(id, type, false);
    this.conferenceMembers = [...this.conferenceMembers, member];
    await this.loadCustomers([member]);
  }

  onConferenceParticipantRemoved(id: string): void {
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
  private async loadCustomers(members: readonly ConferenceMember[]): Promise<void> {
    const customers = members.flatMap(({ participantJid }) => participantJid ?? []);
    await this.stores.participantsStore.getParticipantsDetailsByJid(customers).catch(() => {});
  }

  @action private markMuted(id: string, muted: boolean): void {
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
    case 'participant':
      return { id, muted, participantJid: id };
    default:
      return { id, muted, userJid: id };
  }
}
