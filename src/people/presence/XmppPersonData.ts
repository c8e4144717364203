import type { Addr, Presence } from 'core-client';
import { action } from 'mobx';
import { LOAD_STATES, PRESENCE_STATUS } from '../../app/appConstants';
import { getChatClient } from '../../app/session/coreClient';
import { Model, observed } from '../../app/state/model';
import { PersonGlobalPresence } from './PersonGlobalPresence';

/** What is known of one member's presence. The people store feeds and clears it. */
export class XmppPersonData extends Model {
  readonly jid: Addr | null;
  /** The full addresses of the devices that are online, and of those that announced themselves away. */
  @observed accessor presences: readonly string[] = [];
  @observed accessor inactives: readonly string[] = [];
  @observed accessor globalPresence = new PersonGlobalPresence();

  private loading: Promise<void> | undefined;

  constructor(jid: Addr | null = null) {
    super();
    this.jid = jid;
  }

  @action setPresence({ from, type, show, kalvora, global_status }: Presence): void {
    if (kalvora) {
      const { active_csgs, preview_csgs } = kalvora;
      this.globalPresence.setStatus(active_csgs?.csgs, preview_csgs?.csgs, global_status?.type);
      return;
    }
    if (type === PRESENCE_STATUS.AVAILABLE || type === PRESENCE_STATUS.AWAY) {
      this.presences = including(this.presences, from.full);
    } else if (type === PRESENCE_STATUS.UNAVAILABLE) {
      this.presences = excluding(this.presences, from.full);
    }
    const change = show === PRESENCE_STATUS.AWAY ? including : excluding;
    this.inactives = change(this.inactives, from.full);
  }

  @action clearPresences(): void {
    this.presences = [];
    this.inactives = [];
  }

  /** Stale: the chat connection is lost, so changes would be missed. */
  @action clear(): void {
    this.globalPresence.clearPresence();
    this.clearPresences();
  }

  @action resetState(): void {
    this.globalPresence = new PersonGlobalPresence();
    this.clearPresences();
  }

  fetchGlobalPresence(): Promise<void> {
    return this.askForGlobalPresence(() => true);
  }

  /** Makes sure that the global presence is known. */
  async loadGlobalPresence(): Promise<void> {
    const { globalPresence } = this;
    const isUnknown = () => globalPresence.loadState !== LOAD_STATES.LOADED;
    if (isUnknown()) {
      // Stale response: the team's presence may arrive first, and be newer.
      this.loading ??= this.askForGlobalPresence(isUnknown).finally(() => {
        this.loading = undefined;
      });
      await this.loading;
    }
  }

  private async askForGlobalPresence(isWanted: () => boolean): Promise<void> {
    const { globalPresence } = this;
    const { CSG } = await getChatClient();
    const { active_csgs, preview_csgs, presence } = await CSG.getGlobalPresence(this.jid!);
    if (isWanted()) {
      globalPresence.setStatus(active_csgs, preview_csgs, presence?.type);
    }
  }
}

function including(addresses: readonly string[], address: string): readonly string[] {
  return addresses.includes(address) ? addresses : [...addresses, address];
}

function excluding(addresses: readonly string[], address: string): readonly string[] {
  return addresses.includes(address) ? addresses.filter((other) => other !== address) : addresses;
}
