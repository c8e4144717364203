import type { Addr, ArchivePage, ChatClient, CsgConv, Id, ItemMessage, SubConversation } from 'core-client';
import { action, computed, runInAction } from 'mobx';
import { parseJid } from '../app/addresses/persistedJid';
import { CSG_ID_PREFIX, NUM_OF_CONVERSATIONS_TO_REFRESH, type PresenceStatus } from '../app/appConstants';
import { handleApiError } from '../app/errors/apiErrors';
import { readRecords } from '../app/records/readRecords';
import { getChatClient } from '../app/session/coreClient';
import { emptyMap, observed, saved, savedMap } from '../app/state/model';
import { Conversation } from '../messaging/conversations/Conversation';
import { CsgConversation } from '../messaging/conversations/CsgConversation';
import { ConversationKind } from '../messaging/conversations/conversationKind';
import { getReceivedMessage } from '../messaging/conversations/receivedMessage';
import type { MessageHome } from '../messaging/messages/messageOfRecord';
import { ConversationsStoreBase } from '../messaging/stores/ConversationsStoreBase';
import { isMutedBy, readNotificationSettings } from '../messaging/stores/conversationItems';
import { isLoading, type LoadedPage, type PageRequest, readPage } from '../messaging/stores/MessageLoader';
import type { IncomingConversation } from '../messaging/stores/MessageReceiver';
import type { Person } from '../people/team/Person';
import { convertPersonPresenceToShowStatus } from '../people/team/peopleHelpers';

/** Customers' conversations: those of the user's own inbox, and those that wait for somebody to take them. */
export class CsgConversationsStore extends ConversationsStoreBase<CsgConversation> {
  @savedMap(() => CsgConversation) accessor conversations = emptyMap<CsgConversation>();
  /** As the service counts them; not all of them are loaded. */
  @saved accessor unassignedConversationsNumber = 0;
  /** The user has let an offered conversation pass. */
  @observed accessor suggestionTimedOut = false;

  override init(): void {
    super.init();
    const { commonStore } = this.stores;
    this.activeConversationJid = commonStore.initialCSGConversationJid ?? this.activeConversationJid;
    commonStore.initialCSGConversationJid = null;
  }

  override setupEvents(chat: ChatClient): void {
    this.receiver.follow(chat, 'kv:csg:');
  }

  @action
  override resetState(): void {
    super.resetState();
    this.unassignedConversationsNumber = 0;
  }

  // Lists

  @computed get renderedMyConversations(): CsgConversation[] {
    const mine = this.listedConversations.filter(({ isMy, lastMessage }) => isMy && lastMessage);
    return CsgConversation.sortConversations(mine, 'desc');
  }

  @computed get renderedUnassignedConversations(): CsgConversation[] {
    return CsgConversation.sortConversations(
      this.listedConversations.filter(({ isMy, firstMessage }) => !isMy && firstMessage),
    );
  }

  override get renderedConversations(): readonly CsgConversation[] {
    return [...this.renderedUnassignedConversations, ...this.renderedMyConversations];
  }

  private get listedConversations(): CsgConversation[] {
    return [...this.conversations.values()].filter(
      ({ isClosed, manuallyDownloaded }) => !isClosed && !manuallyDownloaded,
    );
  }

  @computed get unreadConversationsCount(): number {
    const { isAvailable, person } = this.stores.userStore;
    const canTake = isAvailable && person.globalPresence.isAnyCsgAvailable;
    const unread = this.renderedMyConversations.filter(({ isUnread }) => isUnread).length;
    return unread + (canTake ? this.unassignedConversationsNumber : 0);
  }

  @computed get assignedToMeParticipantJids(): Addr[] {
    const mine = [...this.conversations.values()].filter(({ isMy }) => isMy);
    return [...new Set(mine.flatMap(({ participant }) => participant?.jid ?? []))];
  }

  sortConversations(conversations: readonly CsgConversation[], order?: 'asc' | 'desc'): CsgConversation[] {
    return CsgConversation.sortConversations(conversations, order);
  }

  /** One that the service doesn't have: a view on several. */
  createConversation(fields: Parameters<typeof CsgConversation.deserialize>[0]): CsgConversation {
    return CsgConversation.deserialize(fields);
  }

  // Loading

  override appendConversations(
    conversations: readonly CsgConversation[],
    replace = false,
    byAddress = true,
  ): Id[] {
    return super.appendConversations(conversations, replace, byAddress);
  }

  /** Loads both inboxes anew. Never fails. */
  override async getConversations(): Promise<void> {
    if (!isLoading(this.state)) {
      this.state = 'LOADING';
      this.conversationListReloadState = 'LOADING';
      await this.listDownload.run(
        () => this.loadInboxes(),
        () => this.getConversations(),
      );
    }
  }

  private async loadInboxes(): Promise<void> {
    const { accountStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const heldBefore = new Set(this.conversations.values());
    const activeJid = this.refreshingActiveConversationJid;
    const team_jid = accountStore.teamJid ?? '';
    const { CSG } = await getChatClient();
    const unassigned = await CSG.conversationsInTeam({
      team_jid,
      filters: { only_my_csgs: true, suggested: false, assigned: false, channels: [], in_csgs: [] },
    });
    const mine = await CSG.conversationsInMyInbox(team_jid, { closed: false });
    userStore.throwIfOtherUser(session);
    const records = [...unassigned.items, ...mine.items].filter((record) => record?.id);
    const myInboxIds = mine.items.map((record) => record?.id);
    const conversations = await this.loadConversationsData(records, myInboxIds);
    if (activeJid && !conversations.some(({ jid }) => jid?.bare === activeJid)) {
      await this.downloadConversationByJid(activeJid, true).catch(() => {});
    }
    userStore.throwIfOtherUser(session);
    runInAction(() => {
      this.appendConversations(conversations, true);
      this.unassignedConversationsNumber = unassigned.rsm.count;
      const kept = new Set([...records.map(({ id }) => id), this.activeConversationByJid?.id]);
      const others = [...heldBefore].filter(
        ({ id, pendingMessages }) => !kept.has(id) && !pendingMessages.length,
      );
      this.removeConversations(others.map(({ id }) => id));
      this.listDownload.markLoaded();
    });
    this.refresher.onConversationListReloadStateLoaded(activeJid);
    this.sendCurrentPresenceStatusForParticipants();
  }

  /** Makes conversations of the service's records, without adding them here; only their notes are. */
  async loadConversationsData(
    records: readonly CsgConv[],
    myInboxIds: readonly Id[] = [],
  ): Promise<CsgConversation[]> {
    const { conversationsStore, participantsStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const settings = records.length ? await readNotificationSettings(records) : {};
    await participantsStore.getParticipantsDetails([...new Set(readRecords(records, participantIdOf))]);
    userStore.throwIfOtherUser(session);
    return runInAction(() => {
      conversationsStore.appendConversations(readRecords(records, notesOf).flat(), true);
      return readRecords(records, (record) =>
        CsgConversation.deserialize({
          ...this.fieldsOf(record),
          muted: isMutedBy(settings, record.id, this.getConversationById(record.id)),
          isFromInboxesQuery: myInboxIds.includes(record.id),
        }),
      );
    });
  }

  private fieldsOf(record: CsgConv): Parameters<typeof CsgConversation.deserialize>[0] {
    const { id, assigned, suggested, closed_at } = record;
    const { peopleStore } = this.stores;
    const jid = jidOf(record);
    const csgId = csgIdOf(record);
    const receive = (message: ItemMessage | undefined) =>
      getReceivedMessage({ convId: id, convJid: jid.bare, csgId, convType: ConversationKind.CSG, message });
    return {
      id,
      jid,
      csgId,
      participantId: participantIdOf(record),
      assignedPerson: assigned ? peopleStore.getPersonByJid(assigned) : undefined,
      suggestedPerson: suggested ? peopleStore.getPersonByJid(suggested) : undefined,
      suggestTtl: record.suggest_ttl,
      firstMessage: receive(record.first_message?.message),
      lastMessage: receive(record.message),
      createdAt: record.created_at.getTime(),
      createdAtRaw: record.created_at_raw,
      closedAt: closed_at ? closed_at.getTime() : undefined,
      unreadMessagesCount: record.unread_count,
      totalMessagesCount: record.total_messages,
      pinned: record.pinned,
      labels: record.labels,
      type: record.type,
      channel: record.channel,
    };
  }

  override async initIncomingConversation({
    jid,
  }: Pick<IncomingConversation, 'jid'>): Promise<CsgConversation> {
    const { accountStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { CSG } = await getChatClient();
    const record = await CSG.getConversation(jid.bare);
    const inbox = await CSG.conversationsInMyInbox(
      accountStore.teamJid ?? '',
      { closed: !!record.closed_at },
      'mentioned',
    );
    userStore.throwIfOtherUser(session);
    const inboxIds = inbox.items.map(({ id }) => id);
    const conversations = await this.loadConversationsData([record], inboxIds);
    userStore.throwIfOtherUser(session);
    this.appendConversations(conversations, true);
    return this.getConversationByJid(jid.bare)!;
  }

  /** `isApart`: it stays out of the inboxes. */
  async downloadConversationByJid(jid: Addr, isApart = false): Promise<CsgConversation | undefined> {
    const conversation: CsgConversation | undefined = await this.initIncomingConversation({
      jid: parseJid(jid),
    });
    if (conversation && isApart) {
      conversation.manuallyDownloaded = true;
    }
    return conversation;
  }

  // Messages

  /** With a conversation of the user's own come the messages of the others that the user has with that customer. */
  override async getConversationMessages({
    conversation,
    limit = 50,
    before,
    after,
  }: PageRequest<CsgConversation>): Promise<LoadedPage> {
    const { CSG } = await getChatClient();
    const range = { limit, before, after };
    const { id: conv_id, csgId: csg_id = '' } = conversation;
    const related = await this.loadRelatedConversations(conversation);
    const page: ArchivePage = related.length
      ? await CSG.getMessages({
          team_jid: this.stores.accountStore.teamJid ?? '',
          conv_ids: related.map(({ id }) => id),
          ...range,
        })
      : await CSG.getMessages({ csg_id, conv_id, ...range });
    return readPage(page, conversation, related.map(homeOf));
  }

  private async loadRelatedConversations(conversation: CsgConversation): Promise<CsgConv[]> {
    const { accountStore, conversationsStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { isAssignedToMe, isClosed, participant } = conversation;
    if (!isAssignedToMe || !participant?.jid) {
      return [];
    }
    const { CSG } = await getChatClient();
    const { items } = await CSG.conversationsInTeam({
      team_jid: accountStore.teamJid ?? '',
      filters: { assigned: userStore.jid, participant: participant.jid, include_closed: isClosed },
    }).catch(() => ({ items: [] }));
    userStore.throwIfOtherUser(session);
    const notes = items.flatMap(({ sub_convs }) => readNotes(sub_convs, conversation.id, conversation.jid!));
    conversationsStore.appendConversations(notes, true);
    return items;
  }

  /** Those that have been read here up to their end. */
  override getJoinedConversations(conversation: CsgConversation): CsgConversation[] {
    return [...this.conversations.values()].filter(
      ({ lastMessage, participantId, id }) =>
        id === conversation.id ||
        (participantId === conversation.participantId &&
          conversation.getMessageById(lastMessage?.messageId ?? '')),
    );
  }

  override refreshMessagesForActiveConversation(): Promise<void> {
    return this.refresher.refreshAll([this.activeConversationByJid], true);
  }

  /** The kind of conversations that the user is looking at comes first. */
  override async onConversationListReload(): Promise<void> {
    const { conversationsStore, navigationStore } = this.stores;
    await this.waitUntil(
      () => navigationStore.isOneOfCsgConversationsView || conversationsStore.isRefreshOver,
    );
    const [unassigned, mine] = [this.renderedUnassignedConversations, this.renderedMyConversations].map(
      (list) => list.slice(0, NUM_OF_CONVERSATIONS_TO_REFRESH),
    ) as [CsgConversation[], CsgConversation[]];
    const isUnassignedFirst = this.activeConversationByJid?.isUnassigned;
    await this.refresher.refreshAll(isUnassignedFirst ? unassigned : mine);
    await this.refresher.refreshAll(isUnassignedFirst ? mine : unassigned);
  }

  // Whose they are

  /** The service then tells everybody whose it is. */
  async assignConversation(conversation: CsgConversation): Promise<void> {
    const { CSG } = await getChatClient();
    await CSG.assignConversation(conversation.csgId ?? '', conversation.id);
    conversation.isExploited = false;
    this.loader.expandConversation({ conversation });
  }

  @action
  setAssignedPersonToConversation(conversation: CsgConversation, person: Person): void {
    if (person.jid === this.stores.userStore.jid) {
      conversation.assignedPerson = person;
    } else if (!conversation.isMy) {
      this.removeConversation(conversation.id);
    }
  }

  @action
  setSuggestedPersonToConversation(conversation: CsgConversation, person: Person | undefined): void {
    if (person && person.jid !== this.stores.userStore.jid) {
      this.removeConversation(conversation.id);
      return;
    }
    if (!person) {
      conversation.isFromInboxesQuery = false;
    }
    conversation.suggestedPerson = person;
  }

  /** Tells one customer, or all of the user's own, whether the user is there. Never fails. */
  async sendCurrentPresenceStatusForParticipants({
    participantJid,
    presenceStatus,
  }: {
    participantJid?: Addr;
    presenceStatus?: PresenceStatus;
  } = {}): Promise<void> {
    const { person } = this.stores.userStore;
    try {
      if (!presenceStatus) {
        await person.loadGlobalPresence();
      }
      const chat = await getChatClient();
      for (const to of participantJid ? [participantJid] : this.assignedToMeParticipantJids) {
        chat
          .sendPresenceStatus({
            to,
            status: presenceStatus ?? person.globalPresence.presence,
            show: convertPersonPresenceToShowStatus(person.isInactive),
          })
          .catch(() => {});
      }
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }
}

function homeOf(record: CsgConv): MessageHome {
  return { id: record.id, jid: jidOf(record), type: record.type, csgId: csgIdOf(record) };
}

function csgIdOf({ csg_id }: CsgConv): Id {
  return csg_id.replace(CSG_ID_PREFIX, '');
}

function jidOf({ id, host }: CsgConv) {
  return parseJid(`${id}@${host}`);
}

function participantIdOf({ with: address }: CsgConv): Id {
  return parseJid(address).local;
}

function notesOf(record: CsgConv): Conversation[] {
  return readNotes(record.sub_convs, record.id, jidOf(record));
}

function readNotes(
  records: readonly SubConversation[],
  parentConversationId: Id,
  parentConversationJid: ReturnType<typeof parseJid>,
): Conversation[] {
  return readRecords(records, (subConv) =>
    Conversation.deserializeSubConversation({
      parentConversationId,
      parentConversationJid,
      subConv,
      type: 'note',
    }),
  );
}
