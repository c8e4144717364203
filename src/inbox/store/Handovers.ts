import type { Addr, Id } from 'core-client';
import { action } from 'mobx';
import { parseJid } from '../../app/addresses/persistedJid';
import { LOAD_STATES } from '../../app/appConstants';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { createCustomError } from '../../app/errors/apiErrors';
import { isNotFound } from '../../app/errors/isNotFound';
import { isLoading } from '../../app/loadStates';
import { getChatClient } from '../../app/session/coreClient';
import { StorePart } from '../../app/stores/StorePart';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { Person } from '../../people/team/Person';
import type { CsgConversationsStore } from '../CsgConversationsStore';

/**
 * Who has a conversation: what the user does about it, and what becomes of it here. The service tells everybody of
 * whatever an agent does, so that a request itself changes nothing here.
 */
export class Handovers extends StorePart<
  CsgConversationsStore,
  | 'appendConversations'
  | 'counters'
  | 'getConversationById'
  | 'getConversationsWith'
  | 'initIncomingConversation'
  | 'isOnScreen'
  | 'loader'
  | 'markLoadedEnd'
  | 'onConversationChange'
  | 'reader'
  | 'removeConversation'
  | 'suggestions'
  | 'waitUntil'
> {
  /** What a take-over has opened and could not show yet. Duplicates: a retry must not write to the customer again. */
  private takenOver: { id: Id; text: string; jid: Addr } | undefined;

  /** Whether the customer is the user's to answer, at the service and now: others may have taken or closed it. */
  async isStillMine(conversation: CsgConversation): Promise<boolean> {
    try {
      const { assigned, closed_at } = await this.store.reader.readNow(conversation);
      return assigned === this.stores.userStore.jid && !closed_at;
    } catch (error) {
      if (isNotFound(error)) {
        return false;
      }
      throw error;
    }
  }

  // What the user does

  async assignConversation(conversation: CsgConversation): Promise<void> {
    this.store.suggestions.end(conversation);
    if (!conversation.receivesRealTimeMessages) {
      // Race: the user's answer may be there before what the customer has written meanwhile.
      this.store.markLoadedEnd(conversation);
    }
    const isLate = !ConnectionStore.connectedOverXMPP;
    const known = [this.stores.userStore.jid, conversation.assignedPerson?.jid];
    const { CSG } = await getChatClient();
    if (isLate) {
      // Race: by now a colleague may answer this customer, and would lose them.
      const { assigned } = await CSG.getConversation(conversation.jid!.bare);
      if (assigned && !known.includes(assigned)) {
        throw createCustomError({ cancelled: true });
      }
    }
    await CSG.assignConversation(conversation.csgId ?? '', conversation.id);
    this.loadJoined(conversation).catch(() => {});
  }

  /** From now on the user's other conversations with that customer are read together with this one. */
  private async loadJoined(conversation: CsgConversation): Promise<void> {
    // Until its first page is here the user has seen nothing of it.
    await this.store.waitUntil(() => !isLoading(conversation.loadingStatus));
    if (conversation.loadingStatus === LOAD_STATES.LOADED) {
      conversation.isExploited = false;
      await this.store.loader.expandConversation({ conversation });
    }
  }

  async suggestConversation({ csgId, id }: CsgConversation, { jid }: Person): Promise<void> {
    const { CSG } = await getChatClient();
    await CSG.suggestConversation({ user_jid: jid ?? '', csg_id: csgId ?? '', conv_id: id });
  }

  async unsuggestConversation({ csgId, id }: CsgConversation): Promise<void> {
    const { CSG } = await getChatClient();
    await CSG.suggestConversation({ csg_id: csgId ?? '', conv_id: id });
  }

  /** Writes to a colleague's customer, in a new conversation of the user's own. */
  async takeOverConversation(conversation: CsgConversation, text: string): Promise<CsgConversation> {
    const { id } = conversation;
    const { takenOver } = this;
    const jid =
      takenOver?.id === id && takenOver.text === text
        ? takenOver.jid
        : await this.askToTakeOver(conversation, text);
    this.takenOver = { id, text, jid };
    const begun = await this.store.initIncomingConversation({ jid: parseJid(jid), isCreated: true });
    if (!begun) {
      throw new Error(`The conversation ${jid} that was taken over isn't there`);
    }
    this.takenOver = undefined;
    this.store.loader.getMessagesForConversation({ conversation: begun });
    return begun;
  }

  private async askToTakeOver({ csgId, id }: CsgConversation, message_text: string): Promise<Addr> {
    const { myCsgs, myCsgWithEntireTeam } = this.stores.csgStore;
    const group = myCsgs.find((csg) => csg.csgId === csgId) ?? myCsgWithEntireTeam;
    if (!group) {
      throw new Error('The customer-service groups are not loaded');
    }
    const { CSG } = await getChatClient();
    const answer = await CSG.takeOverConversation({ csg_id: group.csgId, conv_id: id, message_text });
    return answer.conv_jid.bare;
  }

  /** Closes it at the service. With the texts the user hears how it went, and it never fails. */
  async archiveConversation({
    conversation,
    needNotify = false,
    successText = '',
    failedText = '',
  }: {
    conversation: CsgConversation;
    needNotify?: boolean;
    successText?: string;
    failedText?: string;
  }): Promise<void> {
    const { notificationsStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    try {
      const { CSG } = await getChatClient();
      await CSG.closeConversation(conversation.csgId ?? '', conversation.id);
      // Race: a file that is still being sent there must not open it again. The event finds it gone.
      conversation.closedAt = Date.now();
    } catch (error) {
      userStore.throwIfOtherUser(session);
      this.putBack(conversation);
      if (!needNotify) {
        throw error;
      }
      notificationsStore.addTextNotification(failedText);
      return;
    }
    if (needNotify) {
      notificationsStore.addTextNotification(successText);
    }
  }

  /** Undoes `archiveConversationLocally` when the service can't close the conversation. */
  private putBack(conversation: CsgConversation): void {
    const isHeld = !!this.store.getConversationById(conversation.id);
    this.store.counters.follow(conversation, () => {
      if (isHeld) {
        conversation.closedAt = undefined;
      } else {
        this.store.appendConversations([conversation]);
      }
    });
  }

  // What becomes of it here

  archiveConversationLocally(conversation: CsgConversation): void {
    this.store.counters.follow(conversation, () => {
      if (conversation.hasUnsentMessage) {
        // It waits there, among the closed ones.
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
    if (!isToMe && assignedPerson?.jid === person.jid) {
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
        // Whoever takes a closed conversation opens it again.
        conversation.closedAt = notify ? undefined : conversation.closedAt;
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
    this.store.counters.follow(conversation, () => {
      conversation.assignedPerson = undefined;
      conversation.suggestedPerson = person;
      conversation.manuallyDownloaded = false;
      // To offer a closed conversation opens it again.
      conversation.closedAt = notify ? undefined : conversation.closedAt;
      if (!person) {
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
      this.leaveWhenAllIsSent(conversation).catch(() => {});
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

  private async leaveWhenAllIsSent(conversation: CsgConversation): Promise<void> {
    await this.store.waitUntil(() => !conversation.lastWrittenId);
    const { id, isAssignedToMe, isSuggestedToMe } = conversation;
    if (!isAssignedToMe && !isSuggestedToMe && this.store.getConversationById(id)) {
      this.leaveToColleague(conversation, conversation, true);
    }
  }

  resetState(): void {
    this.takenOver = undefined;
  }
}
