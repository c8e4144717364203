import type { Id } from 'core-client';
import { createAtom, type ObservableMap, observe, untracked } from 'mobx';
import type { Conversation } from '../conversations/Conversation';

/** A row of the list as it was when its conversation last changed. */
interface Row {
  time: number;
  /** Of equal ones the first to come stands first. */
  number: number;
  isUnread: boolean;
}

/** The list shows conversations of its own, and none that only came along with something else. */
export function shouldRenderConversation(conversation: Conversation): boolean {
  const { isNew, isSubConversation, manuallyDownloaded, conversationIsPublishServiceType } = conversation;
  return !isNew && !isSubConversation && !manuallyDownloaded && !conversationIsPublishServiceType;
}

/**
 * The rows of the conversation list: those with the latest message first, and of each merge view only the first.
 * Every live message changes it, so only conversations that have changed are looked at again, however many there are.
 */
export class ConversationRows {
  readonly held: ObservableMap<Id, Conversation>;
  private readonly getMergeView: (id: Id) => readonly Conversation[];
  private readonly changes = createAtom('conversation rows');
  private readonly changed = new Set<Conversation>();
  private readonly numbers = new Map<Conversation, number>();
  private readonly mergeViewIds = new Map<Conversation, Id>();
  private readonly rows = new Map<Conversation, Row>();
  /** Both in the order of the list. */
  private readonly order: Row[] = [];
  private listed: readonly Conversation[] = [];
  /** The list that is being made: one copy does for all that has changed together. */
  private nextListed: Conversation[] | undefined = undefined;
  private unread = 0;
  private lastNumber = 0;

  constructor(held: ObservableMap<Id, Conversation>, getMergeView: (id: Id) => readonly Conversation[]) {
    this.held = held;
    this.getMergeView = getMergeView;
    for (const conversation of held.values()) {
      this.follow(conversation);
    }
    observe(held, (change) => {
      if (change.type !== 'add') {
        change.oldValue.onSavedChange = undefined;
        this.numbers.delete(change.oldValue);
        this.markChanged(change.oldValue);
      }
      if (change.type !== 'delete') {
        this.follow(change.newValue);
      }
    });
  }

  get conversations(): readonly Conversation[] {
    this.update();
    return this.listed;
  }

  get unreadCount(): number {
    this.update();
    return this.unread;
  }

  private follow(conversation: Conversation): void {
    conversation.onSavedChange = () => this.markChanged(conversation);
    this.numbers.set(conversation, ++this.lastNumber);
    this.markChanged(conversation);
  }

  private markChanged(conversation: Conversation): void {
    if (!this.changed.has(conversation)) {
      this.changed.add(conversation);
      this.changes.reportChanged();
    }
  }

  private update(): void {
    this.changes.reportObserved();
    if (this.changed.size) {
      untracked(() => {
        const toPlace = this.findAffected();
        this.changed.clear();
        for (const conversation of toPlace) {
          this.place(conversation);
        }
        this.listed = this.nextListed ?? this.listed;
        this.nextListed = undefined;
      });
    }
  }

  /** A subtopic can make its group unread, and one conversation can take another's place in their merge view. */
  private findAffected(): ReadonlySet<Conversation> {
    const affected = new Set(this.changed);
    for (const conversation of this.changed) {
      const { parentConversationId, mergeViewId } = conversation;
      const formerId = this.mergeViewIds.get(conversation);
      const parent = parentConversationId && this.held.get(parentConversationId);
      if (parent) {
        affected.add(parent);
      }
      for (const id of mergeViewId === formerId ? [mergeViewId] : [mergeViewId, formerId]) {
        for (const joined of id ? this.getMergeView(id) : []) {
          affected.add(joined);
        }
      }
    }
    return affected;
  }

  private place(conversation: Conversation): void {
    const { mergeViewId } = conversation;
    const isHeld = this.held.get(conversation.id) === conversation;
    if (isHeld && mergeViewId) {
      this.mergeViewIds.set(conversation, mergeViewId);
    } else {
      this.mergeViewIds.delete(conversation);
    }
    const former = this.rows.get(conversation);
    const from = former ? this.placeOf(former) : -1;
    if (former) {
      this.order.splice(from, 1);
      this.rows.delete(conversation);
      this.unread -= former.isUnread ? 1 : 0;
    }
    const row = isHeld && this.isListed(conversation) ? this.read(conversation) : undefined;
    const to = row ? this.placeOf(row) : -1;
    if (row) {
      this.order.splice(to, 0, row);
      this.rows.set(conversation, row);
      this.unread += row.isUnread ? 1 : 0;
    }
    if (from !== to) {
      this.move(conversation, from, to);
    }
  }

  /** Of a merge view the conversation stands for all that would come first. */
  private isListed(conversation: Conversation): boolean {
    return (
      shouldRenderConversation(conversation) &&
      (!conversation.mergeViewId ||
        this.getMergeView(conversation.mergeViewId).every(
          (other) =>
            other === conversation ||
            !shouldRenderConversation(other) ||
            compareRows(this.read(conversation), this.read(other)) < 0,
        ))
    );
  }

  private read(conversation: Conversation): Row {
    const { lastRegularMessage, isUnread } = conversation;
    const time = lastRegularMessage?.timestampRaw ?? Number.MAX_VALUE;
    return { time, number: this.numbers.get(conversation) ?? 0, isUnread };
  }

  private placeOf(row: Row): number {
    let [start, end] = [0, this.order.length];
    while (start < end) {
      const middle = (start + end) >> 1;
      if (compareRows(this.order[middle]!, row) < 0) {
        start = middle + 1;
      } else {
        end = middle;
      }
    }
    return start;
  }

  private move(conversation: Conversation, from: number, to: number): void {
    this.nextListed ??= this.listed.slice();
    if (from >= 0) {
      this.nextListed.splice(from, 1);
    }
    if (to >= 0) {
      this.nextListed.splice(to, 0, conversation);
    }
  }
}

function compareRows(one: Row, other: Row): number {
  return other.time - one.time || one.number - other.number;
}
