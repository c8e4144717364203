/*
 * Holds the regular conversations in one map and derives from it the lists and lookups that the
 * app shows. Sorting and the unread count come from ConversationRows, and conversations with a
 * call are moved to the front of its result. Subconversations and merge views are grouped in
 * computed maps, so a lookup doesn't search all conversations again. Adding goes through
 * appendConversations, which keeps the amount in step and then joins phone conversations with
 * chats.
 */
import type { Id } from 'core-client';
import { action, computed } from 'mobx';
import { NUM_OF_CONVERSATIONS_TO_REFRESH } from '../../app/appConstants';
import { emptyMap, saved, savedMap } from '../../app/state/model';
import { MEMBER_TYPES } from '../../people/members/memberTypes';
import type { PhoneNumberPerson } from '../../people/members/PhoneNumberPerson';
import { Conversation } from '../conversations/Conversation';
import { ConversationChannel } from '../conversations/conversationChannel';
import { sortRegularConversations } from '../conversations/sortRegularConversations';
import { ConversationRows, shouldRenderConversation } from './ConversationRows';
import { ConversationsStoreBase } from './ConversationsStoreBase';

/** The user's regular conversations, and the lists in which they are shown. */
export abstract class ListedConversations extends ConversationsStoreBase<Conversation> {
  /** Also subtopics, and the internal notes of customer-service conversations. */
  @savedMap(() => Conversation) accessor conversations = emptyMap<Conversation>();
  /** How many entries the service's list has. */
  @saved accessor conversationsAmount = 0;

  /**
   * Bound to one map; the getter below makes new rows as soon as the store holds another map.
   */
  private currentRows: ConversationRows | undefined;

  // Lists

  private get rows(): ConversationRows {
    // Another map takes the place of the first one when the saved conversations are read back.
    if (this.currentRows?.held !== this.conversations) {
      // The lookup is passed as a function, so merge views are read from the store when the rows
      // need them, not when they are made.
      this.currentRows = new ConversationRows(this.conversations, (id) =>
        this.getConversationsWithMergeViewId(id),
      );
    }
    return this.currentRows!;
  }

  /** What the list shows: conversations with a call, then those with the latest message. */
  @computed({ keepAlive: true }) override get renderedConversations(): readonly Conversation[] {
    const { conversations } = this.rows;
    const { callsStore } = this.stores;
    const calls = callsStore.sortedCallsToRenderOnLists;
    if (!calls.length) {
      return conversations;
    }
    // A call without a conversation among the rows yields an empty array and so vanishes from the
    // result.
    const withCall = calls.flatMap(
      (call) =>
        conversations.find((conversation) => callsStore.getCallByConversation(conversation) === call) ?? [],
    );
    // A Set keeps the first place of a duplicate: with rows A, B, C and a call in C the list
    // becomes C, A, B.
    return [...new Set([...withCall, ...conversations])];
  }

  /** The same with the groups that only a call has brought here. */
  get renderedConversationsExtra(): readonly Conversation[] {
    const listed = this.renderedConversations;
    const called = this.stores.callsStore.sortedCallsToRenderOnLists.flatMap(
      ({ groupConversationId }) => this.getConversationById(groupConversationId) ?? [],
    );
    // Groups that are listed already keep their place; only the others are put in front. With none
    // to add, the listed array itself is returned.
    const added = called.filter((conversation) => !listed.includes(conversation));
    return added.length ? [...added, ...listed] : listed;
  }

  @computed({ keepAlive: true }) get unreadConversationsCount(): number {
    return this.rows.unreadCount;
  }

  /**
   * Taken from the rendered list, so groups with a call come first and may push out one with a
   * later message.
   */
  get newestGroupConversations(): Conversation[] {
    return this.renderedConversations
      .filter(({ isGroup }) => isGroup)
      .slice(0, NUM_OF_CONVERSATIONS_TO_REFRESH);
  }

  get newestOneToOneConversations(): Conversation[] {
    return this.renderedConversations
      .filter(({ isOneToOne }) => isOneToOne)
      .slice(0, NUM_OF_CONVERSATIONS_TO_REFRESH);
  }

  /**
   * Follows the order of the map, not that of the messages. The getters for subtopics and notes
   * and the grouping by parent all start from here.
   */
  @computed({ keepAlive: true }) get subConversations(): readonly Conversation[] {
    return [...this.conversations.values()].filter(({ isSubConversation }) => isSubConversation);
  }

  get subTopics(): Conversation[] {
    return this.subConversations.filter(({ isSubtopic }) => isSubtopic);
  }

  get internalNotes(): Conversation[] {
    return this.subConversations.filter(({ isInternalNote }) => isInternalNote);
  }

  /**
   * A subconversation without a parent id is in no group.
   */
  @computed({ keepAlive: true }) private get subConversationsByParent(): ReadonlyMap<Id, Conversation[]> {
    return groupBy(this.subConversations, ({ parentConversationId }) => parentConversationId);
  }

  /**
   * Yields an empty array for an unknown parent, so callers needn't check.
   */
  getSubConversationsOf(parentId: Id): readonly Conversation[] {
    return this.subConversationsByParent.get(parentId) ?? [];
  }

  /**
   * Covers the whole map, also conversations that the list doesn't show. Those without a merge
   * view are left out.
   */
  @computed({ keepAlive: true }) private get conversationsByMergeView(): ReadonlyMap<Id, Conversation[]> {
    return groupBy(this.conversations.values(), ({ mergeViewId }) => mergeViewId);
  }

  getConversationsWithMergeViewId(mergeViewId: Id): Conversation[] {
    return this.conversationsByMergeView.get(mergeViewId) ?? [];
  }

  getChatConversationFromMergeViewId(mergeViewId: Id): Conversation | undefined {
    return this.getConversationsWithMergeViewId(mergeViewId).find(
      ({ channel }) => channel === ConversationChannel.CHAT,
    );
  }

  /**
   * One merge view may hold several SMS conversations, so they are sorted first and the order
   * decides which one is taken; the chat lookup above takes the first in map order.
   */
  getSmsConversationFromMergeViewId(mergeViewId: Id): Conversation | undefined {
    return sortRegularConversations(this.getConversationsWithMergeViewId(mergeViewId)).find(
      ({ channel }) => channel === ConversationChannel.SMS,
    );
  }

  /**
   * Only a temporary merge view is spread out into its conversations; any other conversation
   * stands for itself.
   */
  override getJoinedConversations(conversation: Conversation): Conversation[] {
    return conversation.isTempMergeView ? conversation.conversationsInMergeView : [conversation];
  }

  // Adding

  @action
  override appendConversations(
    conversations: readonly Conversation[],
    replace = false,
    byAddress = false,
  ): Id[] {
    // Must come first: the count below looks the added ids up in the map and relies on finding
    // them.
    const added = super.appendConversations(conversations, replace, byAddress);
    if (added.length) {
      this.conversationsAmount += this.countNewEntries(added);
      // Comes after the count, so that merge views assigned here don't change what was counted as
      // new.
      this.joinPhoneConversations();
    }
    return added;
  }

  /** A merge view is one entry of the list, which the first of its conversations brings. */
  private countNewEntries(addedIds: readonly Id[]): number {
    const added = new Set(addedIds);
    const entries = addedIds.map((id) =>
      this.conversations.get(id)!.conversationsInMergeView.filter(shouldRenderConversation),
    );
    // If chat A was held and SMS B of the same merge view is added, the entry [A, B] isn't new. If
    // both are added, the entry turns up twice, and the Set of first conversations counts it once.
    // An entry with nothing to render counts as none.
    const isNew = (entry: Conversation[]) => entry.length > 0 && entry.every(({ id }) => added.has(id));
    return new Set(entries.filter(isNew).map(([first]) => first)).size;
  }

  /** A phone number may be that of somebody whom the user has a chat with. */
  private joinPhoneConversations(): void {
    // Goes through all conversations, not just the added ones, since a new chat may belong to a
    // phone conversation held long before. Temporary merge views are looked at again; other merge
    // views are left alone.
    for (const conversation of this.conversations.values()) {
      if (
        conversation.isConversationWithPhone &&
        (!conversation.mergeViewId || conversation.isTempMergeView)
      ) {
        phoneNumberOf(conversation)?.assignTempMergeViewIdIfNeeded();
      }
    }
  }
}

/**
 * The cast holds because the type of the other person is checked first. Yields undefined for a
 * conversation without a phone or with another type of member.
 */
export function phoneNumberOf({ isConversationWithPhone, conversationWithPhone }: Conversation) {
  return isConversationWithPhone && conversationWithPhone?.type === MEMBER_TYPES.PHONE_NUMBER
    ? (conversationWithPhone as PhoneNumberPerson)
    : undefined;
}

function groupBy(
  conversations: Iterable<Conversation>,
  getKey: (conversation: Conversation) => Id | undefined,
): ReadonlyMap<Id, Conversation[]> {
  const groups = new Map<Id, Conversation[]>();
  for (const conversation of conversations) {
    const key = getKey(conversation);
    // Items without a key are skipped. Within a group the order of the input is kept, on which
    // lookups that take the first match depend.
    if (key) {
      const group = groups.get(key);
      group ? group.push(conversation) : groups.set(key, [conversation]);
    }
  }
  return groups;
}
