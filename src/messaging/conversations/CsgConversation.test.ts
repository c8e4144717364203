/*
 * Tests how a customer's conversation derives whose it is, pins, sorts, merges its messages and
 * picks the proposed answers to show. Conversations are built through `deserialize`, on top of
 * mocked stores and a mocked chat client. The mocked stores share `internalNotes`: one reads it,
 * another adds to it, and a test may replace it. The tests of what is on offer load messages
 * first, then proposals and feedback, and look at what is still open.
 */
import type { SuggestionFeedback, Suggestions } from 'core-client';
import { Person } from '../../people/team/Person';
import { ANN, ME, messageAt, setPeople } from '../../testing/people';
import { ConversationAction } from '../messages/ConversationAction';
import type { Message } from '../messages/Message';
import { sortMessagesByTimestamp } from '../messages/timeOrder';
import { Conversation } from './Conversation';
import { CsgConversation, type CsgConversationFields } from './CsgConversation';

/**
 * Serves as the participant's jid and as the sender of the questions. The two must agree, since
 * open questions are looked up by the participant's jid.
 */
const CUSTOMER = 'cleo@customers.example';

const mockCSG = {
  pinConversation: jest.fn(async () => {}),
  unpinConversation: jest.fn(async () => {}),
  getConversation: jest.fn(async () => ({ id: 'c' })),
  getSuggestedAnswers: jest.fn(async (): Promise<Partial<Suggestions>> => ({})),
  createFeedbackForSuggestedAnswer: jest.fn(async () => {}),
};
// Jest lifts this call above the imports and lets the factory name an outer variable only if it
// begins with `mock`. The constant is read when `getChatClient` is called, and by then it is set.
jest.mock('../../app/session/coreClient', () => ({ getChatClient: async () => ({ CSG: mockCSG }) }));

const note = Object.assign(new Conversation(), {
  id: 'proposals',
  type: 'note',
  parentConversationId: 'c',
  creatorJid: { local: 'ai' },
  unreadMessagesCount: 1,
});
let internalNotes: Conversation[];

beforeEach(() => {
  // Forgets the calls but keeps the implementations: what a test sets with `mockResolvedValue`
  // stays in force for those after it.
  jest.clearAllMocks();
  internalNotes = [note];
  setPeople({
    accountStore: { teamJid: 'team' },
    participantsStore: { getParticipantById: () => ({ jid: CUSTOMER, name: 'Cleo' }) },
    conversationsStore: {
      // Reads the variable at each call, so a list that a test puts in its place is seen too.
      getSubConversationsOf: () => internalNotes,
    },
    csgConversationsStore: { addNotesOf: () => internalNotes.push(note) },
  });
});

const conversation = (fields: CsgConversationFields = {}) =>
  CsgConversation.deserialize({ id: 'c', type: 'one-to-one', participantId: 'p', ...fields });

// The getters compare just the jid, so a bare object will do for a person. An offer to the user
// counts as a preview only while nobody is assigned: with ANN assigned, the same offer leaves
// `isMy` true but makes the conversation one to take over.
test.each<[string, CsgConversationFields, Partial<CsgConversation>]>([
  ['nobody', {}, { isUnassigned: true, isMy: false, canTakeOver: false, receivesRealTimeMessages: false }],
  ['the user, as an offer', { suggestedPerson: { jid: ME } as never }, { isPreviewMode: true, isMy: true }],
  [
    'a colleague, while it is offered to the user',
    { suggestedPerson: { jid: ME } as never, assignedPerson: { jid: ANN } as never },
    { isPreviewMode: false, isMy: true, canTakeOver: true },
  ],
  [
    'the user, and is closed',
    { assignedPerson: { jid: ME } as never, closedAt: 1 },
    { isCloseable: false, receivesRealTimeMessages: true },
  ],
  [
    'a colleague, but reaches the whole group',
    { type: 'one-to-many', assignedPerson: { jid: ANN } as never },
    { canTakeOver: false, receivesRealTimeMessages: true },
  ],
])('a conversation that belongs to %s', (_, fields, expected) => {
  expect(conversation(fields)).toMatchObject(expected);
});

// An agent outlives many conversations. If `holders` listed this one, the agent would keep it from
// being collected.
test('an agent holds no conversation in memory that nobody needs any more', () => {
  const agent = new Person();
  conversation({ assignedPerson: agent, suggestedPerson: agent });
  expect(agent.holders ?? []).toEqual([]);
});

test('pressing twice pins once', async () => {
  const pinned = conversation();
  // Both calls work out their target, true, before either waits for the client. If they read
  // `isPinned` after the wait, the second could undo the first.
  await Promise.all([pinned.togglePin(), pinned.togglePin()]);
  expect(pinned.isPinned).toBe(true);
  // The flag changes only after the service has agreed, so a refused unpinning leaves it true.
  mockCSG.unpinConversation.mockRejectedValueOnce(new Error('refused'));
  await expect(pinned.togglePin()).rejects.toThrow('refused');
  expect(pinned.isPinned).toBe(true);
});

const line = (messageId: string, second: number, archiveId?: string) =>
  messageAt(second, {
    messageId,
    archiveId,
    conversationAction: ConversationAction.deserialize({ action: { name: 'assign', assigned: ANN } }),
  });

// With the event first, `appendMessages` drops the told line, as the archived one has the same
// action and isn't earlier. With the archive first, `addMessage` finds the same action archived
// last and adds nothing.
test('what has happened is told once, whether the archive or the event comes first', () => {
  const eventFirst = conversation();
  eventFirst.addMessage({ message: line('event', 1) });
  eventFirst.appendMessages([line('archived', 2, 'a2')]);
  const archiveFirst = conversation();
  archiveFirst.appendMessages([line('archived', 2, 'a2')]);
  archiveFirst.addMessage({ message: line('event', 3) });
  expect([eventFirst, archiveFirst].map(({ messages }) => messages.length)).toEqual([1, 1]);
});

test('what is told as it happens stands behind earlier messages that are loaded only then', () => {
  const made = conversation();
  for (const message of [line('first event', 1), line('second event', 2), messageAt(9)]) {
    made.addMessage({ message });
  }
  // The page holds 0 and 5, and the next message here is at 9. So the first event moves from 1 to
  // a millisecond after 5, and the second to a millisecond after that, which keeps their order.
  made.appendMessages([messageAt(0), messageAt(5)]);
  const inOrder = sortMessagesByTimestamp(made.messages).map(({ messageId }) => messageId);
  expect(inOrder).toEqual(['m0', 'm5', 'first event', 'second event', 'm9']);
});

// A conversation without a message counts as the latest, so "empty" ends the ascending order and
// leads the unpinned ones in the descending order. The pinned one has the oldest message: by time
// alone it would come last in the descending order.
test('pinned conversations stand first, whatever the order', () => {
  const list = [
    conversation({ id: 'late', lastMessage: messageAt(3) }),
    conversation({ id: 'early', lastMessage: messageAt(2) }),
    conversation({ id: 'pinned', lastMessage: messageAt(1), pinned: true }),
    conversation({ id: 'empty' }),
  ];
  const idsIn = (order: 'asc' | 'desc') => CsgConversation.sortConversations(list, order).map(({ id }) => id);
  expect(idsIn('asc')).toEqual(['pinned', 'early', 'late', 'empty']);
  expect(idsIn('desc')).toEqual(['pinned', 'empty', 'late', 'early']);
});

describe('proposed answers', () => {
  const question = (second: number) => messageAt(second, { from: CUSTOMER });
  const answer = (second: number) => messageAt(second, { from: ANN });
  const assignment = (second: number) =>
    messageAt(second, {
      conversationAction: ConversationAction.deserialize({ action: { name: 'assign', assigned: ANN } }),
    });
  const proposal = (messageId: string, text = `to ${messageId}`) => ({
    message_id: messageId,
    question_id: `q-${messageId}`,
    text,
    source: 'faq',
  });
  const feedback = (type: SuggestionFeedback['type'], questions: string[], messageId?: string) => ({
    type,
    referenced_message_ids: questions,
    message_id: messageId,
    text: `to ${questions[0]}`,
    source: [],
  });

  // Gives each question one proposal, plus one for a message that isn't there, which must never be
  // offered.
  function offered(messages: Message[], feedbacks: SuggestionFeedback[] = []): string[] {
    const made = conversation();
    made.appendMessages(messages);
    const questions = messages.filter(({ from }) => from === CUSTOMER);
    const ids = [...questions.map(({ messageId }) => messageId!), 'not loaded'];
    made.addMoreSuggestedAnswers({ suggested_answers: ids.map((id) => proposal(id)), feedbacks });
    return made.getSuggestedAnswersToDisplay().map(({ messageId }) => messageId);
  }

  // An agent's message normally closes the questions before it. If feedback names it as the
  // accepted proposal for m0, as with m2 here, it answers that question alone and m1 stays open.
  // An assignment closes nothing.
  test.each<[string, string[], Message[], SuggestionFeedback[]]>([
    ['nobody has asked', [], [answer(1)], []],
    ['an agent has answered', [], [question(1), answer(2)], []],
    ['two questions wait', ['m2', 'm3'], [question(0), answer(1), question(2), question(3)], []],
    ['one of them is answered', ['m2'], [question(1), question(2)], [feedback('accept', ['m1'], 'x')]],
    ['an assignment lies between', ['m1', 'm3'], [question(1), assignment(2), question(3)], []],
    ['the answer was a proposal', ['m1'], [question(1), answer(2)], [feedback('accept', ['m0'], 'm2')]],
    ['a proposal was rejected', ['m2'], [question(1), question(2)], [feedback('reject', ['m1'])]],
  ])('when %s: %j', (_, expected, messages, feedbacks) => {
    expect(offered(messages, feedbacks)).toEqual(expected);
  });

  test('what is rejected on screen goes at once, with its equals', () => {
    const made = conversation();
    made.appendMessages([question(1), question(2)]);
    // Both proposals for m2 are kept, because new ones are compared only with those held before
    // the call.
    made.addMoreSuggestedAnswers({
      suggested_answers: [proposal('m1', 'Yes'), proposal('m2', 'Yes'), proposal('m2')],
    });
    const [suggestion] = made.suggestedAnswers;
    // The choice is merely pending and not stored as feedback. It also hides the "Yes" for m2,
    // which has the same text.
    const left = made.getSuggestedAnswersToDisplay([{ suggestion: suggestion!, feedbackType: 'reject' }]);
    expect(left.map(({ text }) => text)).toEqual(['to m2']);
  });

  // One unusable record must not cost the others. A numeric id is still usable and becomes a
  // string.
  test('that are no text are left out, and the others stay', () => {
    const made = conversation();
    made.addMoreSuggestedAnswers({
      suggested_answers: [null as never, proposal('m1', 5 as never), proposal(2 as never, 'Yes')],
    });
    expect(made.suggestedAnswers).toMatchObject([{ messageId: '2', text: 'Yes' }]);
  });

  test('of a question come once, and each rejection counts', () => {
    const made = conversation();
    made.addMoreSuggestedAnswers({
      suggested_answers: [proposal('m1')],
      feedbacks: [feedback('reject', ['m1'], '')],
    });
    made.addMoreSuggestedAnswers({
      suggested_answers: [proposal('m1', 'late')],
      feedbacks: [feedback('reject', ['m1']), feedback('reject', ['m2'], '')],
    });
    // The later proposal for m1 is dropped. The rejection of m1 came twice and counts once, that
    // of m2 is a second one.
    expect(made.suggestedAnswers).toHaveLength(1);
    expect(made.suggestedAnswersFeedbacks).toHaveLength(2);
  });

  test('are looked for once more where the note is not known yet, and are no internal note', async () => {
    // With no note at hand, loading has to fetch the conversation, whose notes `addNotesOf` puts
    // into this new list, and then look again.
    internalNotes = [];
    mockCSG.getSuggestedAnswers.mockResolvedValue({ suggested_answers: [proposal('m1')] });
    const made = conversation();
    await made.loadSuggestedAnswers();
    expect(mockCSG.getSuggestedAnswers).toHaveBeenCalledWith({ team_jid: 'team', conv_id: 'proposals' });
    expect(made.suggestedAnswers).toHaveLength(1);
    // The note itself has an unread message, but notes with proposals are filtered out before
    // counting.
    expect(made).toMatchObject({ internalNotesNumber: 0, isUnread: false });

    const choice = { questionIds: ['q'], referencedMessageIds: ['m1'], originalTexts: ['Yes'], source: [] };
    await made.sendSuggestedAnswersFeedback({ ...choice, type: 'accept', messageId: 'sent' }, 'Yes');
    // Sending has already stored this feedback here. The service's record of it has another text,
    // "to m1" instead of "Yes", and must still be recognised as the same.
    made.addMoreSuggestedAnswers({ feedbacks: [feedback('accept', ['m1'], 'sent')] });
    expect(made.suggestedAnswersFeedbacks).toHaveLength(1);
  });
});
