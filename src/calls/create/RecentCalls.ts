/*
 * Reduces the chat client's call records to a short list of distinct callers, kept in observed
 * state. load() fills that list and then asks the people store for the details of those callers.
 * Reading shown joins the list with the store anew, so the people themselves are never copied into
 * the kept state.
 */
import type { Addr, RecentCall } from 'core-client';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';

const SHOWN_CALLS = 8;

/** The last call with somebody, incoming or outgoing. */
interface RecentCaller {
  jid: Addr;
  /** Of a call with a phone. */
  number: string | undefined;
  date: Date;
}

/** The user's last calls, one for each person or number. */
export class RecentCalls extends StoreAwareModel {
  @observed private accessor callers: readonly RecentCaller[] = [];

  /**
   * Filtered here and not in load(), where the details of the people haven't been asked for yet. A
   * caller with a phone number stays even if the person is unknown.
   */
  get shown(): (RecentCaller & { person: ConversationPerson })[] {
    const { conversationPeopleStore } = this.stores;
    return this.callers
      .map((caller) => ({
        ...caller,
        person: conversationPeopleStore.getConversationPersonByJid(caller.jid),
      }))
      .filter(({ number, person }) => number || !person.isUnknown);
  }

  async load(): Promise<void> {
    const { conversationPeopleStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const chat = await getChatClient();
    const records = await chat.getRecentCalls();
    // Checked after both awaits and before anything is stored, against the id taken at the start,
    // because the user can change while the records are on their way.
    userStore.throwIfOtherUser(session);
    const callers = new Map<string, RecentCaller>();
    for (const caller of readRecords(records, (record) => readCaller(record, userStore.jid))) {
      // Calls with a phone are told apart by number, so two numbers under one jid give two
      // entries. The first record of a key wins, so the order of the records decides which date is
      // kept.
      const key = caller.number ?? caller.jid;
      if (callers.size < SHOWN_CALLS && !callers.has(key)) {
        callers.set(key, caller);
      }
    }
    this.callers = [...callers.values()];
    await conversationPeopleStore.getConversationPeopleDetailsByJid(this.callers.map(({ jid }) => jid));
  }
}

function readCaller({ from, to, data }: RecentCall, own: Addr): RecentCaller {
  const isOutgoing = to.bare !== own;
  // An empty number becomes undefined. Left as it is, it would pass the ?? in load() and put all
  // callers without a number under one key.
  return {
    jid: isOutgoing ? to.bare : from.bare,
    number: (isOutgoing ? data.to_number : data.from_number) || undefined,
    date: data.call_timestamp,
  };
}
