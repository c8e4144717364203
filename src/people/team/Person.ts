import type { Id, Phones, TeamMember } from 'core-client';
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
   * The member's presence record; an empty one when none was linked. The user's own record is always the store's, since
   * the user's choice must not get lost with a placeholder or a restored model.
   */
  get xmppData(): XmppPersonData {
    const { peopleStore, userStore } = this.stores;
    const data =
      this.linkedXmppData ??
      (this.isMe ? peopleStore.getXmppPersonDataByJid(userStore.jid) : new XmppPersonData(this.jid));
    this.linkedXmppData = data;
    return data;
  }

  set xmppData(data: XmppPersonData) {
    this.linkedXmppData = data;
  }

  get globalPresence(): PersonGlobalPresence {
    return this.xmppData.globalPresence;
  }

  /** The unassigned customer-service conversations that the member has open, as far as known. */
  get previewedIds(): Iterable<Id> {
    return this.linkedXmppData?.globalPresence.previewedIds ?? [];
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
    const { CSG } = await getChatClient();
    await CSG.setGlobalPresence(message);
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

  static deserialize(record: TeamMember, xmppData?: XmppPersonData): Person {
    const person = new Person();
    person.id = readId(record.user_id);
    person.jid = record.user_jid ?? null;
    person.firstName = record.user_fname ?? null;
    person.lastName = record.user_lname ?? null;
    person.phones = Person.deserializePhones(record.phones);
    person.email = record.email ?? null;
    person.role = record.type ?? null;
    person.position = record.title ?? null;
    if (xmppData) {
      person.xmppData = xmppData;
    }
    if (person.id) {
      person.stores.imagesStore.renewMember(person.id);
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
