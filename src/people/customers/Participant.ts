import type { Customer, CustomerEvent, Id } from 'core-client';
import { action, type ObservableMap, observe, runInAction } from 'mobx';
import { parseJid } from '../../app/addresses/persistedJid';
import {
  LOAD_STATES,
  type LoadState,
  PRESENCE_STATUS,
  PROFILE_UPLOAD_STATUS,
  type PresenceStatus,
  type ProfileUploadStatus,
} from '../../app/appConstants';
import { mergeChanges } from '../../app/records/mergeChanges';
import { readId } from '../../app/records/readId';
import { readRecords } from '../../app/records/readRecords';
import { emptyMap, observed, saved } from '../../app/state/model';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { MEMBER_TYPES } from '../members/memberTypes';
import type { Company } from './Company';
import { ParticipantProfile } from './ParticipantProfile';

/** What a customer did, as the service recorded it. */
export type ParticipantEvent = CustomerEvent & { id: Id; date: string };

/** The id of the conversation that shows all of a customer's messages, and that the service doesn't know. */
export const MERGED_MESSAGES = 'MERGED_MESSAGES';
const MERGED_MESSAGES_PAGE_SIZE = 50;

/** Somebody outside the company who reaches it through one of its customer-service inboxes. */
export class Participant extends ParticipantProfile {
  /** The customer's recent events. */
  @saved accessor events: readonly ParticipantEvent[] = [];
  /** How many conversations the team has had with the customer in all. */
  @saved accessor conversationsNumber = 0;
  /** All of the customer's messages in one read-only conversation. */
  @observed accessor mergedMessagesConversation: CsgConversation | null = null;
  @observed accessor conversationsLoadState: LoadState = LOAD_STATES.NOT_LOADED;
  @observed accessor extraDataLoadState: LoadState = LOAD_STATES.NOT_LOADED;
  @observed accessor eventsLoadState: LoadState = LOAD_STATES.NOT_LOADED;
  @observed accessor initialMergedMessagesLoadState: LoadState = LOAD_STATES.NOT_LOADED;
  @observed accessor uploadProfileStatus: ProfileUploadStatus = PROFILE_UPLOAD_STATUS.PENDING;

  private conversationMap: ObservableMap<Id, CsgConversation> | undefined;
  private isFollowingInbox = false;

  constructor() {
    super();
    this.type = MEMBER_TYPES.PARTICIPANT;
  }

  /** The customer's loaded conversations, by id. */
  get conversations(): ObservableMap<Id, CsgConversation> {
    // Made on demand: few of thousands of customers need it.
    this.conversationMap ??= emptyMap();
    return this.conversationMap;
  }

  override get presenceStatus(): PresenceStatus {
    const isOnline = this.jid && this.stores.peopleStore.availableParticipants.has(this.jid);
    return isOnline ? PRESENCE_STATUS.AVAILABLE : PRESENCE_STATUS.UNAVAILABLE;
  }

  get hasOnlineResources(): boolean {
    return this.presenceStatus === PRESENCE_STATUS.AVAILABLE;
  }

  override get canBeCalled(): boolean {
    return this.hasOnlineResources || this.hasNumber;
  }

  get company(): Company | undefined {
    return this.stores.companiesStore.getCompanyById(this.companyId);
  }

  get renderedConversations(): CsgConversation[] {
    return this.stores.csgConversationsStore.sortConversations([...this.conversations.values()]);
  }

  get newestConversation(): CsgConversation | undefined {
    const createdAt = (conversation: CsgConversation) => conversation.createdAt ?? 0;
    return [...this.conversations.values()].reduce<CsgConversation | undefined>(
      (newest, other) => (newest && createdAt(newest) >= createdAt(other) ? newest : other),
      undefined,
    );
  }

  get isEventsLoaded(): boolean {
    return this.eventsLoadState === LOAD_STATES.LOADED;
  }

  get isMergedMessagesLoaded(): boolean {
    return this.initialMergedMessagesLoadState === LOAD_STATES.LOADED;
  }

  /**
   * Loads the customer's company. A known one is shown at once and refreshed, since a colleague may have changed it.
   */
  async loadCompanyIfNeeded(): Promise<void> {
    const { LOADED, LOADING, ERROR } = LOAD_STATES;
    this.extraDataLoadState = this.companyId && !this.company ? LOADING : LOADED;
    try {
      if (this.companyId) {
        await this.stores.companiesStore.loadCompany(this.companyId);
      }
      this.extraDataLoadState = LOADED;
    } catch (error) {
      if (!this.company) {
        this.extraDataLoadState = ERROR;
        throw error;
      }
    }
  }

  /** Fallback: after a failure the events that were loaded before stay. */
  async getEvents(): Promise<void> {
    this.eventsLoadState = LOAD_STATES.LOADING;
    try {
      const query = { 'participant-id': this.id! };
      this.setEvents(
        await this.stores.userStore.ask(({ EventsService }) => EventsService.getParticipantEvents(query)),
      );
    } catch (error) {
      this.eventsLoadState = this.events.length ? LOAD_STATES.LOADED : LOAD_STATES.ERROR;
      throw error;
    }
  }

  @action setEvents(hits: readonly { _id: Id; _source: CustomerEvent }[]): void {
    this.events = readRecords(hits, ({ _id, _source }) => ({
      ..._source,
      date: _source['time-stamp'],
      id: _id,
    }));
    this.eventsLoadState = LOAD_STATES.LOADED;
  }

  /** A copy for an edit form, which changes nothing here until it is saved. */
  cloneForEditProfile(): Participant {
    const copy = new Participant();
    copy.id = this.id;
    copy.jid = this.jid;
    copy.title = this.title;
    copy.deserializeDetails(this.serializeDetails());
    return copy;
  }

  /**
   * Saves an edited copy, and takes it over once the service has it. The service takes the details only whole. Race:
   * colleagues may have edited them meanwhile, so only what differs from `original` is changed in the latest record.
   */
  async saveProfile(edited: ParticipantProfile, original = this.serializeDetails()): Promise<void> {
    const { participantsStore, userStore } = this.stores;
    this.uploadProfileStatus = PROFILE_UPLOAD_STATUS.LOADING;
    try {
      const record = await userStore.ask(({ Csg }) => Csg.getParticipantDetails(this.id!));
      const latest = Participant.deserialize(record).serializeDetails();
      const details = mergeChanges(original, edited.serializeDetails(), latest);
      await userStore.ask(({ Csg }) => Csg.saveParticipantDetails({ participant_id: this.id!, ...details }));
      // Race: the customer may have been loaded anew meanwhile, as another object.
      const customer = participantsStore.getParticipantById(this.id) ?? this;
      customer.deserializeDetails(details);
      // A colleague may have chosen a company that is unknown here.
      customer.loadCompanyIfNeeded().catch(() => {});
    } finally {
      this.uploadProfileStatus = PROFILE_UPLOAD_STATUS.PENDING;
    }
  }

  @action appendConversations(conversations: readonly CsgConversation[]): void {
    this.followInbox();
    for (const conversation of conversations) {
      const held = this.conversations.get(conversation.id);
      if (!held) {
        this.conversations.set(conversation.id, conversation);
      } else if (held !== conversation) {
        held.replaceData(conversation);
      }
    }
  }

  getMergedMessagesConversation(): CsgConversation {
    this.mergedMessagesConversation ??= this.stores.csgConversationsStore.createConversation({
      id: MERGED_MESSAGES,
      jid: parseJid(MERGED_MESSAGES),
      participantId: this.id ?? undefined,
      type: 'one-to-many',
    });
    return this.mergedMessagesConversation;
  }

  /**
   * Loads the customer's latest messages, or those before the ones that are loaded, until there are as many as
   * wanted.
   */
  async getMergedMessages(
    isInitial: boolean,
    wantedCount = 10,
    isShownAtOnce = true,
  ): Promise<CsgConversation | undefined> {
    if (isInitial) {
      this.mergedMessagesConversation = null;
      this.initialMergedMessagesLoadState = LOAD_STATES.LOADING;
    }
    const conversation = this.getMergedMessagesConversation();
    if (conversation.isExploited || (!isInitial && !conversation.firstLoadedXmppMessage)) {
      return undefined;
    }
    try {
      let missingCount = wantedCount;
      while (missingCount > 0 && !conversation.isExploited) {
        missingCount -= await this.loadMergedMessagesPage(conversation);
      }
      if (isShownAtOnce) {
        conversation.appendMessagesFromBuffer();
      }
      return conversation;
    } finally {
      // Stale response: the list may have been reset meanwhile.
      if (conversation === this.mergedMessagesConversation) {
        this.initialMergedMessagesLoadState = LOAD_STATES.LOADED;
      }
    }
  }

  static deserialize(record: Customer): Participant {
    const participant = new Participant();
    participant.id = readId(record.participant_id);
    participant.jid = record.participant_jid ?? null;
    participant.title = record.title ?? null;
    participant.deserializeDetails(record);
    if (participant.jid) {
      participant.stores.imagesStore.makeAvatar({ id: participant.jid, isParticipant: true });
    }
    return participant;
  }

  /** Yields how many messages the page held. */
  private async loadMergedMessagesPage(conversation: CsgConversation): Promise<number> {
    const { accountStore, conversationPeopleStore, csgConversationsStore, userStore } = this.stores;
    const before = conversation.firstLoadedXmppMessage?.archiveId;
    const page = await userStore.ask(async ({ XMPP }) => {
      const { CSG } = await XMPP.getClient();
      return CSG.getMessages({
        team_jid: accountStore.teamJid!,
        participant_jid: this.jid!,
        limit: MERGED_MESSAGES_PAGE_SIZE,
        before,
      });
    });
    return runInAction(() => {
      const { messages, markers } = csgConversationsStore.mapConversationMessages(page, conversation, [
        ...this.conversations.values(),
      ]);
      conversationPeopleStore.loadAuthors(messages);
      conversation.messagesBuffer = [...conversation.messagesBuffer, ...messages];
      conversation.markersBuffer = [...conversation.markersBuffer, ...markers];
      // A page that doesn't move the cursor would be asked for in an endless loop.
      const isStuck = conversation.firstLoadedXmppMessage?.archiveId === before;
      conversation.isExploited = isStuck || (page.resultsExploited ?? true);
      return messages.length;
    });
  }

  /** Takes over the conversations that the inbox loads, too, so that both show the same object. */
  private followInbox(): void {
    if (this.isFollowingInbox) {
      return;
    }
    this.isFollowingInbox = true;
    // The inbox lives longer than the customer: a strong reference would be a memory leak.
    const customer = new WeakRef(this);
    const stop = observe(this.stores.csgConversationsStore.conversations, (change) => {
      const conversations = customer.deref()?.conversations;
      if (!conversations) {
        stop();
      } else if (
        // A conversation that leaves the inbox, for example when it is closed, is still one with this customer.
        change.type !== 'delete' &&
        conversations.has(change.name) &&
        (change.type === 'add' ? change.newValue : change.oldValue).participantId === customer.deref()?.id
      ) {
        conversations.set(change.name, change.newValue);
      }
    });
  }
}
