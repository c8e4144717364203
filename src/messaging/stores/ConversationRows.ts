import type { Id } from 'core-client';
import type { ObservableMap } from 'mobx';
import type { Conversation } from '../conversations/Conversation';
import { SortedConversations, type SortedRow } from './SortedConversations';

/** A conversation in which nobody has written yet stands on top. */
const NEVER = Number.MAX_VALUE;

interface Row extends SortedRow {
  time: number;
}

/** The list shows conversations of its own, and none that only came along with something else. */
export function shouldRenderConversation(conversation: Conversation): boolean {
  const { isNew, isSubConversation, manuallyDownloaded, conversationIsPublishServiceType } = conversation;
  const isOnlyBegun = isNew && conversation.isEmpty;
  return !isOnlyBegun && !isSubConversation && !manuallyDownloaded && !conversationIsPublishServiceType;
}

/** The rows of the conversation list: those with the latest message first, and of each merge view only the first. */
export class ConversationRows extends SortedConversations<Conversation, Row> {
  private readonly getMergeView: (id: Id) => readonly Conversation[];
  private readonly mergeViewIds = new Map<Conversation, Id>();

  constructor(held: ObservableMap<Id, Conversation>, getMergeView: (id: Id) => readonly Conversation[]) {
    super(held);
    this.getMergeView = getMergeView;
  }

  protected override compare(one: Row, other: Row): number {
    return other.time - one.time;
  }

  /** A subtopic can make its group unread, and one conversation can take another's place in their merge view. */
  protected override findAffected(): ReadonlySet<Conversation> {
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

  protected override place(conversation: Conversation): void {
    const { mergeViewId } = conversation;
    if (this.isHeld(conversation) && mergeViewId) {
      this.mergeViewIds.set(conversation, mergeViewId);
    } else {
      this.mergeViewIds.delete(conversation);
    }
    super.place(conversation);
  }

  protected override read(conversation: Conversation): Omit<Row, 'number'> | undefined {
    const { isUnread, lastRegularMessage } = conversation;
    return shouldRenderConversation(conversation)
      ? { time: lastRegularMessage?.timestampRaw ?? NEVER, isUnread }
      : undefined;
  }

  /** Of the conversations in a merge view only the one that would come first has a row. */
  protected override rowOf(conversation: Conversation): Row | undefined {
    const row = super.rowOf(conversation);
    const { mergeViewId } = conversation;
    const joined = row && mergeViewId ? this.getMergeView(mergeViewId) : [];
    const isFirst = joined.every((other) => {
      const otherRow = other === conversation ? undefined : super.rowOf(other);
      return !otherRow || this.standsFor(row!, otherRow);
    });
    return isFirst ? row : undefined;
  }

  /** Nothing was said yet in a chat that was only begun: it doesn't hide what stands beside it. */
  private standsFor(row: Row, other: Row): boolean {
    const isEmpty = row.time === NEVER;
    return isEmpty === (other.time === NEVER) ? this.comesFirst(row, other) : !isEmpty;
  }
}
