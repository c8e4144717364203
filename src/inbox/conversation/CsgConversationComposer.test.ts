/*
 * Runs the composer against the test service, without a screen: text goes in through the message
 * input, and the checks look at the field, the dialogs and what the service was told. Each test
 * starts a fresh app with a signed-in agent and waits until the conversations are loaded, because
 * the tests pick theirs from the store. Colleagues and customers act through separate sessions or
 * the service's controls, so their changes reach the store the way real ones would.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { getChatClient } from '../../app/session/coreClient';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import type { StoreRegistry } from '../../start/storeRegistry';
import { getService, signIn, signInElsewhere, startApp } from '../../testing/app';
import { CsgConversationComposer } from './CsgConversationComposer';

let stores: StoreRegistry;
let store: StoreRegistry['csgConversationsStore'];

beforeEach(async () => {
  jest.clearAllMocks();
  stores = await startApp();
  store = stores.csgConversationsStore;
  await signIn('agent@example.com');
  await when(() => store.conversationsRefreshState === 'LOADED');
});

/**
 * The conversation is fixed here, whereas the composer asks for it through a function on every
 * use. Typing is simulated by passing the whole new text of the field, not the added letters.
 */
function open(conversation: CsgConversation) {
  const onTakenOver = jest.fn();
  const composer = new CsgConversationComposer(() => conversation, onTakenOver);
  const write = (text: string) => composer.messageInput.onTextChange(text);
  return { composer, onTakenOver, write };
}

/**
 * The part of the participant id before the @ is what customerWrites takes as the customer, so
 * that a further message comes from the same person.
 */
const customerOf = ({ participantId }: CsgConversation) => participantId!.split('@')[0]!;

/** A new customer's unassigned question. */
async function waitingConversation(): Promise<CsgConversation> {
  const { conversation: id } = getService().control.customerWrites({ text: 'Hello?', csg: 'orders' });
  // The conversation can be in the store before its first message is, so the wait is for the
  // message.
  await when(() => !!store.getConversationById(id)?.lastMessage);
  return store.getConversationById(id)!;
}

async function propose(conversation: CsgConversation, ...answers: string[]) {
  getService().control.answersAreProposed({ conversation: conversation.id, answers });
  await conversation.loadSuggestedAnswers();
  // Waits for an exact count: an older answer still on display would keep this from ending. No
  // pending choices are passed, so what the composer hides has no influence here.
  await when(() => conversation.getSuggestedAnswersToDisplay().length === answers.length);
  return conversation.getSuggestedAnswersToDisplay();
}

test('race: an answer takes the conversation, and goes back into the field when a colleague was quicker', async () => {
  const conversation = await waitingConversation();
  const { composer, write } = open(conversation);
  const colleague = (await (await signInElsewhere('anna-berg@example.com')).XMPP.getClient()).CSG;
  const { assignConversation } = store;
  // Steps in between the composer's sending and the real assignment. The colleague takes the
  // conversation first, and the real call that follows is then too late. It works once only, so
  // the second conversation below is assigned in the normal way.
  jest.spyOn(store, 'assignConversation').mockImplementationOnce(async (...args) => {
    // The field is emptied before the conversation is taken, so the user can write on meanwhile.
    expect(composer.messageInput.text).toBe('');
    write('Shall I?');
    await colleague.assignConversation('orders', conversation.id);
    return assignConversation.apply(store, args);
  });
  write('I can help');
  await composer.messageSend(false);
  // The text that failed comes first, then a line break and what was typed in the meantime.
  // Neither may overwrite the other.
  expect(composer.messageInput.text).toBe('I can help\nShall I?');
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalled());
  expect(dialogs.alert.mock.calls[0]).toContain('Anna has just taken this conversation.');

  const next = await waitingConversation();
  const second = open(next);
  second.write('I can help');
  await second.composer.messageSend(false);
  expect(second.composer.messageInput.text).toBe('');
  await when(() => next.isAssignedToMe);
});

test('a reply that can’t be sent is put back into the field', async () => {
  const { composer, write } = open(
    store.renderedMyConversations.find(({ isAssignedToMe }) => isAssignedToMe)!,
  );
  // The text has left the field by the time this rejects. messageSend still resolves, because the
  // composer catches the error and shows it.
  jest.spyOn(store, 'createMessage').mockRejectedValueOnce(new Error('No'));
  write('On its way');
  await composer.messageSend(false);
  expect(composer.messageInput.text).toBe('On its way');
});

test('a reply that mentions a colleague can become an internal note', async () => {
  const conversation = store.renderedMyConversations.find(({ isAssignedToMe }) => isAssignedToMe)!;
  const { internalNotesNumber } = conversation;
  const { composer, write } = open(conversation);
  const person = stores.peopleStore.people.find(({ firstName }) => firstName === 'Anna')!;
  write('Ask @Anna');
  // Typing the name is not enough: choosing the person adds the mention to the references, and
  // only a reference of that type opens the dialog.
  composer.messageInput.onPersonSelected(person);
  composer.validateMessageBeforeSending();
  expect(composer.postAsInternalNoteDialogVisible).toBe(true);
  composer.postAs(true);
  // postAs doesn't wait for the note. The field is empty at once, while the count rises only when
  // the note has arrived, hence the wait below.
  expect(composer.messageInput.text).toBe('');
  await when(() => conversation.internalNotesNumber === internalNotesNumber + 1);
});

test('suggested answers are rejected, changed or sent, and each is reported to the service', async () => {
  const conversation = await waitingConversation();
  await store.getMessagesForConversation({ conversation });
  const { composer, write } = open(conversation);
  // On the screen the message input makes this connection. Without it, emptying the field would
  // not bring the suggested answers back.
  composer.messageInput.listener.onChange = composer.messageTextChange;
  const shown = () => composer.answers.suggestedAnswers.map(({ text }) => text);
  const { CSG } = await getChatClient();
  // Only listens: the calls still go through to the service.
  const told = jest.spyOn(CSG, 'createFeedbackForSuggestedAnswer');

  const [yes, , perhaps] = await propose(conversation, 'Yes', 'No', 'Perhaps');
  // The conversation is still unassigned, so rejecting an answer must also take it for the agent.
  await composer.suggestedAnswerReject(perhaps!);
  await when(() => conversation.isAssignedToMe);
  expect(shown()).toEqual(['Yes', 'No']);
  await composer.suggestedAnswerEdit(yes!);
  // While one answer is being edited, the others are hidden too.
  expect(shown()).toEqual([]);
  // Emptying the field gives up the edit. The answers return only after the field has been drawn
  // again, so this has to wait.
  write('');
  await waitFor(() => expect(shown()).toEqual(['Yes', 'No']));
  await composer.suggestedAnswerEdit(yes!);
  write('Yes, sure');
  await composer.messageSend(false);

  getService().control.customerWrites({ text: 'Thanks!', customer: customerOf(conversation), csg: 'orders' });
  await when(() => conversation.lastMessage?.body === 'Thanks!');
  const [welcome] = await propose(conversation, 'You’re welcome');
  await composer.suggestedAnswerAccept(welcome!);
  expect(conversation.lastMessage?.body).toBe('You’re welcome');
  expect(shown()).toEqual([]);
  const heard = () =>
    told.mock.calls.map(([{ feedback }]) => [
      feedback.feedback_type,
      feedback.original_texts,
      feedback.updated_text,
    ]);
  // The edit that was given up is not in the list: 'Yes' is reported once, with the text that was
  // really sent. The composer doesn't wait for its reports, so they may arrive after messageSend
  // has resolved.
  await waitFor(() =>
    expect(heard()).toEqual([
      ['reject', ['Perhaps'], undefined],
      ['changed', ['Yes'], 'Yes, sure'],
      ['accept', ['You’re welcome'], 'You’re welcome'],
    ]),
  );
});

test('duplicate: writing to a colleague’s customer starts another conversation, once', async () => {
  const conversation = (await store.downloadConversationByJid('case-7@inbox.kalvora.example'))!;
  const { composer, onTakenOver, write } = open(conversation);
  write('May I?');
  composer.validateMessageBeforeSending();
  expect(composer.takeOverConversationDialogVisible).toBe(true);
  // The second call finds the first in progress and returns at once. Without that guard a double
  // tap would start two conversations, and onTakenOver would have two calls.
  await Promise.all([composer.onTakeoverConversation(), composer.onTakeoverConversation()]);
  expect(onTakenOver.mock.calls).toEqual([[expect.objectContaining({ isAssignedToMe: true })]]);
  expect(composer.messageInput.text).toBe('');
  expect(composer.takeOverConversationDialogVisible).toBe(false);
});
