import { type Addr, type ChatClient, EVENTS, type Id } from 'core-client';
import { action, computed, type ObservableMap } from 'mobx';
import { LOAD_STATES, type LoadState } from '../../app/appConstants';
import { AppStateService } from '../../app/events/AppStateService';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { isLoaded, isLoading } from '../../app/loadStates';
import { getCoreClient } from '../../app/session/coreClient';
import { saved } from '../../app/state/model';
import { whenWithDisposer } from '../../app/state/whenWithDisposer';
import { PersistedStore } from '../../app/stores/PersistedStore';
import type { AnyConversation } from '../conversations/AnyConversation';
import type { ConversationBase } from '../conversations/ConversationBase';
import type { Message } from '../messages/Message';
import { type LoadedPage, type PageRequest, readPage } from './archivePages';
import { ChangeWatch } from './ChangeWatch';
import { FileSender } from './FileSender';
import { ListDownload } from './ListDownload';
import { liveEvents } from './liveEvents';
import { MessageLoader } from './MessageLoader';
import { type IncomingConversation, MessageReceiver } from './MessageReceiver';
import { MessageRefresher } from './MessageRefresher';
import { MessageSender } from './MessageSender';

const { NOT_LOADED, LOADED, ERROR } = LOAD_STATES;

/**
 * What both conversation stores hold: conversations, which of them is on screen, and how far they are loaded. What is
 * done with them is the work of the store's parts.
 */
export abstract class ConversationsStoreBase<Kind extends AnyConversation> extends PersistedStore {
  /** By id, in the order in which they came. */
  abstract readonly conversations: ObservableMap<Id, Kind>;

  /** On screen; of a customer-service conversation the address tells it. */
  @saved accessor activeConversationId: Id | null = null;
  @saved accessor activeConversationJid: Addr | null = null;
  @saved accessor activeSubConversationId: Id | null = null;
  /** The state of the list's download. */
  @saved accessor state: LoadState = NOT_LOADED;
  /** The list can be shown: it was loaded since the user has signed in. */
  @saved accessor initiallyLoaded = false;
  /** All that the user has is being brought up to date. */
  @saved accessor refreshingInitialData = false;
  @saved accessor conversationListReloadState: LoadState = NOT_LOADED;
  /** The state of fetching new messages, which follows each loading of the list. */
  @saved accessor conversationsRefreshState: LoadState = NOT_LOADED;

  /** What was on screen when the refresh that is still running began. */
  refreshingActiveConversationId: Id | null = null;
  refreshingActiveConversationJid: Addr | null = null;
  refreshingActiveSubConversationId: Id | null = null;

  /** Every screen of a conversation, also those under another one. */
  readonly screens = new Set<{ readonly conversation: Kind; readonly messagesInUse?: number }>();

  readonly changeWatch = new ChangeWatch();
  readonly listDownload = new ListDownload(this);
  readonly loader = new MessageLoader<Kind>(this);
  readonly refresher = new MessageRefresher<Kind>(this);
  readonly sender = new MessageSender<Kind>(this);
  readonly fileSender: FileSender<Kind> = new FileSender(this);
  readonly receiver = new MessageReceiver<Kind>(this);

  // What other rooms ask of the parts

  readonly getMessagesForConversation = this.loader.getMessagesForConversation.bind(this.loader);
  readonly refreshMessages = this.refresher.refreshAll.bind(this.refresher);
  readonly renewLabels = this.loader.renewLabels.bind(this.loader);
  readonly expandConversationByBuffer = this.loader.expandConversationByBuffer.bind(this.loader);
  readonly getSpecificMessageAndNeighbors = this.loader.getSpecificMessageAndNeighbors.bind(this.loader);
  readonly mapConversationMessages = readPage;
  readonly disposeTimeouts = this.refresher.disposeTimeouts.bind(this.refresher);
  readonly createMessage = this.sender.createMessage.bind(this.sender);
  readonly sendFileMessage = this.fileSender.sendFileMessage.bind(this.fileSender);
  readonly reloadCoreMessagesDataToResend = this.sender.reloadCoreMessagesDataToResend.bind(this.sender);
  readonly markAsRead = this.sender.markAsRead.bind(this.sender);

  // What the two stores answer differently

  abstract readonly renderedConversations: readonly Kind[];
  /** Downloads the list. */
  abstract getConversations(): Promise<void>;
  abstract getConversationMessages(request: PageRequest<Kind>): Promise<LoadedPage>;
  /** How much of it the user has yet to read, as the service counts. */
  abstract countUnread(conversation: Kind): Promise<number>;
  /** Builds and adds the conversation of a message that came before it. */
  abstract initIncomingConversation(conversation: IncomingConversation): Promise<Kind>;
  /** Refreshes the messages of the newest conversations. */
  abstract onConversationListReload(): Promise<void>;
  abstract refreshMessagesForActiveConversation(): Promise<void>;
  /** Follows the chat's events that concern this store's conversations. */
  abstract setupEvents(chat: ChatClient): void;

  /** The conversations that are shown together with this one. */
  getJoinedConversations(conversation: Kind): Kind[] {
    return [conversation];
  }

  override init(): void {
    EventBus.on<Message>(appEventNames.MESSAGE_ACK_TIMEOUT, (message) => this.sender.onAckTimeout(message));
    AppStateService.onBackground(() => liveEvents.applyWaiting());
    this.followService();
  }

  private async followService(): Promise<void> {
    const { Events, XMPP } = await getCoreClient();
    // Later it could not be told any more what was missed.
    Events.on(EVENTS.DISCONNECTED_XMPP, () => {
      this.markLoadedEnds();
      this.listDownload.onDisconnected();
    });
    const chat = await XMPP.getClient();
    liveEvents.follow(chat, 'kv:message:ack', (answer) => this.sender.onAcknowledged(answer));
    this.setupEvents(chat);
    // Before anything else is asked for or written.
    this.sender.resumeSending();
  }

  // Conversations

  /** The messages are there, or are not to be had now. */
  get isRefreshOver(): boolean {
    return (
      this.conversationsRefreshState === LOADED ||
      this.conversationsRefreshState === ERROR ||
      this.conversationListReloadState === ERROR
    );
  }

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

  /** Whether a screen of the stack shows it, or one did when the refresh that is still running began. */
  isOnScreen({ id, jid }: Kind): boolean {
    return (
      [...this.screens].some(({ conversation }) => conversation.id === id) ||
      id === this.activeConversationId ||
      id === this.activeSubConversationId ||
      id === this.refreshingActiveConversationId ||
      id === this.refreshingActiveSubConversationId ||
      (!!jid &&
        (jid.bare === this.activeConversationJid || jid.bare === this.refreshingActiveConversationJid))
    );
  }

  /** How many of its newest messages a screen needs: all where the user may be reading back. */
  countMessagesInUse(conversation: Kind): number {
    const screens = [...this.screens].filter((screen) => screen.conversation.id === conversation.id);
    return Math.max(0, ...screens.map(({ messagesInUse = Infinity }) => messagesInUse));
  }

  getConversationById(id: Id | null | undefined): Kind | undefined {
    return id ? this.conversations.get(id) : undefined;
  }

  getConversationByJid(jid: Addr | null | undefined): Kind | undefined {
    return jid ? this.conversationsByJid.get(jid) : undefined;
  }

  /** The conversation as it is held here, if it is. Race: another screen may have begun the same chat meanwhile. */
  getPresent(conversation: Kind): Kind {
    const { id, isNew, jid } = conversation;
    return (isNew ? this.getConversationByJid(jid?.bare) : this.getConversationById(id)) ?? conversation;
  }

  /**
   * Takes conversations in and yields the ids of those that are new here. One that is held stays the same object,
   * since screens hold on to it: with `replace` it takes over what the other one knows.
   */
  @action
  appendConversations(conversations: readonly Kind[], replace = false, byAddress = false): Id[] {
    const heldByJid = byAddress ? new Map(this.conversationsByJid) : undefined;
    const begun = Array.from(this.conversations.values()).filter(({ isNew }) => isNew);
    const added: Id[] = [];
    for (const conversation of conversations) {
      const { id, jid } = conversation;
      const known = conversation.isNew ? undefined : begun.find((one) => jid && one.jid?.bare === jid.bare);
      if (known?.isNew) {
        this.enterConversation(known, id);
      }
      // The id first: somebody who was invited may have come with an account, which has another address.
      const held: ConversationBase | undefined =
        this.getConversationById(id) ?? (jid && heldByJid?.get(jid.bare));
      if (!held) {
        this.conversations.set(id, conversation);
        if (jid) {
          heldByJid?.set(jid.bare, conversation);
        }
        added.push(id);
      } else if ((replace || held === known) && held !== conversation) {
        held.replaceData(conversation);
      }
    }
    return added;
  }

  /** The service knows a chat that was begun here, which from now on is one like the others. */
  @action
  enterConversation(begun: Kind, id: Id): void {
    this.removeConversation(begun.id);
    begun.setId(id);
    this.conversations.set(id, begun);
    this.loader.getMessagesForConversation({ conversation: begun });
  }

  @action
  removeConversation(id: Id): void {
    this.conversations.delete(id);
  }

  @action
  removeConversations(ids: readonly Id[]): void {
    for (const id of ids) {
      this.removeConversation(id);
    }
  }

  /** Tells whether the conversation is muted; without an answer it stays as it was. */
  async getConversationNotificationSettings(conversation: Kind): Promise<void> {
    try {
      const { Conversations } = await getCoreClient();
      const { id, isSubConversation } = conversation;
      const settings = await Conversations.getNotificationSettings(id, isSubConversation);
      conversation.setMuted(settings.push_notifications === false);
    } catch {
      // The next look at the conversation asks again.
    }
  }

  // Waiting

  private readonly disposers = new Set<() => void>();

  /** Waits for a condition; fails when the user signs out. */
  waitUntil(condition: () => boolean): Promise<void> {
    let cancel = () => {};
    const wait = whenWithDisposer(condition, (disposer) => {
      cancel = disposer;
    });
    this.disposers.add(cancel);
    return wait.finally(() => this.disposers.delete(cancel));
  }

  // Beginning anew

  /** Loading that the end of the app, or a lost connection, has interrupted counts as failed, and is retried. */
  @action
  override recoverState(): void {
    for (const name of ['state', 'conversationListReloadState', 'conversationsRefreshState'] as const) {
      if (isLoading(this[name])) {
        this[name] = ERROR;
      }
    }
    for (const conversation of this.conversations.values()) {
      if (isLoading(conversation.loadingStatus)) {
        // While older ones come, the messages themselves are there.
        conversation.loadingStatus = isLoaded(conversation.loadingStatus) ? LOADED : NOT_LOADED;
      }
    }
  }

  /** Prepares for loading everything anew. */
  @action
  resetConversationsState(): void {
    this.recoverState();
    this.markLoadedEnds();
    for (const conversation of this.conversations.values()) {
      if (!conversation.isNew) {
        // Nobody tells later who has stopped writing meanwhile.
        conversation.stopTyping();
        // Before the service is asked what is unread.
        this.sender.confirmReading(conversation).catch(() => {});
        conversation.isMuteSettingStale = true;
        conversation.areLabelsStale = true;
      }
    }
  }

  /**
   * Notes up to where the messages are complete: after a while without a connection some are missing behind it.
   * Only of conversations that are loaded, since the messages of thousands would have to be read back for it; the
   * others begin with their newest page.
   */
  @action
  private markLoadedEnds(): void {
    for (const conversation of this.conversations.values()) {
      this.markLoadedEnd(conversation);
    }
  }

  markLoadedEnd(conversation: Kind): void {
    if (!conversation.isNew && conversation.loadingStatus !== NOT_LOADED) {
      conversation.lastXmppMessageBeforeResetArchiveId ??=
        conversation.lastLoadedXmppMessage?.archiveId ?? null;
    }
  }

  /** Forgets the user who has signed out. */
  @action
  resetState(): void {
    this.conversations.clear();
    this.state = NOT_LOADED;
    this.activeConversationId = null;
    this.activeConversationJid = null;
    this.activeSubConversationId = null;
    this.refreshingActiveConversationId = null;
    this.refreshingActiveConversationJid = null;
    this.refreshingActiveSubConversationId = null;
    this.initiallyLoaded = false;
    this.refreshingInitialData = false;
    this.conversationListReloadState = NOT_LOADED;
    this.conversationsRefreshState = NOT_LOADED;
    for (const cancel of this.disposers) {
      cancel();
    }
  }
}
