import type { ActiveGroup, GroupChannel, Id, PreviewedConversation } from 'core-client';
import { action, createAtom, type ObservableMap, observe } from 'mobx';
import { LOAD_STATES, type LoadState, PRESENCE_STATUS, type PresenceStatus } from '../../app/appConstants';
import { readRecords } from '../../app/records/readRecords';
import { emptyMap, Model, observed } from '../../app/state/model';
import { GlobalPresenceCsg } from './GlobalPresenceCsg';

/** The groups and previewed conversations of a global presence, as the service takes and gives them. */
export interface PresenceInGroups {
  active_csgs: ActiveGroup[];
  preview_csgs: PreviewedConversation[];
}

/** Changes when a member opens or leaves a previewed conversation: one atom to watch instead of thousands of members. */
export const previewChanges = createAtom('previewed conversations');

/** What a member has chosen for all of their devices. The service keeps it. */
export class PersonGlobalPresence extends Model {
  @observed accessor presence: PresenceStatus = PRESENCE_STATUS.UNAVAILABLE;
  @observed accessor loadState: LoadState = LOAD_STATES.NOT_LOADED;

  private wasOnDuty = false;

  // Made on demand: most members of a large team never need them.
  private activeCsgMap: ObservableMap<string, GlobalPresenceCsg> | undefined;
  private previewCsgMap: ObservableMap<Id, true> | undefined;

  /** What the member takes of each customer-service group, by the group's `partialCsgJid`. */
  get activeCsgs(): ObservableMap<string, GlobalPresenceCsg> {
    this.activeCsgMap ??= emptyMap();
    return this.activeCsgMap;
  }

  /** The unassigned customer-service conversations that the member has open, by id. */
  get previewCsgs(): ObservableMap<Id, true> {
    if (!this.previewCsgMap) {
      this.previewCsgMap = emptyMap();
      observe(this.previewCsgMap, () => previewChanges.reportChanged());
    }
    return this.previewCsgMap;
  }

  get activeCsgIds(): Iterable<string> {
    return this.activeCsgMap?.keys() ?? [];
  }

  get previewedIds(): Iterable<Id> {
    return this.previewCsgMap?.keys() ?? [];
  }

  get status(): { id: string; presence: GlobalPresenceCsg }[] {
    return Array.from(this.activeCsgs, ([id, presence]) => ({ id, presence }));
  }

  get isAnyCsgAvailable(): boolean {
    return this.status.some(({ presence }) => presence.calls || presence.chat);
  }

  /**
   * The member has chosen to answer waiting customers. It holds with the app in the background, too. Fallback: without a
   * connection the last known choice.
   */
  get isOnDuty(): boolean {
    return this.loadState === LOAD_STATES.LOADED
      ? this.presence === PRESENCE_STATUS.AVAILABLE && this.isAnyCsgAvailable
      : this.wasOnDuty;
  }

  /** A group's entry. A new one has to be added to `activeCsgs` by the caller. */
  getPresenceByPartialCsgJid(partialCsgJid: string): GlobalPresenceCsg {
    return this.activeCsgs.get(partialCsgJid) ?? new GlobalPresenceCsg();
  }

  /** Takes over what the service has. */
  @action setStatus(
    activeCsgs: readonly ActiveGroup[] | undefined,
    previewCsgs: readonly PreviewedConversation[] | undefined,
    type: string | undefined,
  ): void {
    this.presence =
      type === PRESENCE_STATUS.AVAILABLE || type === PRESENCE_STATUS.AWAY
        ? type
        : PRESENCE_STATUS.UNAVAILABLE;
    this.clearGroups();
    readRecords(previewCsgs, ({ id }) => this.previewCsgs.set(id, true));
    readRecords(activeCsgs, ({ id, channel_type }) => {
      const channels = [channel_type ?? []].flat();
      const presence = new GlobalPresenceCsg();
      presence.calls = channels.includes('call');
      presence.chat = channels.includes('chat');
      this.activeCsgs.set(id, presence);
    });
    this.loadState = LOAD_STATES.LOADED;
  }

  @action clearPresence(): void {
    this.wasOnDuty = this.isOnDuty;
    this.presence = PRESENCE_STATUS.UNAVAILABLE;
    this.clearGroups();
    this.loadState = LOAD_STATES.NOT_LOADED;
  }

  serializeGroups(): PresenceInGroups {
    return {
      active_csgs: this.status.flatMap(({ id, presence: { calls, chat } }) => {
        const channel_type: GroupChannel[] = [
          ...(calls ? ['call' as const] : []),
          ...(chat ? ['chat' as const] : []),
        ];
        return channel_type.length ? { id, channel_type } : [];
      }),
      preview_csgs: Array.from(this.previewCsgs.keys(), (id) => ({ id })),
    };
  }

  private clearGroups(): void {
    this.activeCsgMap?.clear();
    this.previewCsgMap?.clear();
  }
}
