import { action, computed } from 'mobx';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import { MessageInputData } from '../../messaging/drafts/MessageInputData';
import type { MessageReference } from '../../messaging/messages/MessageReference';
import type { Person } from '../../people/team/Person';
import type { TextField } from '../../ui/inputs/ValidatedTextInput';
import { insertMention, joinTexts, keepReferences, type TextWithMentions } from './mentions';

/** A text that is being written, in which members can be named. */
export class MentionInputModel extends ScreenModel {
  /** What is written so far. */
  @observed protected accessor draft = new MessageInputData();
  /** How often the text was changed by something else than typing. */
  @observed accessor replacements = 0;
  field: TextField | null = null;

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

  onTextChange = (text: string): void => {
    this.write({ text, references: keepReferences(text, this.references) });
    this.onTyped(text);
  };

  protected onTyped(_text: string): void {}

  onPersonSelected = (person: Person): void => {
    this.replaceText(insertMention(this, person));
    // In the browser, choosing somebody has taken the focus away.
    this.field?.focus();
  };

  clearText(): void {
    this.replaceText({ text: '', references: [] });
  }

  /** Gives back a text that could not be sent. What was written since follows it. */
  putBack(text: TextWithMentions): void {
    this.replaceText(joinTexts(text, this));
  }

  protected replaceText(text: TextWithMentions): void {
    this.write(text);
    this.replacements += 1;
  }

  @action
  private write({ text, references }: TextWithMentions): void {
    this.draft.text = text;
    this.draft.references = references;
  }
}
