import {
  type Addr,
  EVENTS,
  type Id,
  type TeamInvitation as InvitationRecord,
  type Presence,
  type TeamMember,
} from 'core-client';
import { action, compareShallow, computed, runInAction, untracked } from 'mobx';
import { LOAD_STATES, type LoadState } from '../../app/appConstants';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { handleApiError } from '../../app/errors/apiErrors';
import { beginLoading, isLoaded, isLoading } from '../../app/loadStates';
import { readId } from '../../app/records/readId';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import { sortByKey } from '../../app/sortByKey';
import { indexSaved, type ModelIndex, observed, saved, savedList } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import { Contact } from '../contacts/Contact';
import { previewChanges } from '../presence/PersonGlobalPresence';
import { XmppPersonData } from '../presence/XmppPersonData';
import { Newcomers } from './Newcomers';
import { Person } from './Person';
import { convertPersonPresenceToShowStatus, matchesFilters, type PeopleFilters } from './peopleHelpers';

/** An invitation to the team by e-mail address or number. */
export interface TeamInvitation {
  id: Id;
  invitee: Contact;
}

/** The user's team, and the presence of colleagues and customers. */
export class PeopleStore extends PersistedStore {
  /** The team's members, the user included, by name. */
  @savedList(() => Person) accessor people: readonly Person[] = [];
  @saved accessor state: LoadState = LOAD_STATES.NOT_LOADED;

  /** The team was loaded over the present connection. Before that, its loader is yet to come. */
  @observed accessor isUpToDate = false;

  /** Open invitations to the team. Only admins get them. */
  @observed accessor invitations: readonly TeamInvitation[] = [];

  readonly newcomers = new Newcomers(this);

  /** Presence by bare address. Kept apart from the people, since events may come before the team is loaded. */
  private readonly xmppPeopleData = new Map<Addr, XmppPersonData>();

  constructor() {
    super();
    this.setupEvents();
  }

  // Members keep their addresses and ids.
  @computed({ keepAlive: true }) get peopleByJid(): ModelIndex<Addr | null, Person> {
    return indexSaved(this, 'people', 'jid');
  }

  @computed({ keepAlive: true }) private get peopleById(): ModelIndex<Id | null, Person> {
    return indexSaved(this, 'people', 'id');
  }

  /** The colleagues who have an unassigned conversation open, by the conversation's id. */
  @computed({ keepAlive: true }) private get peopleByPreview(): ReadonlyMap<Id, readonly Person[]> {
    previewChanges.reportObserved();
    const { people } = this;
    const { jid: myJid } = this.stores.userStore;
    const byPreview = new Map<Id, Person[]>();
    untracked(() => {
      for (const person of people) {
        const data = person.jid !== myJid && this.xmppPeopleData.get(person.jid!);
        for (const id of data ? data.globalPresence.previewedIds : []) {
          byPreview.set(id, [...(byPreview.get(id) ?? []), person]);
        }
      }
    });
    return byPreview;
  }

  /** The customers of the user's inbox who are online. */
  @computed({ keepAlive: true }) get availableParticipants(): ReadonlySet<Addr> {
    const customers = this.stores.csgConversationsStore.assignedToMeParticipantJids;
    return new Set(customers.filter((jid) => this.getXmppPersonDataByJid(jid).presences.length > 0));
  }

  get existingPeopleJids(): Addr[] {
    return this.people.flatMap(({ jid }) => jid ?? []);
  }

  get isLoaded(): boolean {
    return this.state === LOAD_STATES.LOADED;
  }

  /** Fallback: when a reload fails, or the app's end has cut it off, the former team holds. */
  get isInitiallyLoaded(): boolean {
    return isLoaded(this.state) || this.people.length > 0;
  }

  get peopleWithoutMe(): Person[] {
    return this.people.filter(({ jid }) => jid !== this.stores.userStore.jid);
  }

  override recoverState(): void {
    if (this.isLoading) {
      this.state = LOAD_STATES.ERROR;
    }
  }

  /** Fallback: a placeholder for an unknown id. */
  getPersonById(id: Id | null | undefined): Person {
    return (id && this.peopleById.get(id)) || placeholder({ id });
  }

  getPeopleByIds(ids: readonly Id[]): Person[] {
    return ids.map((id) => this.getPersonById(id));
  }

  /** Fallback: a placeholder for an unknown address. */
  getPersonByJid(jid: Addr | null | undefined): Person {
    return (jid && this.peopleByJid.get(jid)) || placeholder({ jid });
  }

  getPeoplePreviewing(conversationId: Id): readonly Person[] {
    return this.peopleByPreview.get(conversationId) ?? [];
  }

  getXmppPersonDataByJid(jid: Addr): XmppPersonData {
    let data = this.xmppPeopleData.get(jid);
    if (!data) {
      data = new XmppPersonData(jid);
      this.xmppPeopleData.set(jid, data);
    }
    return data;
  }

  /** Loads the team and its presence. */
  async getPeople(): Promise<void> {
    if (this.isLoading) {
      return;
    }
    this.state = beginLoading(this.state);
    try {
      const team = await this.stores.accountStore.getTeamData();
      runInAction(() => {
        const former = this.people;
        this.people = this.readPeople(team.member_list);
        this.stores.conversationPeopleStore.keepFormerColleagues(former);
        this.invitations = readRecords(team.invitation_list, readInvitation);
      });
      await this.getTeamPresence();
      runInAction(() => {
        this.state = LOAD_STATES.LOADED;
        this.isUpToDate = true;
      });
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        this.state = LOAD_STATES.ERROR;
      }
      throw error;
    }
  }

  async getTeamPresence(): Promise<void> {
    const { accountStore, userStore } = this.stores;
    // It holds the user's own presence, too, which may just change.
    const entries = await userStore.read(async ({ XMPP }) => {
      const chat = await XMPP.getClient();
      return chat.getTeamPresence(accountStore.teamJid!);
    });
    runInAction(() => {
      readRecords(entries, ({ jid, active_csgs, preview_csgs, presence }) => {
        this.peopleByJid.get(jid)?.globalPresence.setStatus(active_csgs, preview_csgs, presence?.type);
      });
    });
  }

  filterPeople(people: readonly Person[] = [], filters: PeopleFilters & { myself?: string } = {}): Person[] {
    const isMyself = ({ jid }: Person) => filters.myself !== undefined && jid === this.stores.userStore.jid;
    return people.filter((person) => isMyself(person) || matchesFilters(person, filters));
  }

  /** Tells one customer or colleague whether the user is there. Never fails. */
  async sendCurrentPresenceStatusForMember(jid: Addr): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    try {
      const { person } = userStore;
      await person.loadGlobalPresence();
      const client = await getChatClient();
      userStore.throwIfOtherUser(session);
      await client.sendPresenceStatus({
        to: jid,
        status: person.globalPresence.presence,
        show: convertPersonPresenceToShowStatus(person.isInactive),
      });
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  @action resetState(): void {
    for (const data of this.xmppPeopleData.values()) {
      data.resetState();
    }
    this.xmppPeopleData.clear();
    this.people = [];
    this.invitations = [];
    this.state = LOAD_STATES.NOT_LOADED;
    this.isUpToDate = false;
  }

  get isLoading(): boolean {
    return isLoading(this.state);
  }

  private async setupEvents(): Promise<void> {
    const { Events, XMPP } = await getCoreClient();
    Events.on(EVENTS.DISCONNECTED_XMPP, () => this.forgetPresence());
    const client = await XMPP.getClient();
    client.on('presence', (presence) => this.onPresence(presence));
  }

  @action private onPresence(presence: Presence): void {
    const { bare, full } = presence.from;
    const data = this.getXmppPersonDataByJid(bare);
    const { userStore } = this.stores;
    if (presence.kalvora && bare === userStore.jid && userStore.isSaving) {
      untilAnswered(() => this.reloadOwnPresence(data));
      return;
    }
    const wasOnline = data.presences.includes(full);
    data.setPresence(presence);
    this.newcomers.notice(bare);
    const hasCome = !wasOnline && data.presences.includes(full);
    // Each device of a customer that comes online shows whether the user is there.
    if (hasCome && this.availableParticipants.has(bare)) {
      this.sendCurrentPresenceStatusForMember(bare);
    }
    if (presence.picture_changed) {
      const { conversationPeopleStore, imagesStore } = this.stores;
      imagesStore.reloadAvatar(conversationPeopleStore.getConversationPersonByJid(bare).avatar ?? '');
    }
  }

  /**
   * Race: what another device of the user has chosen may be older than what is being saved here, and would undo it. The
   * service knows what holds in the end.
   */
  private async reloadOwnPresence({ globalPresence, jid }: XmppPersonData): Promise<void> {
    const { active_csgs, preview_csgs, presence } = await this.stores.userStore.read(async ({ XMPP }) => {
      const { CSG } = await XMPP.getClient();
      return CSG.getGlobalPresence(jid!);
    });
    globalPresence.setStatus(active_csgs, preview_csgs, presence?.type);
  }

  /** Stale: without the chat connection no presence arrives. The next connection brings all of them anew. */
  @action private forgetPresence(): void {
    this.newcomers.resetState();
    this.isUpToDate = false;
    for (const data of this.xmppPeopleData.values()) {
      data.clear();
    }
  }

  /**
   * Known members stay the same models, and so does the list unless something in it has changed: what is sorted and found
   * is cached by it.
   */
  private readPeople(records: readonly TeamMember[]): readonly Person[] {
    const former = this.people;
    let hasChanged = false;
    const people = readRecords(records, (record) => {
      const known = this.peopleByJid.get(record.user_jid);
      if (!known || known.id !== readId(record.user_id)) {
        return Person.deserialize(record);
      }
      known.update(record);
      hasChanged ||= known.savedText === undefined;
      return known;
    });
    const sorted = sortByKey(people, ({ name }) => name.toUpperCase());
    return hasChanged || !compareShallow(former, sorted) ? sorted : former;
  }
}

function readInvitation({ id, invitee_email, invitee_mobile }: InvitationRecord): TeamInvitation {
  const ways = { email: invitee_email, phone: invitee_mobile };
  return { id, invitee: Contact.deserializeManuallyEnteredContact(ways) };
}

function placeholder({ id = null, jid = null }: { id?: Id | null; jid?: Addr | null }): Person {
  const person = new Person();
  person.id = id;
  person.jid = jid;
  person.isUnknown = true;
  return person;
}
