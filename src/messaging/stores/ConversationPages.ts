import type { ConversationItem, Id, ListPage } from 'core-client';
import { runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { untilDone } from '../../app/connection/untilDone';
import { isLoading } from '../../app/loadStates';
import { getChatClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { StorePart } from '../../app/stores/StorePart';
import type { ConversationsStore } from '../ConversationsStore';
import type { Conversation } from '../conversations/Conversation';
import { groupBy } from './groupBy';
import { liveEvents } from './liveEvents';

const { LOADED, LOADING } = LOAD_STATES;
/** More than a screen has room for. */
const SAVED_GROUPS = 25;

interface ListView {
  /** The last one that is drawn. */
  readonly lowestRow: Conversation | undefined;
}

/** Downloads the list of regular conversations, page by page as the user scrolls it. */
export class ConversationPages extends StorePart<
  ConversationsStore,
  | 'appendConversations'
  | 'changeWatch'
  | 'conversationListReloadState'
  | 'conversations'
  | 'conversationsToCome'
  | 'downloads'
  | 'getConversationById'
  | 'isOnScreen'
  | 'listDownload'
  | 'refresher'
  | 'refreshingActiveConversationId'
  | 'refreshingActiveSubConversationId'
  | 'renderedConversations'
  | 'state'
  | 'subConversations'
  | 'threads'
> {
  /** Where the next page begins; nothing behind the last one, nor before the first one has come. */
  @observed private accessor nextPage: string | undefined;
  private running: Promise<void> | undefined;
  /** Lists that somebody may have scrolled. */
  readonly views = new Set<ListView>();
  /**
   * Conversations that were here when the list was loaded anew, and that no page has brought since; each with its last
   * message then.
   */
  private unconfirmed = new Map<Conversation, Conversation['lastRegularMessage']>();
  /** The `changeWatch`'s time when the list was asked for anew. */
  reloadedAt = 0;

  /** The list shows all that the service has counted. */
  get isComplete(): boolean {
    return !this.store.conversationsToCome;
  }

  /** Loads the first page, with which everything begins anew. Never fails. */
  async reload(): Promise<void> {
    if (isLoading(this.store.state)) {
      return;
    }
    runInAction(() => {
      this.store.conversationListReloadState = LOADING;
      if (this.store.state === LOADED) {
        this.store.state = LOADING;
      }
    });
    await this.store.listDownload.run(
      () => this.loadPage(true),
      () => this.reload(),
    );
  }

  /** The page before the next one is here. */
  get isReady(): boolean {
    return !!this.nextPage && !isLoading(this.store.state);
  }

  /** Loads the page after the last one. Who asks meanwhile gets the same one. Fails when it can't be had. */
  async loadNext(): Promise<void> {
    if (this.nextPage) {
      this.running ??= this.loadPage(false).finally(() => {
        this.running = undefined;
      });
      await this.running;
    }
  }

  private async loadPage(isReload: boolean): Promise<void> {
    const { userStore } = this.stores;
    const { changeWatch, downloads, refresher, threads } = this.store;
    const session = userStore.uniqueLocalId;
    const askedAt = changeWatch.now;
    const after = isReload ? undefined : this.nextPage;
    const held = Array.from(this.store.conversations.values()).filter((one) => !one.isSubConversation);
    const heldBefore = new Map(held.map((one) => [one, one.lastRegularMessage]));
    const { refreshingActiveConversationId: activeId, refreshingActiveSubConversationId: activeSubId } =
      this.store;
    const { items, rsm } = await this.askForPage(after);
    userStore.throwIfOtherUser(session);
    const listed = await downloads.loadConversationItems(items, askedAt);
    const parts = await downloads.downloadArchivedParts(listed);
    const pageIds = new Set([...items, ...parts].map((one) => one?.id));
    if (isReload && activeId && !pageIds.has(activeId)) {
      // It may stand further down in the list, or have been put away on another device.
      await downloads.renew(activeId);
    }
    userStore.throwIfOtherUser(session);
    if (!isReload && after !== this.nextPage) {
      // Stale response: the list was reloaded meanwhile, and goes on elsewhere.
      return;
    }
    // Events that came before the answer: the service has counted them already.
    liveEvents.applyWaiting();
    const inUse = runInAction(() => {
      this.store.appendConversations([...listed, ...parts], true, isReload);
      // With these the list of groups begins, also at the next start.
      const firstGroups = this.store.renderedConversations
        .filter((one) => one.isGroup)
        .slice(0, SAVED_GROUPS);
      for (const id of pageIds) {
        const conversation = this.store.getConversationById(id);
        conversation?.markAsPassing(!isReload && !firstGroups.includes(conversation));
      }
      const end = findEnd(items);
      this.nextPage = end?.updated_at_raw === after ? undefined : end?.updated_at_raw;
      if (isReload) {
        this.unconfirmed = heldBefore;
        this.reloadedAt = askedAt;
      }
      const missing = this.dropOutdated(pageIds, this.store.getConversationById(end?.id));
      // The service's count may lack what has come since, what is unsent, and what a link has brought of the archive.
      const counted = this.store.renderedConversations.filter(
        (one) => !one.closed && !one.lastWrittenId && (heldBefore.has(one) || pageIds.has(one.id)),
      );
      this.store.conversationsToCome = this.nextPage ? Math.max(0, rsm.count - counted.length) : 0;
      if (isReload) {
        this.resetSubConversations();
      }
      threads.initializeMuteSettingsOfSubTopics();
      if (isReload) {
        this.store.listDownload.markLoaded();
      }
      return missing;
    });
    for (const { id, isNew } of inUse) {
      // The service has just told of the one that was on screen before.
      if (!isNew && id !== activeId) {
        downloads.renew(id);
      }
    }
    if (isReload) {
      refresher.onConversationListReloadStateLoaded(activeId, activeSubId);
      this.confirmRows().catch(() => {});
    }
  }

  /** The rows in use come again page by page. */
  private async confirmRows(): Promise<void> {
    while (this.unconfirmed.size && this.nextPage) {
      await untilDone(() => this.loadNext());
    }
  }

  private async askForPage(after: string | undefined): Promise<ListPage<ConversationItem>> {
    const chat = await getChatClient();
    return this.stores.userStore.userIsGuest ? chat.getConversations(after) : chat.getMergeViews({ after });
  }

  /**
   * Of the entries that were here when the list was loaded anew, drops those that it should have named by now: they were
   * put away on another device, or lie further down than anybody has scrolled and come again page by page. All that is
   * shown as one is one entry. Yields what stays because it is in use, of which the service has to be asked.
   */
  private dropOutdated(
    pageIds: ReadonlySet<Id | undefined>,
    pageEnd: Conversation | undefined,
  ): Conversation[] {
    const { changeWatch, renderedConversations } = this.store;
    const former = this.unconfirmed;
    const lowestRows = new Set(Array.from(this.views, ({ lowestRow }) => lowestRow));
    const scrolled = new Set(
      renderedConversations.slice(0, renderedConversations.findLastIndex((row) => lowestRows.has(row)) + 1),
    );
    // On screen, unsent, or changed since the list was asked for.
    const isInUse = (one: Conversation) =>
      this.store.isOnScreen(one) ||
      one.lastWrittenId !== undefined ||
      one.lastRegularMessage !== former.get(one) ||
      changeWatch.hasChanged(one.id, this.reloadedAt);
    const isToCome = (one: Conversation) =>
      !!this.nextPage && scrolled.has(one) && timeOf(one) < timeOf(pageEnd);

    const missing = [...former.keys()].filter(({ id }) => !pageIds.has(id));
    const entries = [...groupBy(missing, ({ id, mergeViewId }) => mergeViewId ?? id).values()];
    const unused = entries.filter((entry) => !entry.some(isInUse));
    const toCome = unused.filter((entry) => entry.some(isToCome)).flat();
    this.unconfirmed = new Map(toCome.map((one) => [one, former.get(one)]));
    const dropped = new Set(unused.flat().filter((one) => !this.unconfirmed.has(one)));
    const kept = [...this.store.conversations.values()].filter((one) => !dropped.has(one));
    // Some may have another id than before.
    this.store.conversations.replace(kept.map((one): [Id, Conversation] => [one.id, one]));
    return missing.filter(isInUse);
  }

  resetState(): void {
    this.nextPage = undefined;
    this.running = undefined;
    this.unconfirmed.clear();
  }

  private resetSubConversations(): void {
    for (const conversation of this.store.subConversations) {
      if (!this.store.isOnScreen(conversation)) {
        conversation.reset();
      }
    }
  }
}

function timeOf(conversation: Conversation | undefined): number {
  return conversation?.lastRegularMessage?.timestampRaw ?? Number.MAX_VALUE;
}

/** The last entry of a page. The older conversations of a merge view stand below the one that gives it its place. */
function findEnd(items: readonly (ConversationItem | null)[]): ConversationItem | undefined {
  const entries = new Map<Id, ConversationItem>();
  for (const item of items) {
    const entry = item?.merge_view_id ?? item?.id;
    if (item?.updated_at_raw && entry && !entries.has(entry)) {
      entries.set(entry, item);
    }
  }
  return [...entries.values()].at(-1);
}
