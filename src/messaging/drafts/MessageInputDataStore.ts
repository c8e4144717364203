import { action } from 'mobx';
import { emptyMap, savedMap } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import { MessageInputData } from './MessageInputData';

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
}
