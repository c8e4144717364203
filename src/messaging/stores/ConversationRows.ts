import type { Id } from 'core-client';
import { createAtom, type ObservableMap, observe, untracked } from 'mobx';
import type { Conversation } from '../conversations/Conversation';

/** What the list has to know of one conversation. */
interface Row {
  conversation: Conversation;
  /** Of equal ones the first to come stands first. */
  number: number;
  time: number;
  mergeViewId: Id | undefined;
  isUnread: boolean;
}

export interface ListedConversations {
  conversations: readonly Conversation[];
  unreadCount: number;
}

/** The list shows conversations of its own, and none that only came along with something else. */
export function shouldRenderConversation(conversation: Conversation): boolean {
  const { isNew, isSubConversation, manuallyDownloaded, conversationIsPublishServiceType } = conversation;
  return !isNew && !isSubConversation && !manuallyDownloaded && !conversationIsPublishServiceType;
}

/**
 * The list of conversations: those with the latest message first, and of each merge view only the first. Every live
 * message changes it, so only the conversations that have changed are looked at again, however many there are.
 */
export class ConversationRows {
  readonly conversations: ObservableMap<Id, Conversation>;
  private readonly changes = createAtom('conversation rows');
  private readonly changed = new Set<Conversation>();
  private readonly rows = new Map<Conversation, Row>();
  private order: Row[] = [];
  private lastNumber = 0;
  private result: ListedConversations = { conversations: [], unreadCount: 0 };
  private isResultStale = false;

  constructor(conversations: ObservableMap<Id, Conversation>) {
    this.conversations = conversations;
    for (const conversation of conversations.values()) {
      this.follow(conversation);
    }
    observe(conversations, (change) => {
      if (change.type !== 'add') {
        change.oldValue.onSavedChange = undefined;
        this.markChanged(change.oldValue);
      }
      if (change.type !== 'delete') {
        this.follow(change.newValue);
      }
    });
  }

  get listed(): ListedConversations {
    this.changes.reportObserved();
    if (this.changed.size) {
      untracked(() => this.update());
    }
    if (this.isResultStale) {
      this.collect();
    }
    return this.result;
  }

  private follow(conversation: Conversation): void {
    conversation.onSavedChange = () => this.markChanged(conversation);
    this.markChanged(conversation);
  }

  private markChanged(conversation: Conversation): void {
    if (!this.changed.has(conversation)) {
      this.changed.add(conversation);
      this.changes.reportChanged();
    }
  }

  private update(): void {
    const toRead = new Set<Conversation>();
    for (const conversation of this.changed) {
      toRead.add(conversation);
      // Whether these are unread may depend on it.
      const parent = this.conversations.get(conversation.parentConversationId);
      if (parent) {
        toRead.add(parent);
      }
      if (conversation.isTempMergeView) {
        for (const joined of conversation.conversationsInMergeView) {
          toRead.add(joined);
        }
      }
    }
    this.changed.clear();
    for (const conversation of toRead) {
      this.place(conversation);
    }
  }

  private place(conversation: Conversation): void {
    const former = this.rows.get(conversation);
    const row = this.read(conversation, former);
    if (former && row && former.time === row.time && former.mergeViewId === row.mergeViewId) {
      if (former.isUnread !== row.isUnread) {
        former.isUnread = row.isUnread;
        this.isResultStale = true;
      }
      return;
    }
    if (former) {
      this.order.splice(this.placeOf(former), 1);
      this.rows.delete(conversation);
      this.isResultStale = true;
    }
    if (row) {
      this.order.splice(this.placeOf(row), 0, row);
      this.rows.set(conversation, row);
      this.isResultStale = true;
    }
  }

  private read(conversation: Conversation, former: Row | undefined): Row | undefined {
    const isHeld = this.conversations.get(conversation.id) === conversation;
    if (!isHeld || !shouldRenderConversation(conversation)) {
      return undefined;
    }
    const { lastRegularMessage, mergeViewId, isUnread } = conversation;
    return {
      conversation,
      number: former?.number ?? ++this.lastNumber,
      time: lastRegularMessage?.timestampRaw ?? Number.MAX_VALUE,
      mergeViewId,
      isUnread,
    };
  }

  private placeOf({ time, number }: Row): number {
    let [start, end] = [0, this.order.length];
    while (start < end) {
      const middle = (start + end) >> 1;
      const other = this.order[middle]!;
      if (other.time > time || (other.time === time && other.number < number)) {
        start = middle + 1;
      } else {
        end = middle;
      }
    }
    return start;
  }

  private collect(): void {
    const mergeViews = new Set<Id>();
    const conversations: Conversation[] = [];
    let unreadCount = 0;
    for (const { conversation, mergeViewId, isUnread } of this.order) {
      if (mergeViewId) {
        if (mergeViews.has(mergeViewId)) {
          continue;
        }
        mergeViews.add(mergeViewId);
      }
      conversations.push(conversation);
      unreadCount += isUnread ? 1 : 0;
    }
    const former = this.result.conversations;
    const isSame =
      former.length === conversations.length && former.every((held, place) => held === conversations[place]);
    this.result = { conversations: isSame ? former : conversations, unreadCount };
    this.isResultStale = false;
  }
}
