import type { Addr, CsgConv, Id } from 'core-client';
import { runInAction } from 'mobx';
import { parseJid } from '../../app/addresses/persistedJid';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient } from '../../app/session/coreClient';
import { StorePart } from '../../app/stores/StorePart';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { isMutedBy, readNotificationSettings } from '../../messaging/stores/conversationItems';
import type { IncomingConversation } from '../../messaging/stores/MessageReceiver';
import type { CsgConversationsStore } from '../CsgConversationsStore';
import { type BesideRecord, csgConversationOf, isUpToDate, notesOf, participantIdOf } from './csgRecords';
import { SharedRequest } from './SharedRequest';

export interface IncomingCsgConversation extends Pick<IncomingConversation, 'jid'> {
  /** The customer has just begun it: it is counted, and announced if it waits. */
  isCreated?: boolean;
  /** It may have just come into one of the user's inboxes, and is counted there; else it isn't added. */
  isMoved?: boolean;
}

/** Makes conversations of the service's records, and fetches single ones. */
export class ConversationReader extends StorePart<
  CsgConversationsStore,
  | 'appendConversations'
  | 'changeWatch'
  | 'counters'
  | 'getConversationById'
  | 'getConversationByJid'
  | 'myConversationsFilters'
  | 'onConversationChange'
> {
  /** What is being fetched, by address: a conversation and its first message are told of at the same moment. */
  private readonly fetches = new Map<Addr, Promise<CsgConversation[]>>();

  /** A page of search results brings many conversations at once. */
  private readonly myInboxIds = {
    open: new SharedRequest(() => this.loadMyInboxIds(false)),
    closed: new SharedRequest(() => this.loadMyInboxIds(true)),
  };

  // Records

  /** Adds nothing here but the conversations' internal notes. */
  loadConversationsData(
    records: readonly CsgConv[],
    myInboxIds: readonly Id[] = [],
  ): Promise<CsgConversation[]> {
    return this.read(records, myInboxIds, () => true);
  }

  /** The same for those records alone that tell something new. */
  readChanged(records: readonly CsgConv[], my: readonly CsgConv[]): Promise<CsgConversation[]> {
    return this.read(
      records,
      readRecords(my, ({ id }) => id),
      (record, beside) => {
        const held = this.store.getConversationById(record.id);
        return !held || !isUpToDate(held, record, beside);
      },
    );
  }

  private async read(
    records: readonly CsgConv[],
    myInboxIds: readonly Id[],
    isWanted: (record: CsgConv, beside: BesideRecord) => boolean,
  ): Promise<CsgConversation[]> {
    const { conversationPeopleStore, participantsStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const settings = records.length ? await readNotificationSettings(records) : {};
    const participantIds = [...new Set(readRecords(records, participantIdOf))];
    const known = participantsStore.getParticipantsByIds(participantIds);
    conversationPeopleStore.refresh(known.flatMap((participant) => participant?.jid ?? []));
    await participantsStore.getParticipantsDetails(participantIds);
    userStore.throwIfOtherUser(session);
    const mine = new Set(myInboxIds);
    return runInAction(() => {
      this.addNotesOf(records);
      return readRecords(records, (record) => {
        const beside = {
          muted: isMutedBy(settings, record.id, this.store.getConversationById(record.id)),
          isFromInboxesQuery: mine.has(record.id) && !this.isWithUser(record),
        };
        return isWanted(record, beside) ? csgConversationOf(record, beside) : undefined;
      });
    });
  }

  /** What the records tell of the conversations themselves is left aside, and so nothing more is asked for it. */
  addNotesOf(records: readonly CsgConv[]): void {
    this.stores.conversationsStore.appendConversations(readRecords(records, notesOf).flat(), true);
  }

  // Single conversations

  /** The record as it is now. */
  readNow({ id, jid }: CsgConversation): Promise<CsgConv> {
    return this.store.changeWatch.ask([id], () =>
      this.stores.userStore.ask(async ({ XMPP }) => (await XMPP.getClient()).CSG.getConversation(jid!.bare)),
    );
  }

  /** Fetches a conversation and adds it. */
  async initIncomingConversation(incoming: IncomingCsgConversation): Promise<CsgConversation> {
    const { jid } = incoming;
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { countNumber } = this.store.counters;
    const [conversation] = await this.fetchOnce(jid.bare);
    userStore.throwIfOtherUser(session);
    if (conversation) {
      const isCounted = !conversation.isMy && countNumber !== this.store.counters.countNumber;
      runInAction(() => this.add(conversation, incoming, isCounted));
    }
    return this.store.getConversationByJid(jid.bare)!;
  }

  private fetchOnce(jid: Addr): Promise<CsgConversation[]> {
    const running = this.fetches.get(jid);
    if (running) {
      return running;
    }
    const fetch = this.fetchAsItIs(jid).finally(() => this.fetches.delete(jid));
    this.fetches.set(jid, fetch);
    return fetch;
  }

  /** Stale response: somebody may take it while its record is on its way. */
  private fetchAsItIs(jid: Addr): Promise<CsgConversation[]> {
    return this.store.changeWatch.ask([parseJid(jid).local], () => this.fetch(jid));
  }

  private async fetch(jid: Addr): Promise<CsgConversation[]> {
    const { CSG } = await getChatClient();
    const record = await CSG.getConversation(jid);
    return this.loadConversationsData([record], (await this.isInMyInbox(record)) ? [record.id] : []);
  }

  private async isInMyInbox(record: CsgConv): Promise<boolean> {
    const { closed_at, id } = record;
    if (this.isWithUser(record)) {
      return true;
    }
    // Any other is there if a note names the user, which only the service's whole list tells.
    const hasNotes = notesOf(record).some((note) => !note.isConvWithSuggestedAnswers);
    return hasNotes && (await this.myInboxIds[closed_at ? 'closed' : 'open'].ask()).has(id);
  }

  private isWithUser({ assigned, suggested }: CsgConv): boolean {
    return (assigned || suggested) === this.stores.userStore.jid;
  }

  private async loadMyInboxIds(closed: boolean): Promise<ReadonlySet<Id>> {
    const { CSG } = await getChatClient();
    const teamJid = this.stores.accountStore.teamJid ?? '';
    const { items } = await CSG.conversationsInMyInbox(teamJid, { closed }, 'mentioned');
    return new Set(readRecords(items, (item) => item.id));
  }

  /** `isCounted`: it waits, and the service has counted those that do since. Of the user's own those here count. */
  private add(
    conversation: CsgConversation,
    { isCreated, isMoved }: IncomingCsgConversation,
    isCounted: boolean,
  ): void {
    const held = this.store.getConversationByJid(conversation.jid?.bare);
    if (isMoved && !held && !conversation.isMy && !conversation.isUnassigned) {
      // It is a colleague's by now.
      return;
    }
    const add = () => this.store.appendConversations([conversation], true);
    // The user's own are all here, unless a filter keeps them away; of the others most may never have been loaded.
    const isNews =
      isCreated || isMoved || (conversation.isMy && !this.store.myConversationsFilters.appliedFiltersNumber);
    if (held) {
      this.store.counters.follow(held, add);
      return;
    }
    // Race: an inbox that is on its way may lack it.
    this.store.changeWatch.mark(conversation.id);
    if (conversation.isMy && conversation.isUnassigned) {
      // A note names the user. Until now it was counted among those that wait.
      this.store.counters.recountLater();
    }
    if (isNews && !isCounted) {
      this.store.counters.follow(conversation, add);
    } else {
      this.store.counters.keep(add);
    }
    this.store.onConversationChange(conversation);
    if (isCreated && conversation.isUnassigned) {
      EventBus.emit(appEventNames.NEW_UNASSIGNED_CONVERSATION, { conversation });
    }
  }

  /** `isApart`: it stays out of the inboxes. */
  async downloadConversationByJid(jid: Addr, isApart = false): Promise<CsgConversation | undefined> {
    // Race: it may have gone to a colleague meanwhile.
    const conversation: CsgConversation | undefined = await this.initIncomingConversation({
      jid: parseJid(jid),
    });
    if (conversation && isApart) {
      conversation.manuallyDownloaded = true;
    }
    return conversation;
  }

  /**
   * For a screen that shows what was only looked up, as a customer's past conversations are: from now on the app hears
   * what becomes of it. Never fails.
   */
  async follow(conversation: CsgConversation): Promise<void> {
    const { id, jid } = conversation;
    if (this.store.getConversationById(id)) {
      return;
    }
    const [present] = await this.fetchAsItIs(jid!.bare).catch(() => []);
    if (present && !this.store.getConversationById(id)) {
      present.manuallyDownloaded = true;
      this.store.counters.keep(() => this.store.appendConversations([conversation, present], true));
    }
  }

  /** The conversation on screen that no inbox lists, unless something unsent keeps it in the user's. Never fails. */
  async readAlone(jid: Addr): Promise<CsgConversation[]> {
    const conversations = await this.fetch(jid).catch(() => []);
    for (const conversation of conversations) {
      conversation.manuallyDownloaded = !this.store.getConversationByJid(jid)?.lastWrittenId;
    }
    return conversations;
  }

  resetState(): void {
    this.fetches.clear();
  }
}
