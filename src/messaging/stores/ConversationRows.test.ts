/*
 * Makes one random change per step to a store's conversations and holds its list against a slow,
 * plain calculation of the same result. An autorun takes over the list after each change, while
 * the expected one is filtered, sorted and reduced to one row per merge view from all that is
 * held. Both must agree in order and in the number of unread rows after every step, so a failure
 * shows at the change that caused it.
 */
import { autorun, runInAction } from 'mobx';
import { randomFrom } from '../../testing/chance';
import { messageAt, setPeople } from '../../testing/people';
import { ConversationsStore } from '../ConversationsStore';
import { Conversation } from '../conversations/Conversation';
import { sortRegularConversations } from '../conversations/sortRegularConversations';
import { shouldRenderConversation } from './ConversationRows';

test('whatever changes, the list is the same as one made from scratch', () => {
  const conversationsStore = new ConversationsStore();
  setPeople({ conversationsStore, callsStore: { sortedCallsToRenderOnLists: [] } });
  const { conversations } = conversationsStore;
  const random = randomFrom(1);
  // Threads get their parent from these three only, and may come before it or outlive it, since
  // groups are added and deleted at random too.
  const groupIds = ['g0', 'g1', 'g2'];
  const add = (id: string) => {
    const type = id.startsWith('g') ? 'group' : id.startsWith('t') ? 'thread' : 'chat';
    const parentConversationId = type === 'thread' ? groupIds[random(3)] : undefined;
    conversations.set(
      id,
      Conversation.deserialize({ id, type, parentConversationId, totalMessagesCount: 2 }),
    );
  };
  const changes: ((conversation: Conversation) => void)[] = [
    (one) => one.addMessage({ message: messageAt(random(50), { messageId: `${one.id}-${random(9999)}` }) }),
    (one) => (one.unreadMessagesCount = 0),
    (one) => (one.mergeViewId = one.isOneToOne && random(2) ? `view-${random(3)}` : undefined),
    (one) => (one.isTempMergeView = !one.isTempMergeView),
    (one) => one.setMuted(random(2) === 1),
    (one) => (one.manuallyDownloaded = random(4) === 0),
    (one) => conversations.delete(one.id),
  ];
  let shown: readonly Conversation[] = [];
  // Runs again as soon as the outermost action ends, so `shown` is current when the step compares.
  autorun(() => {
    shown = conversationsStore.renderedConversations;
  });
  for (let step = 0; step < 1000; step++) {
    // Only 18 ids are possible, such as `c5` from 2 and 5, so most steps soon meet a held
    // conversation and change it.
    const id = `${'gtcc'[random(4)]}${random(6)}`;
    runInAction(() => {
      const held = conversations.get(id);
      held ? changes[random(changes.length)]!(held) : add(id);
    });
    const listed = [...conversations.values()].filter(shouldRenderConversation);
    // `sorted` is in list order, so `find` yields the topmost chat with a message; if none has
    // one, the topmost of all stays.
    const expected = sortRegularConversations(listed).filter((one, _, sorted) => {
      const joined = sorted.filter(({ mergeViewId }) => mergeViewId && mergeViewId === one.mergeViewId);
      // A chat in which nobody has written doesn't hide what was said beside it.
      return !joined.length || one === (joined.find((other) => other.lastRegularMessage) ?? joined[0]);
    });
    expect(shown.map((one) => one.id)).toEqual(expected.map((one) => one.id));
    expect(conversationsStore.unreadConversationsCount).toBe(
      expected.filter(({ isUnread }) => isUnread).length,
    );
  }
});
