/*
 * Pins down how a Conversation names itself, counts replies and unread messages and merges newer
 * data into what it holds. Conversations made with the helper land in `held`, which the fake store
 * searches for sub-conversations and for those sharing a merge view, so that one conversation can
 * affect another. The merge tests give a held conversation a second one through replaceData and
 * check what the first takes over or keeps. Two closing tests cover the choice of channel and the
 * sort order.
 */
import type { ItemMessage, SubConversation } from 'core-client';
import { parseJid } from '../../app/addresses/persistedJid';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { LimitedUser } from '../../people/members/LimitedUser';
import { ANN, BEN, ME, messageAt, setPeople } from '../../testing/people';
import { Conversation, type ConversationFields } from './Conversation';
import { getReceivedMessage } from './receivedMessage';
import { sortRegularConversations } from './sortRegularConversations';

const mockChat = { changeOccupants: jest.fn() };
// The factory reads mockChat when getChatClient is called, by which time the constant has been
// set.
jest.mock('../../app/session/coreClient', () => ({ getChatClient: async () => mockChat }));

let held: Conversation[] = [];

beforeEach(() => {
  // The store functions below read the variable at each call, so they find the new array and
  // whatever is pushed to it later.
  held = [];
  setPeople({
    conversationsStore: {
      getSubConversationsOf: (id: string) => held.filter((one) => one.parentConversationId === id),
      getConversationsWithMergeViewId: (id: string) => held.filter(({ mergeViewId }) => mergeViewId === id),
    },
  });
});

/**
 * Registers what it makes. A conversation from Conversation.deserialize or
 * deserializeSubConversation directly stays unknown to the store until it is pushed to `held`.
 */
function conversation(fields: ConversationFields): Conversation {
  const made = Conversation.deserialize(fields);
  held.push(made);
  return made;
}

/**
 * Has no name of its own, which is why the naming tests get one put together from the members.
 */
const group = (...members: string[]) =>
  conversation({ id: 'g', type: 'group', people: members.map((jid) => ({ jid, affiliation: 'member' })) });

describe('a group', () => {
  test.each([
    ['by the first names that only one has', [ANN, ME], 0, 'Ann, Mia'],
    ['by full names where two share the first', [ANN, ANN, ME], 0, 'Ann Berg, Ann Berg, Mia'],
    ['and by the number of the others', [ANN, ME, BEN], 2, 'Ann, Mia, 1 more'],
  ])('without a name is called %s', (_, members, limit, name) => {
    // A limit of 0 names everybody. With a limit of 2, three members give two names and the rest
    // as a number, 1.
    expect(group(...members).getGroupPeopleName(limit)).toBe(name);
  });

  test.each([
    ['of another company', 'Lindqvist Interiors', true],
    ['who has left the own company', null, false],
  ])('whose owner is somebody %s', (_, companyName, isGuest) => {
    const owner = Object.assign(new LimitedUser(), { jid: ANN, companyName });
    // The group's record carries just the owner's JID; the company comes from the person found
    // here.
    setPeople({ conversationPeopleStore: { getConversationPersonByJid: () => owner } });
    const theirs = conversation({ id: 'g', type: 'group', people: [{ jid: ANN, affiliation: 'owner' }] });
    expect(theirs.isUserGuestMember).toBe(isGuest);
  });

  test('keeps a member whom the service did not remove', async () => {
    const team = group(ANN, BEN);
    mockChat.changeOccupants.mockImplementationOnce(async () => {
      // Runs while the request is under way and shows that the member disappears before the
      // service has answered. Should this check fail, its error would replace 'refused' and the
      // expectation on the rejection would fail too.
      expect(team.usersInGroup.map(({ jid }) => jid)).toEqual([BEN]);
      throw new Error('refused');
    });
    await expect(team.removePerson({ jid: ANN })).rejects.toThrow('refused');
    // The refusal reaches the caller and the member is back.
    expect(team.usersInGroup).toHaveLength(2);
  });
});

describe('a sub-conversation', () => {
  const record = {
    id: 's',
    msg_id: 'm1',
    creator: ANN,
    total_messages: 3,
    unread_count: 3,
  } as SubConversation;
  // May return undefined, hence the exclamation marks where a result is expected.
  const read = (type: 'thread' | 'note', more: Partial<SubConversation> = {}) =>
    Conversation.deserializeSubConversation({
      parentConversationId: 'g',
      parentConversationJid: parseJid('g@rooms.example'),
      subConv: { ...record, ...more },
      type,
    });

  test('is muted, and counts replies alone', () => {
    const subtopic = read('thread')!;
    // The message with which it begins is in both counts of the record but is no reply, so 3 in
    // total and 3 unread become 2 and 2.
    expect(subtopic).toMatchObject({ muted: true, subConversationRepliesNumber: 2, unreadMessagesCount: 2 });
    // Its address joins its own id to the domain of the parent's address.
    expect(subtopic.jid?.bare).toBe('s@rooms.example');
  });

  test('that is a note has a message, or the proposed answers', () => {
    // A note without a first message is not made at all, except where the creator shows that it
    // holds proposed answers.
    expect(read('note')).toBeUndefined();
    expect(read('note', { creator: 'ai@chat.example' })?.isConvWithSuggestedAnswers).toBe(true);
  });

  test('begins with the copy of what somebody else has written, and nobody else is quoted', () => {
    const written = (id: string, from: string) => ({
      id,
      from: parseJid(from),
      to: parseJid('s@rooms.example'),
      data: { parent_message_from: BEN },
    });
    // Both messages name BEN in their data as the writer of the parent message, yet ANN sent them.
    // Their ids differ: 'm1' is the record's msg_id, 'm2' is not.
    const [copy, forged] = [written('m1', ANN), written('m2', ANN)] as ItemMessage[];
    const subtopic = read('thread', { first_message: { message: copy! }, message: forged });
    // The opening copy is credited to BEN, whom it quotes, while the later message keeps its
    // sender ANN.
    expect(subtopic).toMatchObject({ firstMessage: { from: BEN }, lastMessage: { from: ANN } });
    const inGroup = { convId: 'g', convJid: 'g@rooms.example', convType: 'group' };
    // In a group room the sender stands after the slash of the address. The message counts as
    // ANN's there, whatever its data says of BEN.
    const message = { ...forged!, from: parseJid(`g@rooms.example/${ANN}`) };
    expect(getReceivedMessage({ ...inGroup, message })?.from).toBe(ANN);
  });

  test('counts the reply that has come while its record was on its way, and those that were missed', () => {
    const subtopic = read('thread')!;
    // Dated a minute ahead, so it is surely newer than the record read next.
    const message = messageAt(0, { convId: 's', timestampRaw: Date.now() + 60_000 });
    subtopic.addMessage({ message });
    subtopic.replaceData(read('thread')!);
    // The record still speaks of 2 replies; the one that arrived here is added and makes 3.
    expect(subtopic).toMatchObject({ subConversationRepliesNumber: 3, lastMessage: message });
    subtopic.replaceData(read('thread', { total_messages: 4 })!);
    // A total of 4 means 3 replies in the record, and the newer one held here comes on top.
    expect(subtopic.subConversationRepliesNumber).toBe(4);
  });

  test('counts the copy with which it begins once, though the user was bringing it, too', () => {
    const subtopic = conversation({ id: 's', type: 'thread' });
    // Both are the user's own and marked as sent. One of them will turn out to be the message with
    // which the sub-conversation begins.
    const [copy, answer] = ['copy', 'answer'].map((messageId) =>
      messageAt(9, { convId: 's', messageId, from: ME, acknowledgedStatus: 'SENT' }),
    );
    for (const message of [copy!, answer!]) {
      subtopic.addMessage({ message });
    }
    const first = { id: 'copy', from: parseJid(ANN), to: parseJid('s@rooms.example') } as ItemMessage;
    subtopic.replaceData(read('thread', { first_message: { message: first } })!);
    // The record brings 2 replies and 'answer' adds one. 'copy' has the id of the first message,
    // so it is not counted as a reply.
    expect(subtopic.subConversationRepliesNumber).toBe(3);
  });

  test('makes its group unread once the user is known to follow it', () => {
    const parent = group(ANN);
    const subtopic = read('thread')!;
    // The group finds its sub-conversations through the store, and `read` doesn't register what it
    // makes.
    held.push(subtopic);
    // A muted sub-conversation with unread messages leaves its group read.
    expect(parent.isUnread).toBe(false);
    subtopic.setMuted(false);
    expect(parent.isUnread).toBe(true);

    subtopic.replaceData(read('thread')!);
    // A newly read record is muted by default, which must not undo what is already known about the
    // user following it.
    expect(subtopic.muted).toBe(false);
  });
});

describe('a copy from newer data', () => {
  // Stays out of `held`, as it stands for incoming data and not for a second conversation in the
  // store.
  const copy = (fields: ConversationFields = {}) =>
    Conversation.deserialize({ id: 'c', type: 'chat', totalMessagesCount: 5, ...fields });

  test('brings its last message unless the held one is newer', () => {
    const chat = conversation({ id: 'c', type: 'chat', lastMessage: messageAt(5), totalMessagesCount: 4 });
    chat.replaceData(copy({ lastMessage: messageAt(4) }));
    // The older m4 doesn't replace m5, and the total held before the update, 4, remains readable
    // afterwards.
    expect(chat).toMatchObject({ lastMessage: { messageId: 'm5' }, totalMessagesCountBeforeUpdate: 4 });
    chat.replaceData(copy({ lastMessage: messageAt(6), unreadMessagesCount: 1 }));
    expect(chat).toMatchObject({ lastMessage: { messageId: 'm6' }, unreadMessagesCount: 1 });
  });

  test('that says unread without a new message tells the screen that shows the conversation', () => {
    const unread = jest.fn();
    EventBus.on(appEventNames.CONVERSATION_BECOME_UNREAD, unread);
    const chat = conversation({ id: 'c', type: 'chat', lastMessage: messageAt(5), totalMessagesCount: 5 });
    // The service has yet to hear that the user has read it, now or in an earlier run of the app.
    for (const name of ['lastReadId', 'unconfirmedReadId'] as const) {
      // Either marker says that m5, the last message on both sides, has been read. The incoming
      // count of 2 is therefore turned down, and the event is sent.
      chat[name] = 'm5';
      chat.replaceData(copy({ lastMessage: messageAt(5), unreadMessagesCount: 2 }));
      expect(unread).toHaveBeenCalledWith('c');
      expect(chat.unreadMessagesCount).toBe(0);
      // Clears the marker so that the next one is tested alone, and so that none is left for the
      // last step.
      chat[name] = undefined;
    }

    // It came with a page of messages while nobody looked.
    chat.replaceData(copy({ lastMessage: messageAt(5), unreadMessagesCount: 2 }));
    // With no marker for m5, the same data is believed.
    expect(chat.unreadMessagesCount).toBe(2);
    // The bus outlives the test, so the listener has to be taken off.
    EventBus.off(appEventNames.CONVERSATION_BECOME_UNREAD, unread);
  });

  test('tells of unread messages that were missed before the last one', () => {
    const chat = conversation({ id: 'c', type: 'chat', lastMessage: messageAt(5), totalMessagesCount: 3 });
    chat.replaceData(copy({ lastMessage: messageAt(5), unreadMessagesCount: 2 }));
    // The last message is the same, but the total grew from 3 to 5, so two messages were missed
    // and the count is taken over.
    expect(chat.unreadMessagesCount).toBe(2);

    // One that the user has written is yet to reach the service, in place of which somebody else's was counted.
    const unsent = messageAt(4, { convId: 'c', from: ME, acknowledgedStatus: 'SENT' });
    const written = conversation({ id: 'c', type: 'chat', lastMessage: messageAt(5), totalMessagesCount: 5 });
    // The held total of 5 includes this message, which the service doesn't have yet. Its own 5
    // must then include one unknown here, so equal totals don't prove that nothing was missed.
    written.messages = [unsent];
    written.replaceData(copy({ lastMessage: messageAt(5), unreadMessagesCount: 1 }));
    expect(written.unreadMessagesCount).toBe(1);
  });

  test.each([
    ['unread', 2, 3],
    ['read', 0, 0],
  ])('leaves %s what came while it was on its way', (_case, count, expected) => {
    const chat = conversation({
      id: 'c',
      type: 'chat',
      lastMessage: messageAt(7),
      unreadMessagesCount: count,
    });
    // Belongs to another conversation joined to this one, so it must not be counted although it is
    // newer.
    const sms = messageAt(8, { convId: 'joined' });
    chat.messages = [...[5, 6, 7].map((time) => messageAt(time, { convId: 'c' })), sms];
    chat.replaceData(copy({ lastMessage: messageAt(5), unreadMessagesCount: 1 }));
    // The copy ends at m5 with 1 unread; m6 and m7 came after it, which makes 3. Where the user
    // had already read up to m7, the count stays 0.
    expect(chat.unreadMessagesCount).toBe(expected);
  });

  test('leaves unread what came first of all while it was on its way', () => {
    const chat = conversation({ id: 'c', type: 'chat' });
    chat.addMessage({ message: messageAt(1, { convId: 'c' }) });
    chat.replaceData(copy({ totalMessagesCount: 0 }));
    // The copy knows of no message, so the one held here is added to its 0 in both counts.
    expect(chat).toMatchObject({ unreadMessagesCount: 1, totalMessagesCount: 1 });
  });

  test('brings the labels, and the message before which an answer has come', () => {
    const chat = conversation({ id: 'c', type: 'chat', firstMessage: messageAt(2) });
    chat.replaceData(copy({ labels: '1,2', firstMessage: messageAt(1) }));
    // The label text is split at the commas, and the first message moves back from m2 to the
    // earlier m1.
    expect(chat).toMatchObject({ selectedLabelIds: ['1', '2'], firstMessage: { messageId: 'm1' } });
  });

  test('keeps the name and members of a group whose room could not be read', () => {
    const team = group(ANN, BEN);
    team.setGroupName('Team');
    // An empty name and absent members mean that nothing was learned, not that they were removed.
    team.replaceData(Conversation.deserialize({ id: 'g', type: 'group', name: '' }));
    expect(team).toMatchObject({ name: 'Team', people: [{ jid: ANN }, { jid: BEN }] });
  });

  test("gives all that was joined here the service's merge view", () => {
    const [chat, sms] = [conversation({ id: 'c' }), conversation({ id: 's', unreadMessagesCount: 1 })];
    chat.setTempMergeViewId('temporary');
    sms.setTempMergeViewId('temporary');
    // The unread message is in the sms conversation; the chat counts as unread because both share
    // a merge view.
    expect(chat.isUnread).toBe(true);
    chat.replaceData(copy());
    // Data without a merge view leaves the temporary one in place.
    expect(chat.mergeViewId).toBe('temporary');
    chat.replaceData(copy({ mergeViewId: 'v' }));
    // The data was for the chat alone, yet the sms conversation follows, since it had the same
    // temporary id.
    expect(sms).toMatchObject({ mergeViewId: 'v', isTempMergeView: false });
  });
});

test.each<[string, ConversationFields, string]>([
  ['a member', { jid: parseJid(ANN) }, 'chat'],
  ['a member who was called', { jid: parseJid(ANN), lastMessage: messageAt(1, { channel: 'call' }) }, 'chat'],
  ['a number', { jid: parseJid('+46@number.example') }, 'sms'],
  [
    'a number that has written by chat',
    { jid: parseJid('+46@number.example'), lastMessage: messageAt(1, { channel: 'chat' }) },
    'chat',
  ],
])('the channel to %s', (_, fields, channel) => {
  // A call as last message doesn't decide the channel. A number gets sms unless its last message
  // came by chat.
  expect(Conversation.deserialize({ type: 'chat', people: [{ jid: ANN }], ...fields }).channel).toBe(channel);
});

test('new conversations stand first, then those without a message, then the latest', () => {
  const order = sortRegularConversations([
    conversation({ id: 'old', lastMessage: messageAt(1) }),
    conversation({ id: 'late', lastMessage: messageAt(2) }),
    conversation({ id: 'empty' }),
    conversation({ id: 'also empty' }),
    conversation({ id: 'NEW_CONVERSATION_HARDCORE_ID1', lastMessage: messageAt(0) }),
  ]);
  // The new conversation leads although its message is the oldest. The two empty ones keep the
  // order in which they were given.
  expect(order.map(({ id }) => id)).toEqual([
    'NEW_CONVERSATION_HARDCORE_ID1',
    'empty',
    'also empty',
    'late',
    'old',
  ]);
});
