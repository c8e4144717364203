import type { ConversationItem, Id } from 'core-client';
import { runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { isRefusal } from '../../app/errors/apiErrors';
import { isLoading } from '../../app/loadStates';
import { getChatClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import type { ConversationsStore } from '../ConversationsStore';
import type { Conversation } from '../conversations/Conversation';
import { liveEvents } from './liveEvents';
import { StorePart } from './StorePart';

const { LOADED, LOADING } = LOAD_STATES;

interface ListView {
  /** The last one that is drawn. */
  readonly lowestRow: Conversation | undefined;
}

/** Downloads the list of regular conversations, page by page as the user scrolls it. */
export class ConversationPages extends StorePart<
  ConversationsStore,
  | 'appendConversations'
  | 'archiveConversationLocally'
  | 'changeWatch'
  | 'conversationListReloadState'
  | 'conversations'
  | 'conversationsAmount'
  | 'countedConversations'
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
  /** Where the next page begins; nothing behind the last one. */
  @observed private accessor nextPage: string | undefined;
  /** Lists that somebody may have scrolled. */
  readonly views = new Set<ListView>();
  /**
   * Conversations that were here when the list was loaded anew, and that no page has brought since; each with its last
   * message then.
   */
  private unconfirmed = new Map<Conversation, Conversation['lastRegularMessage']>();

  /** The last page has come. */
  get isAllHere(): boolean {
    return !this.nextPage;
  }

  get isComplete(): boolean {
    const { conversationsAmount, renderedConversations } = this.store;
    return renderedConversations.length >= conversationsAmount;
  }

  /** Loads the first page, with which everything begins anew. Never fails. */
  reload(): Promise<void> {
    return this.download(true);
  }

  /** Loads the page after the last one. Never fails. */
  async loadNext(): Promise<void> {
    if (this.nextPage) {
      await this.download(false);
    }
  }

  private async download(isReload: boolean): Promise<void> {
    if (isLoading(this.store.state)) {
      return;
    }
    runInAction(() => {
      if (isReload) {
        this.store.conversationListReloadState = LOADING;
      }
      if (this.store.state === LOADED) {
        this.store.state = LOADING;
      }
    });
    await this.store.listDownload.run(
      () => this.loadPage(isReload),
      () => this.download(isReload),
    );
  }

  private async loadPage(isReload: boolean): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const after = isReload ? undefined : this.nextPage;
    const held = Array.from(this.store.conversations.values());
    const heldBefore = new Map(held.map((one) => [one, one.lastRegularMessage]));
    const { refreshingActiveConversationId: activeId, refreshingActiveSubConversationId: activeSubId } =
      this.store;
    const { items, end, rsm, conversations, parts, open } = await this.store.changeWatch.during((changed) =>
      this.askForPage(after, isReload ? activeId : null, changed),
    );
    const pageIds = new Set([...items, ...parts, ...conversations].map((one) => one?.id));
    userStore.throwIfOtherUser(session);
    // The service has counted them already.
    liveEvents.applyWaiting();
    runInAction(() => {
      this.store.appendConversations([...conversations, ...parts, ...open], true, isReload);
      for (const id of pageIds) {
        this.store.getConversationById(id)?.markAsPassing(!isReload);
      }
      this.store.countedConversations = rsm.count + this.countUncounted(heldBefore, pageIds);
      // A page that was asked for before the list was loaded anew doesn't tell where to go on.
      if (isReload || after === this.nextPage) {
        this.nextPage = end?.updated_at_raw === after ? undefined : end?.updated_at_raw;
      }
      this.unconfirmed = isReload ? heldBefore : this.unconfirmed;
      this.dropOutdated(pageIds, this.store.getConversationById(end?.id));
      if (isReload) {
        this.resetSubConversations();
      }
      this.store.threads.initializeMuteSettingsOfSubTopics();
      this.store.listDownload.markLoaded();
    });
    if (isReload) {
      this.store.refresher.onConversationListReloadStateLoaded(activeId, activeSubId);
    }
    if (this.unconfirmed.size) {
      this.loadNext();
    }
  }

  private async askForPage(after: string | undefined, openId: Id | null, changed: ReadonlySet<Id>) {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { downloads } = this.store;
    const chat = await getChatClient();
    const { items, rsm } = userStore.userIsGuest
      ? await chat.getConversations(after)
      : await chat.getMergeViews({ after });
    userStore.throwIfOtherUser(session);
    const conversations = await downloads.loadConversationItems(items);
    const parts = await downloads.downloadArchivedParts(conversations);
    const isOpenListed = [...items, ...parts].some((one) => one?.id === openId);
    const open = openId && !isOpenListed ? await this.loadOpenOne(openId) : [];
    const renewed = await this.store.changeWatch.during(async (changedSince) => {
      const listed = await downloads.renewOutdated(conversations, changed);
      const listedIds = new Set(listed.map(({ id }) => id));
      // The user may have been taken out of a group, and back into it since the page was asked for.
      const back = await downloads.renewOutdated(
        this.store.renderedConversations.filter(({ id }) => changed.has(id) && !listedIds.has(id)),
        changed,
      );
      return downloads.renewOutdated([...listed, ...back], changedSince);
    });
    const current = renewed.filter(({ closed }) => !closed);
    const left = new Set(conversations.map(({ id }) => id));
    for (const { id } of current) {
      left.delete(id);
    }
    return {
      items: items.filter((item) => !left.has(item?.id)),
      end: findEnd(items),
      rsm,
      parts,
      open,
      conversations: current,
    };
  }

  /** Rows that the service's count may lack: archived ones that a link has brought, and what has come since. */
  private countUncounted(
    heldBefore: ReadonlyMap<Conversation, unknown>,
    pageIds: ReadonlySet<Id | undefined>,
  ): number {
    return this.store.renderedConversations.filter(
      (one) => one.closed || one.isNew || !(heldBefore.has(one) || pageIds.has(one.id)),
    ).length;
  }

  /** The conversation on screen may stand further down in the list, or have been put away on another device. */
  private async loadOpenOne(id: Id): Promise<Conversation[]> {
    try {
      const chat = await getChatClient();
      const item = await chat.getConversationById(id);
      const { downloads } = this.store;
      const loaded = await downloads.loadConversationItems(item ? [item] : []);
      const joined = [...loaded, ...(await downloads.downloadArchivedParts(loaded))];
      const wasApart = this.store.getConversationById(id)?.manuallyDownloaded ?? true;
      for (const conversation of joined) {
        conversation.manuallyDownloaded = wasApart || conversation.closed;
      }
      return joined;
    } catch (error) {
      const held = this.store.getConversationById(id);
      if (isRefusal(error) && held && !held.lastWrittenId) {
        // The user was taken out of it, and its screen closes.
        this.store.archiveConversationLocally(held);
      }
      return [];
    }
  }

  /**
   * Drops what the service's list no longer has, and what lies further down in it than anybody has scrolled: that comes
   * again page by page. What is new, and what the user has written or has open, outlives the list as well.
   */
  private dropOutdated(pageIds: ReadonlySet<Id | undefined>, pageEnd: Conversation | undefined): void {
    const { renderedConversations } = this.store;
    const lowestRows = new Set(Array.from(this.views, ({ lowestRow }) => lowestRow));
    const end = renderedConversations.findLastIndex((row) => lowestRows.has(row)) + 1;
    const rowsInUse = new Set(renderedConversations.slice(0, end));
    const dropped = new Set<Conversation>();
    const inUse = new Set<Conversation>();
    for (const [conversation, formerLastMessage] of this.unconfirmed) {
      const isInUse =
        conversation.isSubConversation ||
        conversation.lastRegularMessage !== formerLastMessage ||
        this.store.isOnScreen(conversation) ||
        conversation.lastWrittenId !== undefined;
      // With one that has come anew has come all that is still shown as one with it.
      if (isInUse && !pageIds.has(conversation.id)) {
        inUse.add(conversation);
      }
    }
    for (const conversation of this.unconfirmed.keys()) {
      const isKept =
        pageIds.has(conversation.id) || conversation.conversationsInMergeView.some((one) => inUse.has(one));
      const isStillToCome =
        this.nextPage && rowsInUse.has(conversation) && timeOf(conversation) < timeOf(pageEnd);
      if (isKept || !isStillToCome) {
        this.unconfirmed.delete(conversation);
      }
      if (!isKept && !isStillToCome) {
        dropped.add(conversation);
      }
    }
    const kept = [...this.store.conversations.values()].filter((one) => !dropped.has(one));
    // Some may have another id than before.
    this.store.conversations.replace(kept.map((one): [Id, Conversation] => [one.id, one]));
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
