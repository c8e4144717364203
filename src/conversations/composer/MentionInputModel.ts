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

/** Counted from when the app has drawn the emptied field and is free again. */
const LATEST_OLD_LETTER_MS = 300;

/**
 * A text that is being written, in which members can be named. It lies in its conversation's draft, so it is there
 * again when the conversation, or the app, is opened the next time.
 */
export class MentionInputModel extends ScreenModel {
  /** What is written so far. */
  @observed protected accessor draft: MessageInputData;
  /** How often the text was changed by something else than typing. */
  @observed accessor replacements = 0;
  field: TextField | null = null;
  private conversationJid: string;
  /** What a phone's field may still hold although it was emptied: it leaves that out when a letter came first. */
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

  /** To be called after the conversation was given another draft. */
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

  /** A text has left the field and doesn't stand among the messages yet. The next one has to wait for that. */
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
    // In the browser, choosing somebody has taken the focus away.
    this.field?.focus();
  };

  /** What stands there is that message, which came back as if it had not arrived. */
  isReturned(id: Id | undefined): boolean {
    return this.draft.isReturned(id);
  }

  clearText(): void {
    const { text } = this;
    this.write({ text: '', references: [] });
    this.whenEmptied(text);
  }

  /**
   * Empties the field and lets `deliver` send what stood there, which is back if that fails. While one text is on its
   * way nothing happens. Yields the message's id.
   */
  async send(deliver: (text: TextToSend) => Promise<Id | undefined>): Promise<Id | undefined> {
    const { draft } = this;
    if (!this.canSend || draft.isLeaving) {
      return undefined;
    }
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const written = draft.take();
    // Also if the app ends right now.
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

  /** What was typed into the old text comes soon. Later on, the same text is a new one. */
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
