import type { Id, Label } from 'core-client';
import { action } from 'mobx';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import { emptyMap } from '../../app/state/model';
import { Store } from '../../app/stores/Store';
import type { ConversationBase } from '../../messaging/conversations/ConversationBase';
import { LabelType } from './LabelType';

/** The labels that the app has met since its start, and their use on conversations and messages. */
export class LabelStore extends Store {
  /** By label id the type of the label. */
  readonly labels = emptyMap<LabelType>();

  @action
  resetState(): void {
    this.labels.clear();
  }

  getLabelIdsByLabelTypeId(labelTypeId: Id): Id[] {
    return [...this.labels].flatMap(([labelId, type]) => (type.id === labelTypeId ? labelId : []));
  }

  async addLabelTypesByLabelsId(labelIds: readonly Id[]): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { LabelService } = await getCoreClient();
    const labels = await Promise.all(labelIds.map((id) => LabelService.getLabelById(id)));
    userStore.throwIfOtherUser(session);
    this.appendLabels(labels);
  }

  @action
  appendLabels(labels: readonly Label[]): void {
    for (const { id, label_type } of labels) {
      if (id && !this.labels.has(id)) {
        this.labels.set(id, LabelType.deserialize(label_type));
      }
    }
  }

  async addLabelToConversation(conversation: ConversationBase, labelTypeId: Id): Promise<Id> {
    const { LabelService } = await getCoreClient();
    const chat = await getChatClient();
    const jid = conversation.jid?.bare ?? '';
    const property = conversation.isCSG ? 'csg_conversation_id' : 'conversation_id';
    await LabelService.setLabelTypeProperty(labelTypeId, property);
    const label = await LabelService.createLabel(labelTypeId, {
      properties: conversation.isCSG ? { csg_conversation_id: jid } : { conversation_id: conversation.id },
    });
    await (conversation.isCSG
      ? chat.CSG.addLabelToConversation(jid, label.id)
      : chat.addLabelToConversation(conversation.id, label.id));
    this.appendLabels([label]);
    return label.id;
  }

  async removeLabelFromConversation(conversation: ConversationBase, labelId: Id): Promise<void> {
    const chat = await getChatClient();
    await (conversation.isCSG
      ? chat.CSG.removeLabelFromConversation(conversation.jid?.bare ?? '', labelId)
      : chat.removeLabelFromConversation(conversation.id, labelId));
    this.labels.delete(labelId);
  }

  async addLabelToMessage(conversation: ConversationBase, messageId: Id, labelTypeId: Id): Promise<Id> {
    const { LabelService } = await getCoreClient();
    const chat = await getChatClient();
    const label = await LabelService.createLabel(labelTypeId);
    await (conversation.isCSG
      ? chat.CSG.addLabelToMessage(conversation.jid?.bare ?? '', messageId, label.id)
      : chat.addLabelToMessage(conversation.id, messageId, label.id));
    this.appendLabels([label]);
    return label.id;
  }

  async removeLabelFromMessage(conversation: ConversationBase, messageId: Id, labelId: Id): Promise<void> {
    const { LabelService } = await getCoreClient();
    const chat = await getChatClient();
    await LabelService.deleteLabel(labelId);
    await (conversation.isCSG
      ? chat.CSG.removeLabelFromMessage(conversation.jid?.bare ?? '', messageId, labelId)
      : chat.removeLabelFromMessage(conversation.id, messageId, labelId));
    this.labels.delete(labelId);
  }
}
