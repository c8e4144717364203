/*
 * Plays 1000 random changes on a real store and, after each, compares the two rendered lists and
 * the unread count with ones worked out from nothing. The expected lists are filtered from all
 * held conversations and sorted in full, so any row that the store's step-by-step upkeep leaves in
 * the wrong place shows up as a difference. Conversations, filters and removals are mixed, because
 * each of them can move a row between the lists or out of both.
 */
import { autorun, runInAction } from 'mobx';
import { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { randomFrom } from '../../testing/chance';
import { messageAt, setPeople } from '../../testing/people';
import { CsgConversationsStore } from '../CsgConversationsStore';

test('whatever changes, both lists are the same as lists made from scratch', () => {
  const store = new CsgConversationsStore();
  const me = { jid: 'me@chat.example' };
  setPeople({
    csgConversationsStore: store,
    conversationsStore: { getSubConversationsOf: () => [], internalNotes: [] },
    userStore: { ...me, person: { globalPresence: { isOnDuty: false } } },
  });
  const { conversations, myConversationsFilters, unassignedConversationsFilters } = store;
  const random = randomFrom(1);
  const channels = ['chat', 'sms'] as const;
  // Only 50 values are drawn for the messages, so equal ones turn up and the order among equals is
  // compared too.
  const add = (id: string) => {
    const message = messageAt(random(50), { messageId: `${id}-${random(9999)}` });
    const fields = { id, type: 'one-to-many', channel: channels[random(2)], firstMessage: message } as const;
    conversations.set(id, CsgConversation.deserialize({ ...fields, lastMessage: message }));
  };
  // Each entry is one kind of change. The filter entries ignore the conversation they are given,
  // since a filter can hide or show many at once.
  const changes: ((conversation: CsgConversation) => void)[] = [
    (one) => one.addMessage({ message: messageAt(random(50), { messageId: `${one.id}-${random(9999)}` }) }),
    (one) => (one.unreadMessagesCount = 0),
    (one) => (one.isPinned = !one.isPinned),
    (one) => (one.assignedPerson = random(2) ? (me as never) : undefined),
    (one) => (one.isFromInboxesQuery = random(2) === 1),
    (one) => (one.closedAt = random(4) ? undefined : 1),
    (one) => (one.manuallyDownloaded = random(4) === 0),
    () => (random(2) ? myConversationsFilters.addChannel('sms') : myConversationsFilters.clear()),
    () =>
      random(2) ? unassignedConversationsFilters.addChannel('chat') : unassignedConversationsFilters.clear(),
    (one) => conversations.delete(one.id),
  ];
  const shown: { my: readonly CsgConversation[]; unassigned: readonly CsgConversation[]; unread: number } = {
    my: [],
    unassigned: [],
    unread: 0,
  };
  // Staying subscribed keeps MobX's computed values alive between steps, so the lists are carried
  // on from their former state instead of being computed afresh at each read.
  autorun(() => {
    shown.my = store.renderedMyConversations;
    shown.unassigned = store.renderedUnassignedConversations;
    shown.unread = store.unreadConversationsCount;
  });
  const idsOf = (list: readonly CsgConversation[]) => list.map(({ id }) => id);
  // Nine ids for 1000 steps: the same id is added, changed, deleted and added again many times.
  for (let step = 0; step < 1000; step++) {
    const id = `c${random(9)}`;
    // The autorun runs again when the action ends, so what is shown is already up to date when the
    // expectations read it.
    runInAction(() => {
      const held = conversations.get(id);
      held ? changes[random(changes.length)]!(held) : add(id);
    });
    const all = [...conversations.values()];
    // Membership is asked of the same counters that the rows use, so this checks the upkeep of the
    // lists, not the rules of membership.
    const my = all.filter((one) => store.counters.shouldRenderMyConversation(one));
    const unassigned = all.filter((one) => store.counters.shouldRenderUnassignedConversation(one));
    expect(idsOf(shown.my)).toEqual(idsOf(CsgConversation.sortConversations(my, 'desc')));
    expect(idsOf(shown.unassigned)).toEqual(idsOf(CsgConversation.sortConversations(unassigned)));
    // Counts conversations with something unread, not messages, and only among the user's own.
    expect(shown.unread).toBe(my.filter(({ isUnread }) => isUnread).length);
  }
});
