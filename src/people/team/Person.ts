import type { Phones, TeamMember } from 'core-client';
import { runInAction } from 'mobx';
import { LOAD_STATES, PRESENCE_STATUS, type PresenceStatus } from '../../app/appConstants';
import { readId } from '../../app/records/readId';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient } from '../../app/session/coreClient';
import type { UserRole } from '../../app/session/UserRole';
import { saved, savedList } from '../../app/state/model';
import { fullNameOf, Member } from '../members/Member';
import { MEMBER_TYPES } from '../members/memberTypes';
import { UserPhone } from '../phones/UserPhone';
import { inactivityTracker } from '../presence/inactivityTracker';
import type { PersonGlobalPresence } from '../presence/PersonGlobalPresence';
import { XmppPersonData } from '../presence/XmppPersonData';

/** A member of the user's team, or the placeholder for an unknown id or address. */
export class Person extends Member<'USER' | 'LIMITED_USER'> {
  @savedList(() => UserPhone) accessor phones: readonly UserPhone[] = [];
  @saved accessor email: string | null = null;
  @saved accessor role: UserRole | null = null;
  /** Job title. */
  @saved accessor position: string | null = null;
  @saved override accessor isUnknown = false;

  private linkedXmppData: XmppPersonData | undefined;

  constructor() {
    super();
    this.type = MEMBER_TYPES.USER;
  }

  override get name(): string {
    return fullNameOf(this) || (this.jid ?? '');
  }

  override get avatar(): string | null {
    return this.id;
  }

  override get canBeCalled(): boolean {
    return true;
  }

  /**
   * The member's presence record, an empty one for a placeholder. The user's own record is always the store's, since the
   * user's choice must not get lost with a placeholder. Most members of a large team are never asked for theirs.
   */
  get xmppData(): XmppPersonData {
    if (!this.linkedXmppData) {
      const { peopleStore, userStore } = this.stores;
      const jid = this.isMe ? userStore.jid : !this.isUnknown && this.jid;
      this.linkedXmppData = jid ? peopleStore.getXmppPersonDataByJid(jid) : new XmppPersonData(this.jid);
    }
    return this.linkedXmppData;
  }

  set xmppData(data: XmppPersonData) {
    this.linkedXmppData = data;
  }

  get globalPresence(): PersonGlobalPresence {
    return this.xmppData.globalPresence;
  }

  get hasOnlineResources(): boolean {
    return this.xmppData.presences.length > 0;
  }

  get isInactive(): boolean {
    return this.isMe ? inactivityTracker.isInactive : this.xmppData.inactives.length > 0;
  }

  override get presenceStatus(): PresenceStatus {
    const isThere =
      this.globalPresence.presence === PRESENCE_STATUS.AVAILABLE && (this.isMe || this.hasOnlineResources);
    if (!isThere) {
      return PRESENCE_STATUS.UNAVAILABLE;
    }
    return this.isInactive ? PRESENCE_STATUS.AWAY : PRESENCE_STATUS.AVAILABLE;
  }

  fetchGlobalPresence(): Promise<void> {
    return this.xmppData.fetchGlobalPresence();
  }

  /** Makes sure that the global presence is known: until then it says "unavailable" and names no group. */
  loadGlobalPresence(): Promise<void> {
    return this.xmppData.loadGlobalPresence();
  }

  /** Tells the service what the user has chosen: a new status, or what was changed in `globalPresence` before. */
  async updateGlobalPresence(newPresence?: PresenceStatus): Promise<void> {
    const { xmppData, globalPresence } = this;
    if (globalPresence.loadState !== LOAD_STATES.LOADED) {
      await this.loadUnderChanges(newPresence);
    }
    const presence = newPresence ?? globalPresence.presence;
    const message = { to: xmppData.jid!, ...globalPresence.serializeGroups(), presence };
    await this.stores.userStore.save(async () => {
      const { CSG } = await getChatClient();
      await CSG.setGlobalPresence(message);
    });
    globalPresence.presence = presence;
  }

  /**
   * The service takes the whole state at once. While that is unknown here, only what was just changed is, and
   * sending that alone would take the user out of every group.
   */
  private async loadUnderChanges(newPresence: PresenceStatus | undefined): Promise<void> {
    const { globalPresence } = this;
    const groups = Array.from(globalPresence.activeCsgs);
    const previews = Array.from(globalPresence.previewCsgs);
    await this.xmppData.loadGlobalPresence();
    runInAction(() => {
      for (const [id, { calls, chat }] of groups) {
        const presence = globalPresence.getPresenceByPartialCsgJid(id);
        presence.calls ||= calls;
        presence.chat ||= chat;
        globalPresence.activeCsgs.set(id, presence);
      }
      // A presence with neither a status nor a group only tells which conversations the member looks at.
      if (previews.length > 0 || !(newPresence || groups.length > 0)) {
        globalPresence.previewCsgs.replace(previews);
      }
    });
  }

  private get isMe(): boolean {
    const { userStore } = this.stores;
    return this.jid ? this.jid === userStore.jid : this.id !== null && this.id === userStore.id;
  }

  /**
   * Takes the service's record of the member. Each connection brings thousands of them, hardly one of which has changed,
   * and only a change is drawn and saved anew.
   */
  update(record: TeamMember): void {
    this.id = readId(record.user_id);
    this.jid = record.user_jid ?? null;
    this.firstName = record.user_fname ?? null;
    this.lastName = record.user_lname ?? null;
    const phones = Person.deserializePhones(record.phones);
    if (!areSamePhones(this.phones, phones)) {
      this.phones = phones;
    }
    this.email = record.email ?? null;
    this.role = record.type ?? null;
    this.position = record.title ?? null;
    if (this.id) {
      this.stores.imagesStore.renewMember(this.id);
    }
  }

  static deserialize(record: TeamMember, xmppData?: XmppPersonData): Person {
    const person = new Person();
    person.update(record);
    if (xmppData) {
      person.xmppData = xmppData;
    }
    return person;
  }

  static deserializePhones(phones: Phones): UserPhone[] {
    if (!phones || phones === 'no entries') {
      return [];
    }
    return readRecords([phones].flat(), UserPhone.deserialize);
  }
}

function areSamePhones(one: readonly UserPhone[], other: readonly UserPhone[]): boolean {
  return (
    one.length === other.length && one.every((phone, place) => describe(phone) === describe(other[place]!))
  );
}

const describe = (phone: UserPhone) => JSON.stringify(phone.serialize());
