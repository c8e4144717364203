import type { Id } from 'core-client';
import { action, computed } from 'mobx';
import { Platform } from 'react-native';
import { outgoingWork } from '../../app/connection/outgoingWork';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import { flushDocuments } from '../../app/stores/savedDocuments';
import type { MessageInputData } from '../../messaging/drafts/MessageInputData';
import type { TextWithMentions } from '../../messaging/drafts/WrittenText';
import type { MessageReference } from '../../messaging/messages/MessageReference';
import type { TextToSend } from '../../messaging/sending/sendText';
import type { Person } from '../../people/team/Person';
import type { TextField } from '../../ui/inputs/ValidatedTextInput';
import { insertMention, keepReferences } from './mentions';

/** Counted from when the emptied field has been drawn and no other work is waiting. */
const LATEST_OLD_LETTER_MS = 300;

/**
 * A text with mentions that is being written. It is kept in the conversation's draft, so it is still there when the
 * conversation, or the app, is opened again.
 */
export class MentionInputModel extends ScreenModel {
  /** What is written so far. */
  @observed protected accessor draft: MessageInputData;
  /** How often the text was changed in another way than by typing. */
  @observed accessor replacements = 0;
  field: TextField | null = null;
  private conversationJid: string;
  /**
   * Race: the sent text. When the user types before a phone has emptied its field, the event still begins with that
   * text, which has to be cut off.
   */
  private leftText = '';

  constructor(conversationJid: string) {
    super();
    this.conversationJid = conversationJid;
    this.draft = this.storedDraft;
  }

  private get storedDraft(): MessageInputData {
    return this.stores.messageInputDataStore.getMessageDataByConversationJid(this.conversationJid);
  }

  /** The screen may go on with another conversation of the same person. */
  setConversationJid(jid: string): void {
    if (jid !== this.conversationJid) {
      this.conversationJid = jid;
      this.syncWithStoredMessageData();
    }
  }

  /** Call it after the conversation's draft was replaced. */
  @action
  syncWithStoredMessageData(): void {
    this.leftText = '';
    this.draft = this.storedDraft;
    this.replacements += 1;
  }

  get text(): string {
    return this.draft.text;
  }

  get references(): readonly MessageReference[] {
    return this.draft.references;
  }

  /** There is something to send. */
  @computed
  get canSend(): boolean {
    return this.references.length > 0 || /\S/.test(this.text);
  }

  /** A sent text has left the field and isn't among the messages yet. The next one has to wait. */
  get isSending(): boolean {
    return this.draft.isLeaving;
  }

  onTextChange = (text: string): void => {
    const { leftText } = this;
    const isLeft = leftText !== '' && text.length > leftText.length && text.startsWith(leftText);
    const written = isLeft ? text.slice(leftText.length) : text;
    this.write({ text: written, references: keepReferences(written, this.references) });
    if (isLeft) {
      this.whenEmptied(leftText);
    }
    this.onTyped(written);
  };

  protected onTyped(_text: string): void {}

  onPersonSelected = (person: Person): void => {
    this.replaceText(insertMention(this, person));
    // In the browser, tapping a suggestion has taken the focus away.
    this.field?.focus();
  };

  /** Race: the draft holds that message, since its sending seemed to fail although it has arrived. */
  isReturned(id: Id | undefined): boolean {
    return this.draft.isReturned(id);
  }

  clearText(): void {
    const { text } = this;
    this.write({ text: '', references: [] });
    this.whenEmptied(text);
  }

  /**
   * Empties the field and lets `deliver` send its text, which is put back if that fails. Duplicate: does nothing while
   * another text is being sent. Yields the message's id.
   */
  async send(deliver: (text: TextToSend) => Promise<Id | undefined>): Promise<Id | undefined> {
    const { draft } = this;
    if (!this.canSend || draft.isLeaving) {
      return undefined;
    }
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const written = draft.take();
    // The draft is saved now, in case the app ends while the text is being sent.
    flushDocuments();
    this.whenEmptied(written.text);
    try {
      const messageId = await outgoingWork.during(() => deliver({ ...written, onKept: () => draft.letGo() }));
      draft.letGo();
      return messageId;
    } catch (error) {
      draft.takeBack();
      this.leftText = '';
      this.replacements += 1;
      userStore.throwIfOtherUser(session);
      throw error;
    }
  }

  protected replaceText(text: TextWithMentions): void {
    this.write(text);
    this.leftText = '';
    this.replacements += 1;
  }

  /**
   * Race: events of letters that were typed into the old text come within a moment. After that, the same text is a new
   * one.
   */
  private whenEmptied(text: string): void {
    this.replacements += 1;
    if (Platform.OS === 'web') {
      return;
    }
    const { replacements } = this;
    this.leftText = text;
    const forget = () => {
      if (replacements === this.replacements) {
        this.leftText = '';
      }
    };
    setTimeout(() => setTimeout(forget, LATEST_OLD_LETTER_MS));
  }

  @action
  private write({ text, references }: TextWithMentions): void {
    this.draft.text = text;
    this.draft.references = references;
  }
}
