/*
 * Keeps the customer-service groups under their ids, saves them, and tells who belongs to which. A
 * download replaces the whole map in one action, and the lists, memberships and lookups are
 * derived from that map and from the people whom the people store knows. The load state keeps two
 * downloads from overlapping. Groups from an earlier download stay usable while a new one runs and
 * after it has failed.
 */
import type { Addr, Id } from 'core-client';
import { action, compareShallow, computed, runInAction } from 'mobx';
import { CSG_ID_PREFIX, LOAD_STATES, type LoadState } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { beginLoading, isLoaded, isLoading } from '../../app/loadStates';
import { readRecords } from '../../app/records/readRecords';
import { emptyMap, saved, savedMap } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { Person } from '../team/Person';
import { Csg } from './Csg';

/** The customer-service groups of the user's team. */
export class CsgStore extends PersistedStore {
  /** By the groups' ids. */
  @savedMap(() => Csg) accessor teamCsgs = emptyMap<Csg>();
  @saved accessor state: LoadState = LOAD_STATES.NOT_LOADED;

  /** Fallback: when a reload fails, or the app's end has cut it off, the former groups hold. */
  get isInitiallyLoaded(): boolean {
    return isLoaded(this.state) || this.teamCsgs.size > 0;
  }

  get isLoading(): boolean {
    return this.state !== LOAD_STATES.LOADED;
  }

  /** The groups themselves. */
  @computed({ equals: compareShallow }) get teamCsgsIds(): Csg[] {
    // The shallow comparison spares observers an update when the same group objects come in the
    // same order.
    return [...this.teamCsgs.values()];
  }

  /** The groups that the user belongs to. */
  @computed({ equals: compareShallow }) get myCsgs(): Csg[] {
    const { id } = this.stores.userStore;
    // A member whom the people store doesn't know comes as a placeholder, which must not count as
    // the user.
    return this.teamCsgsIds.filter(({ people }) =>
      people.some((person) => !person.isUnknown && person.id === id),
    );
  }

  get myCsgWithEntireTeam(): Csg | undefined {
    return this.teamCsgsIds.find(({ isDefault }) => isDefault);
  }

  /**
   * A saved state can still claim a download that ended with the app. Left so, `getTeamCsg` would
   * return at once on each call and never refresh the groups.
   */
  override recoverState(): void {
    if (this.isDownloading) {
      this.state = LOAD_STATES.ERROR;
    }
  }

  @action resetState(): void {
    this.teamCsgs.clear();
    this.state = LOAD_STATES.NOT_LOADED;
  }

  async getTeamCsg(teamId: Id): Promise<void> {
    if (this.isDownloading) {
      return;
    }
    this.state = beginLoading(this.state);
    try {
      const records = await this.stores.userStore.ask(({ Csg: service }) => service.getTeamCsgs(teamId));
      const csgs = readRecords(records, Csg.deserialize);
      runInAction(() => {
        // Groups that the answer lacks disappear; of two records with one id the later one stays.
        this.teamCsgs.replace(new Map(csgs.map((csg) => [csg.csgId, csg])));
        this.state = LOAD_STATES.LOADED;
      });
    } catch (error) {
      // An error that is already dealt with leaves the state alone. So a download cancelled by a
      // reset doesn't turn NOT_LOADED into ERROR.
      if (!handleApiError({ error, errorHandled: true })) {
        this.state = LOAD_STATES.ERROR;
      }
      throw error;
    }
  }

  /** The team members who answer the customer of a conversation. */
  getPeopleInCsg({ csgId }: Pick<CsgConversation, 'csgId'>): Person[] {
    return this.teamCsgs.get(csgId ?? '')?.people.filter(({ isUnknown }) => !isUnknown) ?? [];
  }

  isMember(jid: Addr, partialCsgJid: string): boolean {
    const csg = this.teamCsgsIds.find((one) => one.partialCsgJid === partialCsgJid);
    return !!csg?.membersList.some(({ user_jid }) => user_jid === jid);
  }

  /** Takes an id as the service may write it. */
  findCsgById(csgId: Id): Csg | undefined {
    // 'csg.AB12' becomes 'AB12', which is tried as it stands and then as 'ab12'.
    const id = csgId.startsWith(CSG_ID_PREFIX) ? csgId.slice(CSG_ID_PREFIX.length) : csgId;
    return this.teamCsgs.get(id) ?? this.teamCsgs.get(id.toLowerCase());
  }

  private get isDownloading(): boolean {
    return isLoading(this.state);
  }
}
