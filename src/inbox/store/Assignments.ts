import { action } from 'mobx';
import { StorePart } from '../../app/stores/StorePart';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { Person } from '../../people/team/Person';
import type { CsgConversationsStore } from '../CsgConversationsStore';

type Holders = Pick<Partial<CsgConversation>, 'assignedPerson' | 'suggestedPerson'>;

/** Who has a conversation, and so whether and where it stands in the inboxes. */
export class Assignments extends StorePart<
  CsgConversationsStore,
  | 'appendConversations'
  | 'counters'
  | 'getConversationById'
  | 'getConversationsWith'
  | 'initIncomingConversation'
  | 'isOnScreen'
  | 'loader'
  | 'onConversationChange'
  | 'removeConversation'
  | 'waitUntil'
> {
  /** Undoes `archiveConversationLocally` when the service can't close the conversation. */
  putBack(conversation: CsgConversation): void {
    const isHeld = !!this.store.getConversationById(conversation.id);
    this.store.counters.follow(conversation, () => {
      if (isHeld) {
        conversation.closedAt = undefined;
      } else {
        this.store.appendConversations([conversation]);
      }
    });
  }

  /** `isKept`: something waits there, among the closed ones. */
  archiveConversationLocally(conversation: CsgConversation, isKept = conversation.hasUnsentMessage): void {
    this.store.counters.follow(conversation, () => {
      if (isKept) {
        conversation.closedAt = Date.now();
      } else {
        this.store.removeConversation(conversation.id);
      }
    });
    this.stores.notificationsStore.removeMessageNotification(conversation.id);
    this.partFrom(conversation);
  }

  /** The user's others with that customer have shown its messages, too. What is before the user's eyes stays. */
  private partFrom({ id, participantId = '' }: CsgConversation): void {
    for (const other of this.store.getConversationsWith(participantId)) {
      if (other.messages.some(({ convId }) => convId === id) && !this.store.isOnScreen(other)) {
        this.store.loader.getMessagesForConversation({ conversation: other });
      }
    }
  }

  /** `notify`: somebody has just done it, and it isn't only read in a record. */
  setAssignedPersonToConversation(conversation: CsgConversation, person: Person, notify = false): void {
    this.handTo(person, conversation, { assignedPerson: person }, notify);
  }

  /** To a member, or to nobody: then it waits again. */
  setSuggestedPersonToConversation(
    conversation: CsgConversation,
    person: Person | undefined,
    notify = false,
  ): void {
    this.handTo(person, conversation, { suggestedPerson: person }, notify);
  }

  @action
  private handTo(
    holder: Person | undefined,
    conversation: CsgConversation,
    { assignedPerson, suggestedPerson }: Holders,
    notify: boolean,
  ): void {
    const isToColleague = !!holder && holder.jid !== this.stores.userStore.jid;
    if (notify && conversation.isClosed) {
      // Whoever takes or offers a closed conversation opens it again.
      this.store.counters.follow(conversation, () => {
        conversation.closedAt = undefined;
      });
    }
    const former = assignedPerson ? conversation.assignedPerson : conversation.suggestedPerson;
    if (isToColleague && former?.jid === holder.jid) {
      this.leaveWhenAllIsSent(conversation);
      return;
    }
    if (isToColleague && !conversation.isFromInboxesQuery) {
      this.leaveToColleague(conversation, { assignedPerson, suggestedPerson }, notify);
      return;
    }
    this.store.counters.follow(conversation, () => {
      conversation.assignedPerson = assignedPerson;
      conversation.suggestedPerson = suggestedPerson;
      if (!isToColleague) {
        conversation.isKeptForUnsent = false;
        conversation.manuallyDownloaded = false;
      }
    });
    if (notify && !isToColleague) {
      this.store.onConversationChange(conversation);
    }
  }

  /**
   * It is no business of the user's any more. What they have written there stays in reach until it is sent, and a screen
   * that shows the conversation still tells whose it is.
   */
  @action
  private leaveToColleague(
    conversation: CsgConversation,
    { assignedPerson, suggestedPerson }: Holders,
    notify: boolean,
  ): void {
    const isAllSent = !conversation.lastWrittenId;
    if (isAllSent) {
      this.archiveConversationLocally(conversation);
    } else {
      this.leaveWhenAllIsSent(conversation);
    }
    this.store.counters.follow(conversation, () => {
      conversation.isKeptForUnsent = !isAllSent;
      conversation.assignedPerson = assignedPerson;
      conversation.suggestedPerson = suggestedPerson;
    });
    if (notify && isAllSent && conversation.internalNotesNumber > 0) {
      // It stays in the user's inbox if a note names the user, which only the service knows. The next list tells it, too.
      this.store.initIncomingConversation({ jid: conversation.jid!, isMoved: true }).catch(() => {});
    }
  }

  /** Does nothing without something unsent, which may wait there since before the app was started. Never fails. */
  private async leaveWhenAllIsSent(conversation: CsgConversation): Promise<void> {
    if (!conversation.lastWrittenId) {
      return;
    }
    await this.store.waitUntil(() => !conversation.lastWrittenId).catch(() => {});
    const { id, isFromInboxesQuery, isWithUser } = conversation;
    if (isFromInboxesQuery) {
      conversation.isKeptForUnsent = false;
    } else if (!isWithUser && this.store.getConversationById(id)) {
      this.leaveToColleague(conversation, conversation, true);
    }
  }

  resetState(): void {}
}
