import { action } from 'mobx';
import { StorePart } from '../../app/stores/StorePart';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { Person } from '../../people/team/Person';
import type { CsgConversationsStore } from '../CsgConversationsStore';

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
  @action
  setAssignedPersonToConversation(conversation: CsgConversation, person: Person, notify = false): void {
    const { assignedPerson, isAssignedToMe, isMy, isSuggestedToMe } = conversation;
    const isToMe = person.jid === this.stores.userStore.jid;
    if (notify && conversation.isClosed) {
      // Whoever takes a closed conversation opens it again.
      this.store.counters.follow(conversation, () => {
        conversation.closedAt = undefined;
      });
    }
    if (!isToMe && assignedPerson?.jid === person.jid) {
      this.leaveWhenAllIsSent(conversation);
      return;
    }
    if (!isToMe && (isAssignedToMe || isSuggestedToMe || !isMy)) {
      this.leaveToColleague(conversation, { assignedPerson: person }, notify);
      return;
    }
    this.store.counters.follow(conversation, () => {
      conversation.assignedPerson = person;
      conversation.suggestedPerson = undefined;
      if (isToMe) {
        conversation.manuallyDownloaded = false;
      }
    });
    if (notify && isToMe) {
      this.store.onConversationChange(conversation);
    }
  }

  /** To a member, or to nobody: then it waits again. */
  @action
  setSuggestedPersonToConversation(
    conversation: CsgConversation,
    person: Person | undefined,
    notify = false,
  ): void {
    if (person && person.jid !== this.stores.userStore.jid) {
      const { isAssignedToMe, isMy, isSuggestedToMe, suggestedPerson } = conversation;
      if (suggestedPerson?.jid === person.jid) {
        this.leaveWhenAllIsSent(conversation);
        return;
      }
      if (isMy && !isAssignedToMe && !isSuggestedToMe) {
        // A note has brought it into the user's inbox, where it stays whoever answers the customer.
        conversation.assignedPerson = undefined;
        conversation.suggestedPerson = person;
      } else {
        this.leaveToColleague(conversation, { suggestedPerson: person }, notify);
      }
      return;
    }
    const wasWithUser = conversation.isAssignedToMe || conversation.isSuggestedToMe;
    this.store.counters.follow(conversation, () => {
      conversation.assignedPerson = undefined;
      conversation.suggestedPerson = person;
      conversation.manuallyDownloaded = false;
      // To offer a closed conversation opens it again.
      conversation.closedAt = notify ? undefined : conversation.closedAt;
      if (wasWithUser && !person) {
        // Any other stays in the user's inbox, since a note names the user there.
        conversation.isFromInboxesQuery = false;
      }
    });
    if (notify) {
      this.store.onConversationChange(conversation);
    }
  }

  /**
   * It is no business of the user's any more. What they have written there stays in reach until it is sent, and a screen
   * that shows the conversation still tells whose it is.
   */
  private leaveToColleague(
    conversation: CsgConversation,
    { assignedPerson, suggestedPerson }: Pick<Partial<CsgConversation>, 'assignedPerson' | 'suggestedPerson'>,
    notify: boolean,
  ): void {
    const isAllSent = !conversation.lastWrittenId;
    if (isAllSent) {
      this.archiveConversationLocally(conversation);
    } else {
      this.leaveWhenAllIsSent(conversation);
    }
    this.store.counters.follow(conversation, () => {
      conversation.isFromInboxesQuery = !isAllSent;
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
    const { id, isAssignedToMe, isSuggestedToMe } = conversation;
    if (!isAssignedToMe && !isSuggestedToMe && this.store.getConversationById(id)) {
      this.leaveToColleague(conversation, conversation, true);
    }
  }

  resetState(): void {}
}
