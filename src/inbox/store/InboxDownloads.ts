import type { CsgConv, Id, ListPage } from 'core-client';
import { action, runInAction } from 'mobx';
import { LOAD_STATES, type LoadState } from '../../app/appConstants';
import { createCustomError } from '../../app/errors/apiErrors';
import { isLoading } from '../../app/loadStates';
import { getChatClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { StorePart } from '../../app/stores/StorePart';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { RetriedDownload } from '../../messaging/stores/RetriedDownload';
import type { CsgConversationsStore } from '../CsgConversationsStore';
import { CsgInboxFilters } from '../filters/CsgInboxFilters';
import { jidOf } from './csgRecords';

const { LOADING, LOADED, ERROR } = LOAD_STATES;
const NO_FILTERS = new CsgInboxFilters();

/** The members of the store that belong to each inbox. */
const MY = {
  filters: 'myConversationsFilters',
  state: 'myConversationsState',
  numberState: 'myConversationsNumberState',
} as const;
const UNASSIGNED = {
  filters: 'unassignedConversationsFilters',
  state: 'unassignedConversationsState',
  numberState: 'unassignedConversationsNumberState',
} as const;
const BOTH = [UNASSIGNED, MY];
type Inbox = (typeof BOTH)[number];

/** What the service lists of the inboxes that were asked for. */
interface Answer {
  unassigned: Waiting;
  my: CsgConv[];
}

interface Waiting {
  items: CsgConv[];
  /** Behind it there may be more. */
  end?: CsgConv;
}

/**
 * Loads the inboxes: both at the start and after each new connection, one when its filters change. The user's own comes
 * whole; of those that wait the oldest come first, and the next page when the user has come to the last one.
 */
export class InboxDownloads extends StorePart<
  CsgConversationsStore,
  | (typeof BOTH)[number][keyof Inbox]
  | 'activeConversationByJid'
  | 'addConversationsSnapshotsWhenMenuClosed'
  | 'appendConversations'
  | 'changeWatch'
  | 'conversationListReloadState'
  | 'conversations'
  | 'counters'
  | 'isOnScreen'
  | 'listDownload'
  | 'reader'
  | 'refresher'
  | 'refreshingActiveConversationJid'
  | 'removeConversations'
  | 'renderedMyConversations'
  | 'renderedUnassignedConversations'
  | 'sendCurrentPresenceStatusForParticipants'
  | 'state'
  | 'unassignedConversationsNumber'
  | 'waitUntil'
> {
  private readonly ofOne = new Map<Inbox, RetriedDownload>(
    BOTH.map((inbox) => [inbox, new RetriedDownload()]),
  );
  /** Inboxes that are to be loaded once the running download of both has ended. */
  private readonly waiting = new Set<Inbox>();
  /** For each inbox its latest download: an earlier one has nothing to bring any more. */
  private readonly latest = new Map<Inbox, object>();
  /**
   * Where the next page of unassigned conversations begins; null behind the last one, and nothing until the app has
   * loaded them.
   */
  @observed private accessor cursor: string | null | undefined;
  private expansion: Promise<void> | undefined;

  // Both inboxes

  /** Never fails. */
  async getConversations(onlyIfError = false): Promise<void> {
    const { state } = this.store;
    if (isLoading(state) || (onlyIfError && state !== ERROR)) {
      return;
    }
    runInAction(() => {
      this.store.state = LOADING;
      this.markAs(LOADING, BOTH);
    });
    await this.store.listDownload.run(
      () => this.loadBoth(),
      () => this.getConversations(),
    );
  }

  private async loadBoth(): Promise<void> {
    const { conversations } = this.store;
    const former = new Map(Array.from(conversations.values(), (one) => [one, placeOf(one)]));
    await this.load(BOTH, () => {
      if (former.size) {
        const moved = [...conversations.values()].filter((one) => former.get(one) !== placeOf(one));
        this.store.addConversationsSnapshotsWhenMenuClosed(moved);
      }
      this.store.listDownload.markLoaded();
    });
    this.store.sendCurrentPresenceStatusForParticipants();
  }

  // One inbox

  getMyConversations(onlyIfError = false): Promise<void> {
    return this.loadOne(MY, onlyIfError);
  }

  getUnassignedConversations(onlyIfError = false): Promise<void> {
    return this.loadOne(UNASSIGNED, onlyIfError);
  }

  private async loadOne(inbox: Inbox, onlyIfError: boolean, isRetry = false): Promise<void> {
    if (this.waiting.has(inbox)) {
      return;
    }
    this.waiting.add(inbox);
    try {
      // The next download of both may begin before this one hears that the former has ended, and would be cut off.
      while (isLoading(this.store.state)) {
        await this.store.waitUntil(() => !isLoading(this.store.state));
      }
    } finally {
      this.waiting.delete(inbox);
    }
    if (onlyIfError && this.store[inbox.state] !== ERROR) {
      return;
    }
    const download = this.ofOne.get(inbox)!;
    if (!isRetry) {
      download.forgetFailures();
    }
    this.markAs(LOADING, [inbox]);
    await download.run({
      download: () => this.load([inbox]),
      onFailed: () => this.markAs(ERROR, [inbox]),
      retry: () => this.loadOne(inbox, true, true).catch(() => {}),
    });
  }

  @action
  private markAs(state: LoadState, inboxes: readonly Inbox[]): void {
    this.store.conversationListReloadState = state;
    for (const inbox of inboxes) {
      this.store[inbox.state] = state;
      this.store[inbox.numberState] = state;
    }
  }

  // Asking

  private async ask(inboxes: readonly Inbox[], check: () => void): Promise<Answer> {
    const [unassigned, my] = await Promise.all([
      inboxes.includes(UNASSIGNED) ? this.loadUnassignedInUse(check) : { items: [] },
      inboxes.includes(MY) ? this.loadMine(check) : [],
    ]);
    check();
    return { unassigned, my };
  }

  private async loadMine(check: () => void): Promise<CsgConv[]> {
    const [{ items }] = await Promise.all([this.loadMyConversations(), this.countMine(check)]);
    return items;
  }

  /** Without filters they are all here and count themselves. */
  private async countMine(check: () => void): Promise<void> {
    const whole = await this.countWhole(MY);
    check();
    if (whole !== undefined) {
      this.store.counters.takeCountOfMine(whole);
    }
  }

  /** The first page, and while the list is open as many as are there: the user may have scrolled down. */
  private async loadUnassignedInUse(check: () => void): Promise<Waiting> {
    const isOpen = this.stores.navigationStore.isRouteInStack('CSGConversations');
    const { items, rsm } = await this.loadCounted(check);
    let end = items.length < rsm.count ? items.at(-1) : undefined;
    while (end && isOpen && items.length < this.store.renderedUnassignedConversations.length) {
      const page = await this.loadCounted(check, end.created_at_raw);
      items.push(...page.items);
      end = page.items.at(-1);
    }
    return { items, end };
  }

  /** A page of those that wait. Its count is taken at once: what is told from here on is not in it. */
  private async loadCounted(check: () => void, after?: string): Promise<ListPage<CsgConv>> {
    const [page, whole] = await Promise.all([
      this.loadUnassignedConversations(after),
      this.countWhole(UNASSIGNED),
    ]);
    check();
    this.store.counters.takeCountOfWaiting(page.rsm.count, whole);
    return page;
  }

  private isFiltered(inbox: Inbox): boolean {
    return this.store[inbox.filters].appliedFiltersNumber > 0;
  }

  /** What the filters keep away isn't here, so the service counts it. Nothing without filters. */
  private async countWhole(inbox: Inbox): Promise<number | undefined> {
    if (!this.isFiltered(inbox)) {
      return undefined;
    }
    return inbox === MY
      ? (await this.loadMyConversations(NO_FILTERS)).items.length
      : (await this.loadUnassignedConversations(undefined, NO_FILTERS)).rsm.count;
  }

  async loadUnassignedConversations(
    after?: string,
    filters = this.store.unassignedConversationsFilters,
  ): Promise<ListPage<CsgConv>> {
    const { selectedChannels: channels, selectedCsgIds: in_csgs } = filters;
    const { CSG } = await getChatClient();
    return CSG.conversationsInTeam({
      team_jid: this.stores.accountStore.teamJid ?? '',
      filters: { only_my_csgs: true, suggested: false, assigned: false, channels, in_csgs },
      after,
    });
  }

  async loadMyConversations(filters = this.store.myConversationsFilters): Promise<{ items: CsgConv[] }> {
    const { closed, selectedChannels: channels, selectedCsgIds: in_csgs } = filters;
    const { CSG } = await getChatClient();
    // What a colleague's note has brought here live is still here after the next connection.
    return CSG.conversationsInMyInbox(
      this.stores.accountStore.teamJid ?? '',
      { channels, in_csgs, closed },
      'mentioned',
    );
  }

  // Taking in

  /** Puts what the service lists in the place of what is held of these inboxes. */
  private async load(inboxes: readonly Inbox[], onTaken?: () => void): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const download = {};
    for (const inbox of inboxes) {
      this.latest.set(inbox, download);
    }
    const check = () => {
      userStore.throwIfOtherUser(session);
      if (inboxes.some((inbox) => this.latest.get(inbox) !== download)) {
        throw createCustomError({ cancelled: true });
      }
    };
    const activeJid = this.store.refreshingActiveConversationJid;
    const askedAt = this.store.changeWatch.now;
    const { unassigned, my } = await this.ask(inboxes, check);
    const records = [...unassigned.items, ...my].filter((record) => record?.id);
    const conversations = await this.store.reader.readChanged(records, my);
    const isListed = records.some((record) => jidOf(record).bare === activeJid);
    const onScreen = activeJid && !isListed ? await this.store.reader.readAlone(activeJid) : [];
    check();
    const changed = this.store.changeWatch.getChanged(askedAt);
    runInAction(() => {
      const listed = new Set([...records, ...onScreen].map(({ id }) => id));
      this.store.counters.leaveOutMentions(() => {
        this.takeIn([...conversations, ...onScreen], changed);
        this.removeOthers(inboxes, (id) => listed.has(id) || changed.has(id));
      });
      if (inboxes.includes(UNASSIGNED)) {
        this.cursor = unassigned.end?.created_at_raw ?? null;
      }
      if (inboxes.includes(MY) && !this.isFiltered(MY)) {
        this.store.counters.takeCountOfMine();
      }
      this.markAs(LOADED, inboxes);
      if (changed.size) {
        // Race: the service may have counted the change already, and its event has moved the number once more.
        this.store.counters.recountLater();
      }
      onTaken?.();
    });
    this.store.refresher.onConversationListReloadStateLoaded(activeJid);
  }

  /** Stale responses: what has changed since they were asked for is left out, and asked for again. */
  private takeIn(conversations: readonly CsgConversation[], changed: ReadonlySet<Id>): void {
    const current = conversations.filter(({ id }) => !changed.has(id));
    this.store.counters.keep(() => this.store.appendConversations(current, true));
    for (const id of changed) {
      const { jid } = this.store.conversations.get(id) ?? {};
      if (jid) {
        this.store.reader.initIncomingConversation({ jid }).catch(() => {});
      }
    }
  }

  /** What a screen shows stays, also under another one, and so does one in which something waits to be sent. */
  private removeOthers(inboxes: readonly Inbox[], isListed: (id: Id) => boolean): void {
    const isOfOtherInbox = ({ isMy, isUnassigned }: CsgConversation) =>
      (isMy && !inboxes.includes(MY)) || (isUnassigned && !inboxes.includes(UNASSIGNED));
    const others = [...this.store.conversations.values()].filter(
      (conversation) =>
        !isOfOtherInbox(conversation) &&
        !isListed(conversation.id) &&
        conversation !== this.store.activeConversationByJid,
    );
    const isNeeded = (one: CsgConversation) => one.pendingMessages.length > 0 || this.store.isOnScreen(one);
    this.store.removeConversations(others.filter((one) => !isNeeded(one)).map(({ id }) => id));
    for (const { jid } of others.filter(isNeeded)) {
      // A colleague may have it by now. The count that came with the list lacks it already.
      this.store.reader.initIncomingConversation({ jid: jid!, isMoved: true }).then(
        () => this.store.counters.recountLater(),
        () => {},
      );
    }
  }

  // The next page

  /** All that wait are here. */
  get isComplete(): boolean {
    const { renderedUnassignedConversations, unassignedConversationsNumber } = this.store;
    return this.cursor === undefined
      ? renderedUnassignedConversations.length >= unassignedConversationsNumber
      : this.cursor === null;
  }

  /** Those that have waited longest are here, so that the next page can follow. */
  get isReady(): boolean {
    return this.cursor !== undefined && !isLoading(this.store.unassignedConversationsState);
  }

  /** Loads those that have waited less long than the ones that are here. Who asks meanwhile gets the same page. */
  async expandUnassignedConversations(): Promise<void> {
    const { cursor } = this;
    if (!cursor) {
      return;
    }
    this.expansion ??= this.expand(cursor)
      .catch((error) => {
        // Stale response: the list was reloaded meanwhile, perhaps with other filters.
        if (cursor === this.cursor) {
          throw error;
        }
      })
      .finally(() => {
        this.expansion = undefined;
      });
    await this.expansion;
  }

  private async expand(cursor: string): Promise<void> {
    const askedAt = this.store.changeWatch.now;
    const check = () => {
      if (cursor !== this.cursor) {
        throw createCustomError({ cancelled: true });
      }
    };
    const { items } = await this.loadCounted(check, cursor);
    const conversations = await this.store.reader.loadConversationsData(items);
    check();
    this.cursor = items.at(-1)?.created_at_raw ?? null;
    this.takeIn(conversations, this.store.changeWatch.getChanged(askedAt));
    for (const { id } of conversations) {
      this.store.conversations.get(id)?.markAsPassing(true);
    }
  }

  /** Only to have them counted. */
  async countAgain(): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const check = () => userStore.throwIfOtherUser(session);
    await Promise.all([this.loadCounted(check), this.countMine(check)]);
  }

  resetState(): void {
    this.latest.clear();
    this.cursor = undefined;
    this.expansion = undefined;
    for (const download of this.ofOne.values()) {
      download.reset();
    }
  }
}

function placeOf({ isMy, isUnassigned }: CsgConversation): number {
  return Number(isMy) + 2 * Number(isUnassigned);
}
