import type { Id } from 'core-client';
import { action } from 'mobx';
import { Keyboard } from 'react-native';
import { LOAD_STATES } from '../../app/appConstants';
import { type CustomErrorFields, handleApiError } from '../../app/errors/apiErrors';
import { observed } from '../../app/state/model';
import { ComposerBase } from '../../conversations/conversation/ComposerBase';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { MessageReference } from '../../messaging/messages/MessageReference';
import type { PendingSuggestionChoice } from '../../messaging/suggestedAnswers/openSuggestions';
import type { SuggestedAnswer } from '../../messaging/suggestedAnswers/SuggestedAnswer';
import type { CsgConversationsStore } from '../CsgConversationsStore';
import { AnswerChoices } from './AnswerChoices';

interface Written {
  text: string;
  references: readonly MessageReference[];
}

/** Sends what an agent writes: replies to the customer, and internal notes to the other agents. */
export class CsgConversationComposer extends ComposerBase<CsgConversation> {
  readonly answers = new AnswerChoices(this.getConversation);
  /** Asks whether a reply that names a colleague is really meant for the customer. */
  @observed accessor postAsInternalNoteDialogVisible = false;
  @observed private accessor postAsInternalNoteDialogHidden = true;
  /** Asks whether to write to a colleague's customer, which begins another conversation. */
  @observed private accessor isTakeOverAskedFor = false;

  private readonly onTakenOver: (begun: CsgConversation) => void;
  private messageIsSending = false;
  private takeOverMessageText = '';
  private takeOverConversationInProgress = false;

  constructor(getConversation: () => CsgConversation, onTakenOver: (begun: CsgConversation) => void) {
    super(getConversation);
    this.onTakenOver = onTakenOver;
  }

  protected override get store(): CsgConversationsStore {
    return this.stores.csgConversationsStore;
  }

  override messageTextChange = (text: string): void => {
    // Customers hear nothing of notes.
    if (this.messageInput.noteActive) {
      return;
    }
    if (!text) {
      this.answers.forget();
    }
    this.indicateTyping(this.getConversation(), text !== '');
  };

  // Sending

  validateMessageBeforeSending = (): void => {
    const { loadingStatus, messages } = this.getConversation();
    const { canSend, noteActive, references } = this.messageInput;
    // Nobody writes into what they can't read.
    if (!canSend || (loadingStatus === LOAD_STATES.ERROR && !messages.length)) {
      return;
    }
    if (noteActive || references.every(({ type }) => type !== 'mention')) {
      this.messageSend(noteActive);
    } else {
      Keyboard.dismiss();
      this.postAsInternalNoteDialogVisible = true;
    }
  };

  async messageSend(isNote: boolean): Promise<void> {
    if (!isNote && this.getConversation().canTakeOver) {
      this.askToTakeOver(this.messageInput.text);
    } else {
      await this.oneAtATime(() => (isNote ? this.sendNote() : this.sendReply()));
    }
  }

  private async oneAtATime(send: () => Promise<void>): Promise<void> {
    if (!this.messageIsSending) {
      this.messageIsSending = true;
      await send().finally(() => {
        this.messageIsSending = false;
      });
    }
  }

  private async sendNote(): Promise<void> {
    const { references, text } = this.messageInput;
    const choices = this.answers.currentlyReferencedSuggestedAnswersData;
    const messageId = await this.send(() => this.postNote({ text, references }));
    if (messageId) {
      // Not before: until the note is there, its text is kept here alone.
      if (this.messageInput.text === text) {
        this.messageInput.clearText();
      }
      this.answers.reportSent(choices, { id: messageId, body: text });
    }
  }

  private async sendReply(): Promise<void> {
    // The text stays until then, and the user may have gone on writing.
    if (!(await this.takeIfNobodyHas()) || !this.messageInput.canSend) {
      return;
    }
    const { references, text } = this.messageInput;
    const choices = this.answers.currentlyReferencedSuggestedAnswersData;
    this.messageInput.clearText();
    const messageId = await this.send(
      () => this.reply({ text, references }),
      () => this.messageInput.putBack({ text, references }),
    );
    if (messageId) {
      this.answers.reportSent(choices, { id: messageId, body: text });
    }
  }

  /** Never fails: the user is told. Yields the message's id, or nothing when none was sent. */
  private async send(work: () => Promise<Id | undefined>, onFailed = () => {}): Promise<Id | undefined> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    try {
      return await work();
    } catch (error) {
      const { messageId } = error as CustomErrorFields;
      if (!messageId && session === userStore.uniqueLocalId) {
        onFailed();
        handleApiError({ error });
      }
      return messageId;
    }
  }

  private async postNote({ text: body, references }: Written): Promise<Id | undefined> {
    const { conversationsStore } = this.stores;
    const message = { body, references };
    const note = await conversationsStore.createSubConversation(this.getConversation(), undefined, message);
    return note.messageId;
  }

  private async reply({ text: body, references }: Written): Promise<Id> {
    const conversation = this.getConversation();
    const from = this.stores.userStore.jid;
    const messageId = await this.store.createMessage(conversation, { from, body, references });
    this.indicateTyping(conversation, false);
    return messageId;
  }

  // A reply that names a colleague

  closeConfirmPostNoteDialog = action((): void => {
    this.postAsInternalNoteDialogVisible = false;
    this.postAsInternalNoteDialogHidden = false;
  });

  onConfirmPostNoteDialogHide = (): void => {
    this.postAsInternalNoteDialogHidden = true;
  };

  postAs(isNote: boolean): void {
    this.closeConfirmPostNoteDialog();
    this.messageSend(isNote);
  }

  // Writing to a colleague's customer

  /** One dialog after the other. */
  get takeOverConversationDialogVisible(): boolean {
    return this.isTakeOverAskedFor && this.postAsInternalNoteDialogHidden;
  }

  private askToTakeOver(text: string): void {
    this.takeOverMessageText = text;
    this.isTakeOverAskedFor = true;
  }

  closeTakeOverConversationDialog = (): void => {
    this.isTakeOverAskedFor = false;
    this.takeOverMessageText = '';
  };

  onTakeoverConversation = async (): Promise<void> => {
    if (this.takeOverConversationInProgress) {
      return;
    }
    const { takeOverMessageText: text } = this;
    this.takeOverConversationInProgress = true;
    try {
      const begun = await this.store.takeOverConversation(this.getConversation(), text);
      // It may have been a proposed answer, beside something that the user is writing.
      if (this.messageInput.text === text) {
        this.messageInput.clearText();
      }
      this.answers.forget();
      this.closeTakeOverConversationDialog();
      this.onTakenOver(begun);
    } catch (error) {
      handleApiError({ error });
    } finally {
      this.takeOverConversationInProgress = false;
    }
  };

  // Proposed answers

  /** Sends it as it is. */
  suggestedAnswerAccept = async (suggestion: SuggestedAnswer): Promise<void> => {
    if (this.getConversation().canTakeOver) {
      this.askToTakeOver(suggestion.text);
    } else {
      await this.oneAtATime(() => this.sendAnswer(suggestion));
    }
  };

  private async sendAnswer(suggestion: SuggestedAnswer): Promise<void> {
    if (!(await this.takeIfNobodyHas())) {
      return;
    }
    const { text } = suggestion;
    const choice: PendingSuggestionChoice = { suggestion, feedbackType: 'accept' };
    this.answers.add(choice);
    const messageId = await this.send(() => this.reply({ text, references: [] }));
    if (messageId) {
      this.answers.reportSent([choice], { id: messageId, body: text });
    } else {
      this.answers.remove([choice]);
    }
  }

  /** Puts it into the message field. */
  suggestedAnswerEdit = async (suggestion: SuggestedAnswer): Promise<void> => {
    if (await this.takeIfNobodyHas()) {
      this.answers.add({ suggestion, feedbackType: 'changed' });
      this.messageInput.appendText(suggestion.text);
    }
  };

  suggestedAnswerReject = async (suggestion: SuggestedAnswer): Promise<void> => {
    if (await this.takeIfNobodyHas()) {
      await this.answers.reject(suggestion);
    }
  };

  /** Whoever answers a customer takes the conversation. Yields whether somebody has it now. */
  private async takeIfNobodyHas(): Promise<boolean> {
    const conversation = this.getConversation();
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    try {
      if (!conversation.isAssigned) {
        await this.store.assignConversation(conversation);
      }
      return true;
    } catch (error) {
      if (session === userStore.uniqueLocalId) {
        handleApiError({ error });
      }
      return false;
    }
  }
}
