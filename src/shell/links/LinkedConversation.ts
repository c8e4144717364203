import type { ArchiveId } from 'core-client';
import { action } from 'mobx';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { ConversationKind } from '../../messaging/conversations/conversationKind';
import { fromOutsideAction, type NavigateAction, navigateAction } from '../navigation/navigationActions';

/** Names the conversation that a link or a notification asks for. */
export interface ConversationRedirectData {
  type: ConversationKind;
  /** Of a regular conversation, a subtopic or an internal note. */
  id?: string;
  /** The bare address of a customer-service conversation. */
  jid?: string;
  /** Of the conversation in which the subtopic, or the note, is. */
  parentConvId?: string;
  parentConvJid?: string;
  /** Of the message at which it opens, in place of the newest one. */
  archiveId?: ArchiveId;
}

/** A conversation to open, with the subtopic or note to open on top of it, as far as they are loaded. */
export class LinkedConversation extends StoreAwareModel {
  readonly isCsg: boolean;
  /** A customer-service conversation's address, any other's id. */
  readonly targetId: string;
  readonly childId: string | null;
  private readonly archiveId: ArchiveId | undefined;

  constructor(data: ConversationRedirectData) {
    super();
    const { type, id = '', jid = '', parentConvId = '', parentConvJid = '' } = data;
    const { CSG, INTERNAL_NOTE, SUB_CONVERSATION } = ConversationKind;
    const hasChild = type === INTERNAL_NOTE || type === SUB_CONVERSATION;
    this.isCsg = type === CSG || type === INTERNAL_NOTE;
    this.targetId = this.isCsg ? (hasChild ? parentConvJid : jid) : hasChild ? parentConvId : id;
    this.childId = hasChild ? id : null;
    this.archiveId = data.archiveId;
  }

  get target(): AnyConversation | undefined {
    const { conversationsStore, csgConversationsStore } = this.stores;
    return this.isCsg
      ? csgConversationsStore.getConversationByJid(this.targetId)
      : conversationsStore.getConversationById(this.targetId);
  }

  get child(): Conversation | undefined {
    return this.childId === null
      ? undefined
      : this.stores.conversationsStore.getConversationById(this.childId);
  }

  get isLoaded(): boolean {
    return !!this.target && (this.childId === null || !!this.child);
  }

  /** Without the child when that isn't there. */
  @action
  show(): void {
    const { archiveId, child, routes } = this;
    const { globalSearchStore, navigationStore } = this.stores;
    if (archiveId && (child || this.childId === null)) {
      globalSearchStore.selectMessage(archiveId, child ?? this.target!);
      const top = routes.at(-1)!;
      top.params = { ...top.params, messageParams: { archiveId } };
    }
    navigationStore.dispatch(fromOutsideAction(...this.lists, ...routes));
  }

  /** From which it is reached, bottom first. */
  private get lists(): NavigateAction[] {
    const target = this.target!;
    return target.isCSG
      ? [navigateAction('CSG'), navigateAction('CSGConversations', { userInbox: target.isMy })]
      : [navigateAction('Conversations')];
  }

  /** Bottom first. */
  private get routes(): NavigateAction[] {
    const { child } = this;
    const target = this.target!;
    const screen = target.isCSG
      ? navigateAction('CSGConversation', { csgConversation: target })
      : navigateAction('Conversation', { conversation: target });
    return child ? [screen, navigateAction('SubConversation', { subConversation: child })] : [screen];
  }

  /** Loads it as the one that the user is about to see. */
  @action
  download(): Promise<unknown> {
    const { conversationsStore, csgConversationsStore } = this.stores;
    conversationsStore.activeSubConversationId = this.childId;
    if (this.isCsg) {
      csgConversationsStore.activeConversationJid = this.targetId;
      return csgConversationsStore.downloadConversationByJid(this.targetId, false);
    }
    conversationsStore.activeConversationId = this.targetId;
    return conversationsStore.downloadConversationById(this.targetId, false);
  }

  /** It doesn't exist, so the user can't be about to see it. */
  @action
  deactivate(): void {
    const { conversationsStore, csgConversationsStore } = this.stores;
    if (this.isCsg && csgConversationsStore.activeConversationJid === this.targetId) {
      csgConversationsStore.activeConversationJid = null;
    } else if (!this.isCsg && conversationsStore.activeConversationId === this.targetId) {
      conversationsStore.activeConversationId = null;
    }
    if (this.childId && conversationsStore.activeSubConversationId === this.childId) {
      conversationsStore.activeSubConversationId = null;
    }
  }
}
