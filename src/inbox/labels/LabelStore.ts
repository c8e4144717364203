import type {
  ChatClient,
  CoreClient,
  Id,
  Label,
  LabelOwner,
  LabelType as LabelTypeRecord,
} from 'core-client';
import { action, computed } from 'mobx';
import { LOAD_STATES, type LoadState } from '../../app/appConstants';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { handleApiError } from '../../app/errors/apiErrors';
import { Creations } from '../../app/errors/Creations';
import { ensureGone } from '../../app/errors/ensureGone';
import { isNotFound } from '../../app/errors/isNotFound';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import { emptyMap, observed } from '../../app/state/model';
import { Store } from '../../app/stores/Store';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import { LabelType } from './LabelType';

/** By which the service knows a conversation. */
export type ConversationAddress = Pick<AnyConversation, 'id' | 'isCSG' | 'jid'>;

interface LabelTypeInput {
  /** Undefined for a new one. */
  labelType?: LabelType | null;
  name: string;
  color: string;
  isPrivate: boolean;
  isVisible: boolean;
  /** The user's id for a private label type, else the account's. */
  ownerId: Id;
}

interface Attachment {
  target: string;
  label?: Label;
}

/**
 * Label types, and the labels (their uses on conversations and messages) that were loaded since the app's start. Errors
 * are passed to the callers.
 */
export class LabelStore extends Store {
  @observed accessor labelTypesLoadState: LoadState = LOAD_STATES.NOT_LOADED;
  /** In the order in which they were loaded. */
  readonly labelTypes = emptyMap<LabelType>();
  /** Label ids with their types, which are the same objects as in `labelTypes`. */
  readonly labels = emptyMap<LabelType>();
  /** Ids of labels that are loaded, being loaded, or waiting for that. */
  private readonly sought = new Set<Id>();
  private newlySought: Id[] = [];
  private readonly creations = new Creations<LabelTypeRecord[]>();
  private readonly attachments = new Creations<Attachment>();

  @action
  resetState(): void {
    this.labelTypesLoadState = LOAD_STATES.NOT_LOADED;
    this.labelTypes.clear();
    this.labels.clear();
    this.sought.clear();
    this.newlySought = [];
  }

  // Label types

  @computed get labelTypesArray(): readonly LabelType[] {
    return [...this.labelTypes.values()];
  }

  /** Downloads the label types of one owner, or of all with "". The company's include those of its integrations. */
  async getLabelTypes(owner_type: LabelOwner | '', visibility: boolean): Promise<void> {
    this.labelTypesLoadState = LOAD_STATES.LOADING;
    try {
      const records = await this.stores.userStore.ask(async ({ LabelService }) => {
        const own = await LabelService.getLabelTypes({ owner_type, visibility });
        return owner_type === 'account'
          ? [...own, ...(await LabelService.getLabelTypes({ owner_type: 'plugin', visibility }))]
          : own;
      });
      const labelTypes = readRecords(records, LabelType.deserialize);
      this.appendLabelTypes(labelTypes);
      const answered = new Set(labelTypes.map(({ id }) => id));
      const isAsked = (held: LabelType) =>
        held.hidden !== visibility && (!owner_type || held.private === (owner_type === 'user'));
      await this.checkAll(this.labelTypesArray.filter((held) => isAsked(held) && !answered.has(held.id)));
      this.labelTypesLoadState = LOAD_STATES.LOADED;
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        this.labelTypesLoadState = LOAD_STATES.ERROR;
      }
      throw error;
    }
  }

  /**
   * Stale: those that a complete list doesn't contain were deleted, hidden or shown since, or are new. Each is loaded
   * by itself to find out.
   */
  private async checkAll(labelTypes: readonly LabelType[]): Promise<void> {
    const check = async (held: LabelType) => {
      try {
        held.replaceData(await this.stores.userStore.ask(() => this.getLabelTypeById(held.id)));
      } catch (error) {
        if (!isNotFound(error)) {
          throw error;
        }
        this.forgetLabelType(held.id);
      }
      if (held.hidden && !this.getLabelIdsByLabelTypeId(held.id).length) {
        this.forgetLabelType(held.id);
      }
    };
    await Promise.all(labelTypes.map(check));
  }

  /** Removes it with all its labels. */
  @action
  private forgetLabelType(id: Id): void {
    for (const labelId of this.getLabelIdsByLabelTypeId(id)) {
      this.labels.delete(labelId);
    }
    this.labelTypes.delete(id);
  }

  /** Only loads it, without adding it to the store. */
  async getLabelTypeById(id: Id): Promise<LabelType> {
    const { LabelService } = await getCoreClient();
    return LabelType.deserialize(await LabelService.getLabelTypeById(id));
  }

  /** A known type is updated in place, since labels and screens refer to the object. */
  @action
  appendLabelTypes(labelTypes: readonly LabelType[]): void {
    for (const labelType of labelTypes) {
      const held = this.labelTypes.get(labelType.id);
      if (held) {
        held.replaceData(labelType);
      } else if (labelType.id) {
        this.labelTypes.set(labelType.id, labelType);
      }
    }
  }

  async saveLabelType({ labelType, name, color, ...input }: LabelTypeInput): Promise<void> {
    const isPrivate = labelType ? labelType.private : input.isPrivate;
    const record = {
      color,
      name: { default: name },
      owner_id: input.ownerId,
      owner_type: isPrivate ? ('user' as const) : ('account' as const),
      visibility: { default: input.isVisible },
      category: labelType?.category || 'general',
    };
    const { userStore } = this.stores;
    const known = new Set(this.labelTypes.keys());
    const findNew = async () => {
      const all = { owner_type: '', visibility: true } as const;
      const types = await userStore.ask(({ LabelService }) => LabelService.getLabelTypes(all));
      return types.filter(({ id }) => !known.has(id));
    };
    const save = (id = labelType?.id) =>
      userStore.ask(({ LabelService }) =>
        id ? LabelService.updateLabelType(id, record) : LabelService.createLabelType(record),
      );
    const saved = labelType
      ? await save()
      : await this.creations.make(findNew, (found) =>
          save(found?.find((one) => one.name.default === name)?.id),
        );
    this.appendLabelTypes([LabelType.deserialize(saved)]);
  }

  async removeLabelType({ id }: LabelType): Promise<void> {
    const { LabelService } = await getCoreClient();
    await ensureGone(LabelService.deleteLabelType(id));
    this.forgetLabelType(id);
  }

  // Labels

  getLabelIdsByLabelTypeId(labelTypeId: Id): Id[] {
    return [...this.labels].flatMap(([labelId, type]) => (type.id === labelTypeId ? labelId : []));
  }

  /** Undefined until it is loaded, which redraws the views that use it. */
  getTypeOfLabel(labelId: Id): LabelType | undefined {
    const type = this.labels.get(labelId);
    if (!type && !this.sought.has(labelId)) {
      this.sought.add(labelId);
      // Debounced: the labels of one rendering are loaded together.
      if (this.newlySought.push(labelId) === 1) {
        queueMicrotask(() => this.fetchSought());
      }
    }
    return type;
  }

  private fetchSought(): void {
    const labelIds = this.newlySought;
    this.newlySought = [];
    untilAnswered(() => this.addLabelTypesByLabelsId(labelIds));
  }

  /** Labels that don't exist, or belong to somebody else, are skipped. Fails when others could not be loaded. */
  async addLabelTypesByLabelsId(labelIds: readonly Id[]): Promise<void> {
    const unknown = labelIds.filter((id) => !this.labels.has(id));
    const answers = await this.stores.userStore.ask(({ LabelService }) =>
      Promise.allSettled(unknown.map((id) => LabelService.getLabelById(id))),
    );
    this.appendLabels(answers.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : [])));
    for (const answer of answers) {
      if (answer.status === 'rejected' && !isNotFound(answer.reason)) {
        throw answer.reason;
      }
    }
  }

  @action
  appendLabels(labels: readonly Label[]): void {
    this.appendLabelTypes(readRecords(labels, ({ label_type }) => LabelType.deserialize(label_type)));
    for (const { id, label_type } of labels) {
      const labelType = this.labelTypes.get(label_type?.id);
      if (id && labelType && !this.labels.has(id)) {
        this.labels.set(id, labelType);
        this.sought.add(id);
      }
    }
  }

  async addLabelToConversation(conversation: AnyConversation, labelTypeId: Id): Promise<Id> {
    const { id, isCSG } = conversation;
    const jid = conversation.jid?.bare ?? '';
    return this.attach(
      [labelTypeId, id],
      async ({ LabelService }) => {
        await LabelService.setLabelTypeProperty(
          labelTypeId,
          isCSG ? 'csg_conversation_id' : 'conversation_id',
        );
        const properties = isCSG ? { csg_conversation_id: jid } : { conversation_id: id };
        return LabelService.createLabel(labelTypeId, { properties });
      },
      (chat, labelId) =>
        isCSG ? chat.CSG.addLabelToConversation(jid, labelId) : chat.addLabelToConversation(id, labelId),
    );
  }

  async removeLabelFromConversation(conversation: AnyConversation, labelId: Id): Promise<void> {
    const chat = await getChatClient();
    await (conversation.isCSG
      ? chat.CSG.removeLabelFromConversation(conversation.jid?.bare ?? '', labelId)
      : chat.removeLabelFromConversation(conversation.id, labelId));
    this.forgetLabel(labelId);
  }

  async addLabelToMessage(conversation: ConversationAddress, messageId: Id, labelTypeId: Id): Promise<Id> {
    const { id, isCSG, jid } = conversation;
    return this.attach(
      [labelTypeId, id, messageId],
      ({ LabelService }) => LabelService.createLabel(labelTypeId),
      (chat, labelId) =>
        isCSG
          ? chat.CSG.addLabelToMessage(jid?.bare ?? '', messageId, labelId)
          : chat.addLabelToMessage(id, messageId, labelId),
    );
  }

  async removeLabelFromMessage(conversation: ConversationAddress, messageId: Id, labelId: Id): Promise<void> {
    const { LabelService } = await getCoreClient();
    const chat = await getChatClient();
    // In this order: a retry could not remove a label from the message once the label itself is deleted.
    await (conversation.isCSG
      ? chat.CSG.removeLabelFromMessage(conversation.jid?.bare ?? '', messageId, labelId)
      : chat.removeLabelFromMessage(conversation.id, messageId, labelId));
    await ensureGone(LabelService.deleteLabel(labelId));
    this.forgetLabel(labelId);
  }

  /** `target`: what is labelled, and with which type. A label that may hang there already is put there again. */
  private async attach(
    target: readonly Id[],
    create: (client: CoreClient) => Promise<Label>,
    add: (chat: ChatClient, labelId: Id) => Promise<void>,
  ): Promise<Id> {
    const attempt: Attachment = { target: target.join() };
    const label = await this.attachments.make(
      async () => attempt,
      (lost) =>
        this.stores.userStore.ask(async (client) => {
          const isSame = lost?.target === attempt.target;
          const label = (isSame && lost.label) || (await create(client));
          attempt.label = label;
          await add(await client.XMPP.getClient(), label.id);
          return label;
        }),
    );
    this.appendLabels([label]);
    return label.id;
  }

  @action
  private forgetLabel(labelId: Id): void {
    this.labels.delete(labelId);
  }
}
