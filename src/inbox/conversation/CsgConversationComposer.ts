import type { Id } from 'core-client';
import { action } from 'mobx';
import { Keyboard } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import { whenDrawn } from '../../app/events/whenDrawn';
import { observed } from '../../app/state/model';
import { ComposerBase } from '../../conversations/conversation/ComposerBase';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { canWriteIn } from '../../messaging/sending/canWriteIn';
import { getRecipient } from '../../messaging/sending/getRecipient';
import { sendNote } from '../../messaging/sending/sendNote';
import { sendText } from '../../messaging/sending/sendText';
import type { PendingSuggestionChoice } from '../../messaging/suggestedAnswers/openSuggestions';
import type { SuggestedAnswer } from '../../messaging/suggestedAnswers/SuggestedAnswer';
import { AnswerChoices } from './AnswerChoices';

/** Sends what an agent writes: replies to the customer, and internal notes to the other agents. */
export class CsgConversationComposer extends ComposerBase<CsgConversation> {
  readonly answers = new AnswerChoices(this.getConversation);
  /** Asks whether a reply that mentions a colleague is really meant for the customer. */
  @observed accessor postAsInternalNoteDialogVisible = false;
  @observed private accessor postAsInternalNoteDialogHidden = true;
  /** Asks whether to write to a colleague's customer, which starts another conversation. */
  @observed private accessor isTakeOverAskedFor = false;

  private readonly onTakenOver: (begun: CsgConversation) => void;
  private messageIsSending = false;
  private takeOverMessageText = '';
  private takeOverConversationInProgress = false;

  constructor(getConversation: () => CsgConversation, onTakenOver: (begun: CsgConversation) => void) {
    super(getConversation);
    this.onTakenOver = onTakenOver;
  }

  override messageTextChange = (text: string): void => {
    // Customers don't see that a note is being typed.
    if (this.messageInput.noteActive) {
      return;
    }
    if (!text) {
      // Only after the field has shrunk: both at once would look to the list as if the user had scrolled up.
      const { currentlyReferencedSuggestedAnswersData: choices } = this.answers;
      whenDrawn().then(() => this.answers.remove(choices));
    }
    this.indicateTyping(this.getConversation(), text !== '');
  };

  // Sending

  validateMessageBeforeSending = (): void => {
    const { canSend, noteActive, references } = this.messageInput;
    if (!canSend || !canWriteIn(this.getConversation())) {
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
    const conversation = this.getConversation();
    if (!isNote && conversation.canTakeOver) {
      this.askToTakeOver(this.messageInput.text);
      return;
    }
    const choices = this.answers.currentlyReferencedSuggestedAnswersData;
    const { text: body } = this.messageInput;
    const id = await this.sendOne(() =>
      this.messageInput.send((text) =>
        isNote ? sendNote(conversation, text) : sendText(conversation, text),
      ),
    );
    if (id) {
      this.answers.reportSent(choices, { id, body });
    }
  }

  /** One message at a time. Never fails: errors are shown. Yields the message's id, or undefined when none was sent. */
  private async sendOne(send: () => Promise<Id | undefined>): Promise<Id | undefined> {
    if (this.messageIsSending) {
      return undefined;
    }
    this.messageIsSending = true;
    try {
      return await send();
    } catch (error) {
      handleApiError({ error });
      return undefined;
    } finally {
      this.messageIsSending = false;
    }
  }

  // A reply that mentions a colleague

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

  /** Only after the other dialog is hidden. */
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
      const begun = await this.stores.csgConversationsStore.takeOverConversation(
        this.getConversation(),
        text,
      );
      // The text may come from a suggested answer, and the field hold something else that the user is writing.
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

  // Suggested answers

  /** Sends the answer unchanged. */
  suggestedAnswerAccept = async (suggestion: SuggestedAnswer): Promise<void> => {
    if (this.getConversation().canTakeOver) {
      this.askToTakeOver(suggestion.text);
      return;
    }
    const { text } = suggestion;
    const choice: PendingSuggestionChoice = { suggestion, feedbackType: 'accept' };
    this.answers.add(choice);
    const id = await this.sendOne(() => sendText(this.getConversation(), { text, references: [] }));
    if (id) {
      this.answers.reportSent([choice], { id, body: text });
    } else {
      this.answers.remove([choice]);
    }
  };

  /** Puts the answer into the message field. */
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

  /** Using a suggested answer takes an unassigned conversation. Yields whether somebody has it now. */
  private async takeIfNobodyHas(): Promise<boolean> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    try {
      await getRecipient(this.getConversation());
      return true;
    } catch (error) {
      if (session === userStore.uniqueLocalId) {
        handleApiError({ error });
      }
      return false;
    }
  }
}
