import type { Id } from 'core-client';
import { createAtom, type ObservableMap, observe, untracked } from 'mobx';
import type { AnyConversation } from '../conversations/AnyConversation';

/** A row of the list as it was when its conversation last changed. */
export interface SortedRow {
  /** Decides between rows that are equal otherwise: the lower one stands first. */
  number: number;
  isUnread: boolean;
}

/**
 * A list of held conversations in an order of its own. Every live message changes it, so only conversations that have
 * changed are looked at again, however many there are.
 */
export abstract class SortedConversations<Kind extends AnyConversation, Row extends SortedRow> {
  readonly held: ObservableMap<Id, Kind>;
  protected readonly changed = new Set<Kind>();
  private readonly changes = createAtom('sorted conversations');
  private readonly numbers = new Map<Kind, number>();
  private readonly rows = new Map<Kind, Row>();
  /** Both in the order of the list. */
  private readonly order: Row[] = [];
  private listed: readonly Kind[] = [];
  /** The list that is being made: one copy does for all that has changed together. */
  private nextListed: Kind[] | undefined = undefined;
  private unread = 0;
  private lastNumber = 0;

  constructor(held: ObservableMap<Id, Kind>) {
    this.held = held;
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

  /** How a conversation stands in the list now; nothing when the list doesn't show it. */
  protected abstract read(conversation: Kind): Omit<Row, 'number'> | undefined;
  /** Below zero when the first one comes first; of equal ones the order in which they came decides. */
  protected abstract compare(one: Row, other: Row): number;

  get conversations(): readonly Kind[] {
    this.update();
    return this.listed;
  }

  get unreadCount(): number {
    this.update();
    return this.unread;
  }

  private follow(conversation: Kind): void {
    conversation.onSavedChange = () => this.markChanged(conversation);
    this.numbers.set(conversation, ++this.lastNumber);
    this.markChanged(conversation);
  }

  protected markChanged(conversation: Kind): void {
    if (!this.changed.has(conversation)) {
      this.changed.add(conversation);
      this.changes.reportChanged();
    }
  }

  protected update(): void {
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

  /** A changed conversation may move others. */
  protected findAffected(): ReadonlySet<Kind> {
    return new Set(this.changed);
  }

  protected isHeld(conversation: Kind): boolean {
    return this.held.get(conversation.id) === conversation;
  }

  protected place(conversation: Kind): void {
    const former = this.rows.get(conversation);
    const from = former ? this.placeOf(former) : -1;
    if (former) {
      this.order.splice(from, 1);
      this.rows.delete(conversation);
      this.unread -= former.isUnread ? 1 : 0;
    }
    const row = this.isHeld(conversation) ? this.rowOf(conversation) : undefined;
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

  protected rowOf(conversation: Kind): Row | undefined {
    const row = this.read(conversation);
    return row && ({ ...row, number: this.numbers.get(conversation) ?? 0 } as Row);
  }

  protected comesFirst(one: Row, other: Row): boolean {
    return (this.compare(one, other) || one.number - other.number) < 0;
  }

  protected placeOf(row: Row): number {
    let [start, end] = [0, this.order.length];
    while (start < end) {
      const middle = (start + end) >> 1;
      if (this.comesFirst(this.order[middle]!, row)) {
        start = middle + 1;
      } else {
        end = middle;
      }
    }
    return start;
  }

  private move(conversation: Kind, from: number, to: number): void {
    this.nextListed ??= this.listed.slice();
    if (from >= 0) {
      this.nextListed.splice(from, 1);
    }
    if (to >= 0) {
      this.nextListed.splice(to, 0, conversation);
    }
  }
}
