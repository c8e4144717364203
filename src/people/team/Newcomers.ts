import type { Addr } from 'core-client';
import { when } from 'mobx';
import { ChatHosts } from '../../app/addresses/chatHosts';
import { splitJid } from '../../app/addresses/persistedJid';
import { untilDone } from '../../app/connection/untilDone';
import { isLoading } from '../../app/loadStates';
import { StorePart } from '../../app/stores/StorePart';
import type { PeopleStore } from './PeopleStore';

/** A burst of strangers, as after a new connection, costs one request. */
const BURST_MS = 500;
/** A large team takes long to load, and on its first day somebody joins every few seconds. */
const PAUSE_PER_COLLEAGUE_MS = 10;

/**
 * Learns that the team or a customer-service group has somebody new. No event tells of it, but they are seen: online, in
 * a group that is thought to be without them, or in a search. Then the team and its groups are loaded anew.
 */
export class Newcomers extends StorePart<
  PeopleStore,
  'getPeople' | 'getXmppPersonDataByJid' | 'isLoading' | 'isUpToDate' | 'people' | 'peopleByJid'
> {
  private readonly seen = new Set<Addr>();
  /** They were not in the team either when it was loaded for them. */
  private readonly outsiders = new Set<Addr>();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private nextLoadAt = 0;

  notice(jid: Addr): void {
    // Mostly it is a colleague who comes online, and after a new connection thousands of them.
    if (this.isKnown(jid) || this.outsiders.has(jid) || this.stores.userStore.userIsGuest) {
      return;
    }
    if (splitJid(jid).domain === ChatHosts.ONE_TO_ONE_HOST) {
      this.seen.add(jid);
      this.timer ??= setTimeout(() => this.load(), Math.max(BURST_MS, this.nextLoadAt - Date.now()));
    }
  }

  /** Each connection loads the team by itself. */
  resetState(): void {
    this.seen.clear();
    this.outsiders.clear();
    clearTimeout(this.timer);
    this.timer = undefined;
    this.nextLoadAt = 0;
  }

  private async load(): Promise<void> {
    this.timer = undefined;
    const { accountStore, csgStore } = this.stores;
    // What is on its way may bring them.
    await when(() => this.store.isUpToDate && !this.store.isLoading && !isLoading(csgStore.state));
    const missing = Array.from(this.seen).filter((jid) => !this.isKnown(jid));
    this.seen.clear();
    if (missing.length === 0) {
      return;
    }
    this.nextLoadAt = Date.now() + this.store.people.length * PAUSE_PER_COLLEAGUE_MS;
    const loads = [() => this.store.getPeople(), () => csgStore.getTeamCsg(accountStore.teamId!)];
    await Promise.all(loads.map(untilDone)).catch(() => {});
    for (const jid of missing) {
      if (!this.isKnown(jid)) {
        this.outsiders.add(jid);
      }
    }
  }

  private isKnown(jid: Addr): boolean {
    const groups = Array.from(this.store.getXmppPersonDataByJid(jid).globalPresence.activeCsgIds);
    return this.store.peopleByJid.has(jid) && groups.every((id) => this.stores.csgStore.isMember(jid, id));
  }
}
