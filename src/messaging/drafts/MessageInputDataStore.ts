import type { Addr } from 'core-client';
import { action } from 'mobx';
import { emptyMap, savedMap } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import { MessageInputData } from './MessageInputData';
import { joinTexts } from './WrittenText';

/** The drafts, by the conversation's bare chat address. */
export class MessageInputDataStore extends PersistedStore {
  @savedMap(() => MessageInputData) accessor data = emptyMap<MessageInputData>();

  @action
  resetState(): void {
    this.data.clear();
  }

  /** The conversation's draft, which begins empty. */
  @action
  getMessageDataByConversationJid(jid = ''): MessageInputData {
    const draft = this.data.get(jid) ?? new MessageInputData();
    if (!this.data.has(jid)) {
      this.data.set(jid, draft);
    }
    return draft;
  }

  /** Who was invited has come with an account, which has another address. A draft may wait there, too. */
  @action
  moveDraft(from: Addr, to: Addr): void {
    const draft = this.data.get(from);
    const other = this.data.get(to);
    if (!draft) {
      return;
    }
    if (other?.text) {
      const { text, references } = joinTexts(other, draft);
      draft.text = text;
      draft.references = references;
    }
    this.data.delete(from);
    this.data.set(to, draft);
  }
}
