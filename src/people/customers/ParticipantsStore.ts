import type { Addr, CoreClient, CsgConv, Customer, Id, ListPage } from 'core-client';
import { action, computed, runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { untilDone } from '../../app/connection/untilDone';
import { handleApiError } from '../../app/errors/apiErrors';
import { isNotFound } from '../../app/errors/isNotFound';
import { readId } from '../../app/records/readId';
import { readRecords } from '../../app/records/readRecords';
import { emptyMap, savedMap } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { hasSameMembers, membersByJid } from '../members/membersByJid';
import { Participant } from './Participant';

/** Every customer whom the app has met since it was started, and those of the conversations that it holds. */
export class ParticipantsStore extends PersistedStore {
  @savedMap(() => Participant) accessor participants = emptyMap<Participant>();

  @computed({ keepAlive: true, equals: hasSameMembers }) get participantsByJid(): ReadonlyMap<
    Addr,
    Participant
  > {
    return membersByJid(this.participants.values());
  }

  get existingParticipantIds(): Id[] {
    return [...this.participants.keys()];
  }

  get existingParticipantJids(): Addr[] {
    return [...this.participantsByJid.keys()];
  }

  /** Forgets whom no conversation names any more: over the months they become thousands. Who is missing is loaded again. */
  @action override init(): void {
    const { conversationsStore, csgConversationsStore } = this.stores;
    const cases = Array.from(csgConversationsStore.conversations.values());
    const chats = Array.from(conversationsStore.conversations.values());
    const ids = new Set(cases.map(({ participantId }) => participantId));
    const jids = new Set(chats.flatMap(({ people }) => people.map(({ jid }) => jid)));
    for (const [id, { jid }] of this.participants) {
      if (!ids.has(id) && !jids.has(jid!)) {
        this.participants.delete(id);
      }
    }
  }

  @action resetState(): void {
    this.participants.clear();
  }

  getParticipantById(id: Id | null | undefined): Participant | undefined {
    return id ? this.participants.get(id) : undefined;
  }

  getParticipantsByIds(ids: readonly Id[]): (Participant | undefined)[] {
    return ids.map((id) => this.getParticipantById(id));
  }

  getParticipantByJid(jid: Addr | null | undefined): Participant | undefined {
    return jid ? this.participantsByJid.get(jid) : undefined;
  }

  /** Loads a customer anew, also one who is known. */
  async getParticpantDetails(id: Id): Promise<void> {
    const record = await this.stores.userStore.ask(({ Csg }) => Csg.getParticipantDetails(id));
    runInAction(() => this.participants.set(id, Participant.deserialize(record)));
  }

  /** Loads those who are unknown. Ends with the first attempt, and retries failed requests in the background. */
  getParticipantsDetails(ids: readonly Id[]): Promise<void> {
    return new Promise((resolve, reject) => {
      untilDone(async () => {
        const missing = ids.filter((id) => !this.participants.has(id));
        const failures = await this.loadParticipants(missing, ({ Csg }, id) => Csg.getParticipantDetails(id));
        resolve();
        const failure = failures.find((reason) => !isNotFound(reason));
        if (failure) {
          throw failure;
        }
      }).catch(reject);
    });
  }

  async getParticipantsDetailsByJid(jids: readonly Addr[]): Promise<void> {
    await this.loadParticipants(
      jids.filter((jid) => !this.participantsByJid.has(jid)),
      ({ Csg }, jid) => Csg.getParticipantDetailsByJid(jid),
    );
  }

  /** Loads a customer's latest conversations with the team. */
  async getParticipantConversations(participant: Participant): Promise<Participant['conversations']> {
    participant.conversationsLoadState = LOAD_STATES.LOADING;
    try {
      const { conversations, count } = await this.loadConversations(participant);
      runInAction(() => {
        participant.conversationsNumber = count;
        participant.appendConversations(this.overrideMainConversations(conversations));
        participant.conversationsLoadState = LOAD_STATES.LOADED;
      });
      return participant.conversations;
    } catch (error) {
      participant.conversationsLoadState = LOAD_STATES.ERROR;
      throw error;
    }
  }

  /** Loads the conversations that follow the newest loaded one. A page that can't be loaded is an empty one. */
  async expandConversations(participant: Participant): Promise<readonly CsgConversation[]> {
    const newest = participant.newestConversation;
    if (!newest) {
      return [];
    }
    try {
      const { conversations, count } = await this.loadConversations(participant, newest.createdAtRaw);
      participant.conversationsNumber = count;
      participant.appendConversations(conversations);
      return conversations;
    } catch (error) {
      handleApiError({ error, errorHandled: true });
      return [];
    }
  }

  /** Replaces conversations that the inbox has, too, by the inbox's own ones, and updates these. */
  overrideMainConversations(conversations: readonly CsgConversation[]): CsgConversation[] {
    return conversations.map((conversation) => {
      const held = this.stores.csgConversationsStore.getConversationById(conversation.id);
      if (held && held !== conversation) {
        held.replaceData(conversation);
      }
      return held ?? conversation;
    });
  }

  /** Loads a page. Stale response: of a conversation that has changed meanwhile, the inbox's own one is kept. */
  private async loadConversations(participant: Participant, after?: string) {
    const { csgConversationsStore } = this.stores;
    const { changeWatch } = csgConversationsStore;
    const askedAt = changeWatch.now;
    const { items, rsm } = await this.askForConversations(participant, after);
    const loaded = await csgConversationsStore.loadConversationsData(items);
    const conversations = loaded.map((conversation) => {
      const held = csgConversationsStore.getConversationById(conversation.id);
      return held && changeWatch.hasChanged(conversation.id, askedAt) ? held : conversation;
    });
    return { conversations, count: rsm.count };
  }

  private async askForConversations(participant: Participant, after?: string): Promise<ListPage<CsgConv>> {
    const { accountStore, userStore } = this.stores;
    return userStore.ask(async ({ XMPP }) => {
      const { CSG } = await XMPP.getClient();
      return CSG.conversationsByParticipant({
        team_jid: accountStore.teamJid!,
        participant_jid: participant.jid!,
        after,
      });
    });
  }

  /** Yields the failures. */
  private async loadParticipants<Key>(
    keys: readonly Key[],
    ask: (client: CoreClient, key: Key) => Promise<Customer>,
  ): Promise<readonly unknown[]> {
    if (keys.length === 0) {
      return [];
    }
    const answers = await this.stores.userStore.ask((client) =>
      Promise.allSettled(keys.map((key) => ask(client, key))),
    );
    runInAction(() => {
      readRecords(answers, (answer) => {
        const id = answer.status === 'fulfilled' && readId(answer.value.participant_id);
        // Race: another request may have brought the customer, who may have been edited since.
        if (id && !this.participants.has(id)) {
          this.participants.set(id, Participant.deserialize(answer.value));
        }
      });
    });
    return answers.flatMap((answer) => (answer.status === 'rejected' ? [answer.reason] : []));
  }
}
