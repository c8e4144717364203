import { type Addr, type Address, type ArchiveId, EVENTS, type Id } from 'core-client';
import { action, computed, type ObservableMap } from 'mobx';
import { LOAD_STATES, type LoadState } from '../../app/appConstants';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { getCoreClient } from '../../app/session/coreClient';
import { emptyMap, saved } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import type { ConversationBase } from '../conversations/ConversationBase';

const { NOT_LOADED, LOADING, LOADING_MORE, ERROR } = LOAD_STATES;

/** What both conversation stores hold: conversations, which of them is on screen, and how far they are loaded. */
export abstract class HeldConversations<Kind extends ConversationBase> extends PersistedStore {
  /** By id, in the order in which they came. */
  abstract readonly conversations: ObservableMap<Id, Kind>;

  /** On screen; of a customer-service conversation the address tells it. */
  @saved accessor activeConversationId: Id | null = null;
  @saved accessor activeConversationJid: Addr | null = null;
  @saved accessor activeSubConversationId: Id | null = null;
  /** Of the list's download. */
  @saved accessor state: LoadState = NOT_LOADED;
  /** The list can be shown: it was loaded since the user has signed in. */
  @saved accessor initiallyLoaded = false;
  /** All that the user has is being brought up to date. */
  @saved accessor refreshingInitialData = false;
  @saved accessor conversationListReloadState: LoadState = NOT_LOADED;
  /** Of the messages that are fetched once the list was loaded anew. */
  @saved accessor conversationsRefreshState: LoadState = NOT_LOADED;

  /** What was on screen when the refresh began that runs now. */
  refreshingActiveConversationId: Id | null = null;
  refreshingActiveConversationJid: Addr | null = null;
  refreshingActiveSubConversationId: Id | null = null;

  @computed({ keepAlive: true }) get conversationsByJid(): ReadonlyMap<Addr, Kind> {
    const byJid = new Map<Addr, Kind>();
    for (const conversation of this.conversations.values()) {
      if (conversation.jid) {
        byJid.set(conversation.jid.bare, conversation);
      }
    }
    return byJid;
  }

  get activeConversation(): Kind | undefined {
    return this.getConversationById(this.activeConversationId);
  }

  get activeConversationByJid(): Kind | undefined {
    return this.getConversationByJid(this.activeConversationJid);
  }

  get activeSubConversation(): Kind | undefined {
    return this.getConversationById(this.activeSubConversationId);
  }

  getConversationById(id: Id | null | undefined): Kind | undefined {
    return id ? this.conversations.get(id) : undefined;
  }

  getConversationByJid(jid: Addr | null | undefined): Kind | undefined {
    return jid ? this.conversationsByJid.get(jid) : undefined;
  }
}
